#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/account/AccountManager.h"
#include "shell/account/AccountViews.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/WindowRoles.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

// Signs the player in with one of the providers, or out.
class UIAccountSelectWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override;

private:
    using State = AccountManager::HttpRequestState;

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1001}; }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override;

    void RefreshBtnList() const;
    void Login(int provider, const char* reportName);
    void LoginAction(bool loginSuccess, const char* reportName);
    void GetSaveInfoCallBack(State state);
    void GoOnToCloudSave();
    void UnBindBtnOnClick();
    void HideWaitingPanel();

    Button* m_FaceBookBtn = nullptr;
    Button* m_GoogleBtn = nullptr;
    Button* m_UnBindBtn = nullptr;
    NoticePanel* m_InfomPanel = nullptr;
    Node* m_WaitingPanel = nullptr;
    Label* m_WaitingText = nullptr;
    RoutineHandle textCor;
    bool hasReleasedMenu = false;
};

void UIAccountSelectWindow::InitWindowOnAwake() {
    m_FaceBookBtn = OnClick("m_FaceBookBtn", [this] { Login(1, "FB"); });
    m_GoogleBtn = OnClick("m_GoogleBtn", [this] { Login(2, "GP"); });
    OnClick("m_AppleIDBtn", [this] { Login(3, "Apple"); });
    m_UnBindBtn = OnClick("m_UnBindBtn", [this] { UnBindBtnOnClick(); });
    m_InfomPanel = Child<NoticePanel>("Notice");
    m_WaitingPanel = Field("m_WaitingPanel");
    m_WaitingText = Field<Label>("m_WaitingText");
}

void UIAccountSelectWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    SetProfileTransparent(WindowID_Personal2, true);
    RefreshBtnList();
}

void UIAccountSelectWindow::BeforeDestroyWindow() {
    HideWaitingPanel();
    AccountManager::I().RemoveLoginCallBack();
    AccountManager::I().RemoveCompleteAction();
    SetProfileTransparent(WindowID_Personal2, false);
    if (IAccountMenu* menu = FindAccountMenu(); menu && hasReleasedMenu)
        menu->ShowDecodePanel(true);
}

void UIAccountSelectWindow::RefreshBtnList() const {
    const bool isSignedIn = AccountManager::IsLoggedIn();
    SetUsable(*m_FaceBookBtn, !isSignedIn);
    SetUsable(*m_GoogleBtn, !isSignedIn);
    m_UnBindBtn->SetNodeActive(isSignedIn);
}

void UIAccountSelectWindow::Login(int provider, const char* reportName) {
    if (IAccountMenu* menu = FindAccountMenu(); menu && !std::exchange(hasReleasedMenu, true))
        menu->DestroyModeRes();
    GameCenterController::I().CanPopWindow.Hold(this);
    m_WaitingPanel->SetActive(true);
    textCor = StartRoutine(ShowWaitingText(*m_WaitingText, GameUtility::GetText("Account_5"), 0.3f));
    AccountManager::I().Login(provider,
                              WhileAlive(this, [this, reportName](bool success) { LoginAction(success, reportName); }));
}

void UIAccountSelectWindow::LoginAction(bool loginSuccess, const char* reportName) {
    PlReportHelper::LoginReport(LevelStore::I().GetMaxLevel_Decode(false), PlayerDataHelper::GetVideoTotalCount(),
                                reportName, loginSuccess);
    if (!loginSuccess) {
        HideWaitingPanel();
        return m_InfomPanel->Show("Account_4");
    }
    if (IAccountMenu* menu = FindAccountMenu(); menu && std::exchange(hasReleasedMenu, false))
        menu->ShowDecodePanel(true);
    if (AccountManager::CanShowSaveFile())
        GoOnToCloudSave();
    else
        AccountManager::I().GetAllSaveInfo(WhileAlive(this, [this](State state) { GetSaveInfoCallBack(state); }),
                                           false);
}

void UIAccountSelectWindow::GetSaveInfoCallBack(State state) {
    if (state != State::HasSaveFile) {
        HideWaitingPanel();
        return CloseWindow();
    }
    KeyValueUtils::SetInt(SystemDefine::PLAYER_HAVE_SAVE_FILE, 1);
    VexelAgent::SendMessage(SystemDefine::HasSaveFile, 0);
    GoOnToCloudSave();
}

void UIAccountSelectWindow::GoOnToCloudSave() {
    HideWaitingPanel();
    CloseWith([] { UICenterMasterManager::I().ShowWindow(WindowID_Account); });
}

void UIAccountSelectWindow::UnBindBtnOnClick() {
    AccountManager::I().Unbind();
    QuitAnimation([this] { ShowWindow({}); });
}

void UIAccountSelectWindow::HideWaitingPanel() {
    GameCenterController::I().CanPopWindow.Release(this);
    textCor.Stop();
    m_WaitingPanel->SetActive(false);
}

template WindowClass ClassOf<UIAccountSelectWindow>();

} // namespace vistrel
