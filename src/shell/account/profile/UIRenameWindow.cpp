#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "engine/ui/TextField.h"
#include "host/MessageFlow.h"
#include "shell/account/AccountViews.h"
#include "shell/account/profile/DirtyWords.h"
#include "shell/hub/AccountEvents.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

// Where the player types a new name. One that is refused empties the field.
class UIRenameWindow : public UIPopupWindow, public IMessageCallback {
public:
    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        SetProfileTransparent(WindowID_Personal, true);
        m_InputField->SetText(PlayerStore::I().props.currentName);
    }

    void HideWindow(Action onComplete) override {
        SetProfileTransparent(WindowID_Personal, false, 0.3f);
        UIPopupWindow::HideWindow(std::move(onComplete));
    }

    // The verdict of a host that checks names itself.
    void OnMessageReceived(const Message& msg) override { msg.State == 1 ? SaveName() : m_InputField->SetText(""); }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1001}; }

    void InitWindowOnAwake() override {
        m_InputField = Field<TextField>("m_InputField");
        OnClick("m_ConfirmBtn",
                [this] { IsAcceptableName(m_InputField->Text()) ? SaveName() : m_InputField->SetText(""); });
        MessageFlow::Register(SystemDefine::CheckDirtyWord, this, Schedulers::MainFramelet());
    }

    void OnEntered() override { m_InputField->Focus(); }
    void BeforeDestroyWindow() override { SetProfileTransparent(WindowID_Personal, false); }

    void SaveName() {
        PlayerStore::I().props.currentName = m_InputField->Text();
        PlayerStore::I().WriteProps();
        ProfileChangedEvent::Trigger();
        CloseWindow();
    }

    TextField* m_InputField = nullptr;
};

template WindowClass ClassOf<UIRenameWindow>();

} // namespace vistrel
