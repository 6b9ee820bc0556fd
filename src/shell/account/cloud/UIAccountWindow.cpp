#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/account/AccountContexts.h"
#include "shell/account/AccountManager.h"
#include "shell/account/AccountViews.h"
#include "shell/hub/AccountEvents.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/WindowRoles.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

// By account type, from 1.
constexpr struct {
    const char* icon;
    const char* name;
} providers[] = {{"account/ic_facbook_archive", "Facebook"},
                 {"account/ic_google_archive", "Google"},
                 {"account/ic_apple_archive", "Apple"}};

} // namespace

// The cloud save of a player who is signed in: whether there is one, and the buttons to upload and to download.
class UIAccountWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override;

private:
    using State = AccountManager::HttpRequestState;

    // How a transfer has ended.
    struct Result {
        const char* textKey;
        bool fillsBar;
    };

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1001}; }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override;

    AccountManager::Report Reporting(void (UIAccountWindow::*callback)(State));
    void RefreshAccountInfoShow() const;
    void GetOnlineSaveInfo(bool setLoaclSha);
    void GetSaveInfoCallBack(State state);

    void Confirm(int type, void (UIAccountWindow::*transfer)());
    void UpLoadBtnOnClick();
    void Upload();
    void Download();
    void DeleteBtnOnClick();
    void UploadCallBack(State state);
    void DownLoadCallBack(State state);
    void BeginTransfer(std::string title, bool showsResult);
    Routine ShowProcessPanel(bool showsResult);

    Image* m_AccountIcon = nullptr;
    Label* m_AccountTypeText = nullptr;
    Label* m_SaveDesText = nullptr;
    Label* m_SaveDateText = nullptr;
    Button* m_ReloadBtn = nullptr;
    Button* m_UpLoadBtn = nullptr;
    Button* m_DownLoadBtn = nullptr;
    Node* m_ProcessPanel = nullptr;
    Label* m_ProcessDesText = nullptr;
    Image* m_ProcessSlider = nullptr;
    Label* m_ProcessText = nullptr;
    NoticePanel* m_InfomPanel = nullptr;
    RoutineHandle textCor;
    std::optional<Result> result;
};

void UIAccountWindow::InitWindowOnAwake() {
    m_AccountIcon = Field<Image>("m_AccountIcon");
    m_AccountTypeText = Field<Label>("m_AccountTypeText");
    m_SaveDesText = Field<Label>("m_SaveDesText");
    m_SaveDateText = Field<Label>("m_SaveDateText");
    m_ProcessPanel = Field("m_ProcessPanel");
    m_ProcessDesText = Field<Label>("m_ProcessDesText");
    m_ProcessSlider = Field<Image>("m_ProcessSlider");
    m_ProcessText = Field<Label>("m_ProcessText");
    m_InfomPanel = Child<NoticePanel>("Notice");

    m_ReloadBtn = OnClick("m_ReloadBtn", [this] { GetOnlineSaveInfo(false); });
    m_UpLoadBtn = OnClick("m_UpLoadBtn", [this] { UpLoadBtnOnClick(); });
    m_DownLoadBtn = OnClick("m_DownLoadBtn",
                            [this] { Confirm(AccountConfirmWindowContextData::download, &UIAccountWindow::Download); });
    OnClick("m_DeleteBtn", [this] { DeleteBtnOnClick(); });
    OnClick("m_UnbindBtn", [this] {
        AccountManager::I().Unbind();
        CloseWindow();
    });
}

void UIAccountWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    SetProfileTransparent(WindowID_Personal2, true);
    RefreshAccountInfoShow();
    GetOnlineSaveInfo(false);
    if (IAccountMenu* menu = FindAccountMenu())
        menu->ActiveAllRect(false);
}

void UIAccountWindow::BeforeDestroyWindow() {
    AccountManager::I().StopCurrentHttpRequest();
    GameCenterController::I().CanPopWindowTwo.Release(this);
    SetProfileTransparent(WindowID_Personal2, false);
    if (IAccountMenu* menu = FindAccountMenu())
        menu->ActiveAllRect(true);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::Menu); // a download may have brought something to claim
}

AccountManager::Report UIAccountWindow::Reporting(void (UIAccountWindow::*callback)(State)) {
    return WhileAlive(this, [this, callback](State state) { (this->*callback)(state); });
}

void UIAccountWindow::RefreshAccountInfoShow() const {
    const int type = AccountManager::GetAccountInfo().value_or(AccountInfo()).accountType;
    const bool isKnown = type >= 1 && type <= std::ssize(providers);
    m_AccountTypeText->SetText(isKnown ? providers[type - 1].name : "");
    if (isKnown)
        m_AccountIcon->SetSprite(providers[type - 1].icon);
}

void UIAccountWindow::GetOnlineSaveInfo(bool setLoaclSha) {
    textCor.Stop();
    textCor = StartRoutine(ShowWaitingText(*m_SaveDesText, GameUtility::GetText("Account_6"), 0.5f));
    m_SaveDateText->SetNodeActive(false);
    m_ReloadBtn->SetNodeActive(false);
    SetUsable(*m_UpLoadBtn, false);
    SetUsable(*m_DownLoadBtn, false);
    AccountManager::I().GetAllSaveInfo(Reporting(&UIAccountWindow::GetSaveInfoCallBack), setLoaclSha);
}

void UIAccountWindow::GetSaveInfoCallBack(State state) {
    textCor.Stop();
    const bool hasSave = state == State::HasSaveFile;
    m_SaveDesText->SetText(GameUtility::GetText(state == State::Failed ? "Account_14"
                                                : hasSave              ? "Account_7"
                                                                       : "Account_9"));
    m_ReloadBtn->SetNodeActive(state == State::Failed);
    SetUsable(*m_UpLoadBtn, state != State::Failed);
    SetUsable(*m_DownLoadBtn, hasSave);
    m_SaveDateText->SetNodeActive(hasSave);
    const DateTime date = AccountManager::GetUpdatedTime();
    m_SaveDateText->SetText(
        GameUtility::GetFormattedText("Account_8", date.Year(), date.Month(), date.Day(), date.Hour(), date.Minute()));
}

void UIAccountWindow::Confirm(int type, void (UIAccountWindow::*transfer)()) {
    UICenterMasterManager::I().ShowWindow(
        WindowID_AccountConfirmWindow,
        AccountConfirmWindowContextData{.type = type,
                                        .confirmAction = WhileAlive(this, [this, transfer] { (this->*transfer)(); })});
}

void UIAccountWindow::UpLoadBtnOnClick() {
    if (AccountManager::CheckCanUpLoad())
        Confirm(AccountConfirmWindowContextData::upload, &UIAccountWindow::Upload);
    else
        m_InfomPanel->Show("Account_29");
}

void UIAccountWindow::Upload() {
    BeginTransfer(GameUtility::GetText("Account_16"), true);
    AccountManager::I().UploadSave(Reporting(&UIAccountWindow::UploadCallBack));
}

void UIAccountWindow::Download() {
    BeginTransfer(GameUtility::GetText("Account_20"), true);
    IAccountMenu* menu = FindAccountMenu();
    if (!menu)
        return DownLoadCallBack(State::Failed);
    menu->ShowDecodePanel(false);
    AccountManager::I().DownLoadSave(Reporting(&UIAccountWindow::DownLoadCallBack));
}

void UIAccountWindow::DeleteBtnOnClick() {
    BeginTransfer("正在删除线上存档", false);
    AccountManager::I().DeleteSave(Reporting(&UIAccountWindow::UploadCallBack));
}

void UIAccountWindow::UploadCallBack(State state) {
    if (state == State::Success) {
        result = {"Account_17", true};
        GetOnlineSaveInfo(true);
    } else {
        result = state == State::IllegalVersion ? Result{"Account_19", true} : Result{"Account_18", false};
    }
}

void UIAccountWindow::DownLoadCallBack(State state) {
    if (state != State::Success) {
        result = {state == State::SameVersion ? "Account_23" : "Account_22", false};
        return;
    }
    constexpr int returningPlayer = 2;
    KeyValueUtils::SetInt(SystemDefine::Player_Type, returningPlayer);
    LevelStore::I().ReadDecodeConfig();
    PlReportHelper::SendKeyValueMessage("if_download", "true", 0, "string");
    result = {"Account_21", true};
    if (IAccountMenu* menu = FindAccountMenu())
        menu->ShowDecodePanel(true);
    ProfileChangedEvent::Trigger();
}

void UIAccountWindow::BeginTransfer(std::string title, bool showsResult) {
    AccountManager::I().StopCurrentHttpRequest();
    result.reset();
    m_ProcessDesText->SetText(std::move(title));
    StartRoutine(ShowProcessPanel(showsResult));
}

// The bar only shows that time passes: it stops short of its end until the result is there.
Routine UIAccountWindow::ShowProcessPanel(bool showsResult) {
    constexpr float step = 0.005f;
    constexpr float waitingEnd = 0.9f;
    GameCenterController::I().CanPopWindowTwo.Hold(this);
    m_ProcessPanel->SetActive(true);
    m_ProcessText->SetText("0%");
    float& fill = m_ProcessSlider->fillAmount = 0.05f;
    while (!result || (result->fillsBar && fill < 1)) {
        co_await NextFrame{};
        fill = std::min(1.f, fill + (fill < waitingEnd ? step : 0) + (result ? step : 0));
        m_ProcessText->SetText(Format("{0}%", static_cast<int>(fill * 100)));
    }
    m_ProcessPanel->SetActive(false);
    GameCenterController::I().CanPopWindowTwo.Release(this);
    if (showsResult)
        m_InfomPanel->Show(result->textKey);
}

template WindowClass ClassOf<UIAccountWindow>();

} // namespace vistrel
