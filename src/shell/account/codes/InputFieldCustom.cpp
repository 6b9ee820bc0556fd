#include "shell/account/codes/InputFieldCustom.h"

#include "engine/base/Time.h"
#include "engine/input/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

void InputFieldCustom::Wake() {
    inputField = Child<TextField>("");
    inputField->placeholder = GameUtility::GetText("Cdk_holder") + "..";
    inputField->onChanged.Add(this, [this](const std::string&) { ClosePasteBtn(); });
    pasteBtn = Child("pasteBtn");
    Child<Button>("pasteBtn")->onClick.Add(this, [this] { PasteBtnOnClick(); });
    ClosePasteBtn();
}

void InputFieldCustom::Update() {
    constexpr float holdSeconds = 1;
    time = pressed && !pasteBtn->IsActiveSelf() ? time + Time::UnscaledDelta() : 0;
    if (time > holdSeconds) {
        pasteBtn->SetActive(!Device::I().Clipboard().empty());
        time = 0;
    }
}

void InputFieldCustom::PasteBtnOnClick() const {
    inputField->SetText(inputField->Text() + Device::I().Clipboard());
    ClosePasteBtn();
}

} // namespace vistrel
