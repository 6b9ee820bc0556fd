#include "core/base/PropConfig.h"
#include "core/base/SystemDefine.h"
#include "engine/text/Unicode.h"
#include "engine/ui/TextField.h"
#include "host/MessageFlow.h"
#include "shell/account/codes/ConversionManager.h"
#include "shell/account/codes/InputFieldCustom.h"
#include "shell/hub/Gifts.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

constexpr size_t longestCode = 32;
constexpr const char* successTip = "Cdk_rewardGuide";
constexpr const char* failureTip = "Cdk_fail_1";
constexpr const char* invalidTip = "Cdk_fail_2";

void Grant(const std::vector<CdkeyDataConfig>& lines) {
    std::vector<GiftItem> items;
    for (const CdkeyDataConfig& line : lines)
        if (line.item_id != PropID::MuseumCoin || line.count > 0)
            items.push_back({line.item_id, Concat(line.count)});
    GrantConversionCodeReward(items);
}

} // namespace

// Where the player types a gift code.
class UIConversionWindow : public UIPopupWindow, public IMessageCallback {
public:
    void OnMessageReceived(const Message& msg) override {
        ShowTip(msg.State == 1 ? successTip : msg.State == 2 ? failureTip : msg.State == -1 ? invalidTip : "");
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }

    void InitWindowOnAwake() override {
        messageRoot = Field("messageRoot");
        inputField = Field<TextField>("inputField");
        OnGatedClick("Container/confirm", [this] { ConfirmBtnOnClick(); });
        OnClick("Backdrop", [inputCustom = Field<InputFieldCustom>("inputField")] { inputCustom->ClosePasteBtn(); });
        MessageFlow::Register(SystemDefine::ConversionCode, this, Schedulers::MainFramelet());
    }

    void OnEntered() override { inputField->Focus(); }

    void ConfirmBtnOnClick() {
        const std::string code = ReplaceAll(inputField->Text(), " ", "");
        inputField->SetText(code);
        if (unicode::ToUtf16(code).size() > longestCode)
            return ShowTip(failureTip);

        auto showTip = WhileAlive(this, [this](const char* key) { ShowTip(key); });
        ConversionManager::I().GetReward(
            code,
            [showTip](ConversionManager::Failure failure) mutable {
                showTip(failure == ConversionManager::Failure::InvalidCode ? invalidTip : failureTip);
            },
            [showTip](const std::vector<CdkeyDataConfig>& lines) mutable {
                Grant(lines); // the code is spent, so also when the window has gone
                showTip(lines.empty() ? invalidTip : successTip);
            });
    }

    void ShowTip(std::string_view key) const {
        // A refused code is there to be typed anew.
        if (key != successTip && inputField->IsRunning())
            inputField->Focus();
        UICenterMasterManager::I().ShowWindow(
            WindowID_Tooltip,
            TooltipContextData{.context = key.empty() ? "" : GameUtility::GetText(key), .targetTf = messageRoot});
    }

    Node* messageRoot = nullptr;
    TextField* inputField = nullptr;
};

template WindowClass ClassOf<UIConversionWindow>();

} // namespace vistrel
