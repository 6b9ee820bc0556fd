#include "core/base/Debuger.h"
#include "core/base/HostText.h"
#include "core/base/SystemDefine.h"
#include "core/reports/ABTestManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"
#include "host/text/TextKeySet.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/shop/AdRemovalOffer.h"
#include "shell/shop/Offer.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {
namespace {

// A button of "otherSetting" that opens a window or sends the host a message.
struct Entry {
    std::string_view name;
    bool SettingState::*allowed = nullptr; // none: the host has no say
    WindowID window = WindowID_Invaild;    // the button is hidden while the game has no such window
    int message = 0;                       // is sent in place of opening it
};

constexpr Entry entries[] = {
    {"language", nullptr, WindowID_SelectLang},
    {"comment", &SettingState::comment, WindowID_Comment},
    {"share", &SettingState::share, WindowID_Share},
    {"conversion", &SettingState::conversion, WindowID_Conversion},
    {"logout", &SettingState::logout, WindowID_Logout},
    {"login", &SettingState::loginAndroid, WindowID_Account, SystemDefine::ShowLogin},
    {"feedback", &SettingState::feedback, WindowID_Feedback, SystemDefine::ShowCustomFeedBack},
    {"oppo", &SettingState::oppo, WindowID_Invaild, SystemDefine::Oppo},
    {"resetPurchase", &SettingState::restore, WindowID_Invaild, SystemDefine::Restore},
    {"policy", nullptr, WindowID_Invaild, SystemDefine::PolicyCode},
    {"service", nullptr, WindowID_Invaild, SystemDefine::ServiceyCode},
};

constexpr int maxInOneColumn = 6;

bool IsOffered(const Entry& entry) {
    return (!entry.allowed || GameCenterController::I().settingState.*entry.allowed) &&
           (entry.window == WindowID_Invaild || UICenterMasterManager::I().HasWindowClass(entry.window));
}

void Follow(const Entry& entry) {
    if (entry.message == 0)
        return UICenterMasterManager::I().ShowWindow(entry.window);
    if (entry.message == SystemDefine::ShowCustomFeedBack) {
        if (!GameCenterController::I().CanClickBtn())
            return;
        Debuger::Log("Vexel:点击了反馈按钮");
    }
    VexelAgent::SendMessage(entry.message, 0);
    // The host says nothing when there is nothing to restore.
    if (entry.message == SystemDefine::Restore)
        GameUtility::ShowTip(GameUtility::GetText("Setting_RestoreAsked"));
}

} // namespace

// The three switches, and the ways to everything that is not play.
class UISettingWindow : public UIPopupWindow, public IMessageCallback {
public:
    void ShowWindow(const WindowContext& context) override;
    void OnMessageReceived(const Message& msg) override;

private:
    void InitWindowCoreData() override;
    void InitWindowOnAwake() override;

    void RefreshOtherSetting() const;
    void RefreshTakeoutAD() const;
    void ChooseColumns() const;
    void RefreshLoginText(bool loginSuc) const;
    void ShowVersion(std::string_view hostVersion) const;
    void TakeoutADBtnOnClick();

    Node* otherRect = nullptr;
    Node* m_TakeoutADBtn = nullptr;
};

void UISettingWindow::InitWindowCoreData() {
    windowData.windowSite = UIWindowSite::Normal;
    PageType = 3;
}

void UISettingWindow::InitWindowOnAwake() {
    otherRect = Child("Container/otherSetting");
    for (const Entry& entry : entries)
        otherRect->Child<Button>(entry.name)->onClick.Add(this, [&entry] { Follow(entry); });
    m_TakeoutADBtn = Field("m_TakeoutADBtn");
    m_TakeoutADBtn->Get<Button>()->onClick.Add(this, [this] { TakeoutADBtnOnClick(); });
    for (const int key : {SystemDefine::PurchaseCode, SystemDefine::GetCurrentVersion, SystemDefine::ShowLogin})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
}

void UISettingWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    VexelAgent::SendMessage(SystemDefine::GetCurrentVersion, 0);
    RefreshOtherSetting();
}

void UISettingWindow::RefreshOtherSetting() const {
    for (const Entry& entry : entries)
        otherRect->Child(entry.name)->SetActive(IsOffered(entry));
    if (otherRect->Child("login")->IsActiveSelf()) {
        const auto signedIn = VexelAgent::CallNativeReturn<BoolNativeData>(SystemDefine::CheckLogin);
        RefreshLoginText(signedIn && signedIn->Data);
    }
    RefreshTakeoutAD();
    ChooseColumns();
}

void UISettingWindow::RefreshTakeoutAD() const {
    m_TakeoutADBtn->SetActive(!PurchaseManager::HasTakeOutAd());
    if (PurchaseManager::HasTakeOutAd())
        return;
    AdRemovalOffer::ReportShown(AdRemovalOffer::InSettings);
    AdjustHelper::SendPurchaseMsg(SystemDefine::SkuTakeoutad());
    m_TakeoutADBtn->Child("RedDot")->SetActive(AdRemovalOffer::HasRedDot());
}

void UISettingWindow::ChooseColumns() const {
    const auto shown = std::ranges::count_if(otherRect->Children(), &Node::IsActiveSelf);
    GridLayout& grid = *otherRect->Get<GridLayout>();
    grid.columns = shown > maxInOneColumn ? 2 : 1;
    grid.cellSize.x = (otherRect->Size().x + grid.spacing.x) / grid.columns - grid.spacing.x;
}

void UISettingWindow::RefreshLoginText(bool loginSuc) const {
    otherRect->Child<TextKeySet>("login/Text")->SetKey(loginSuc ? "Setting_Account" : "Setting_Login");
}

void UISettingWindow::ShowVersion(std::string_view hostVersion) const {
    ABTestManager& tests = ABTestManager::I();
    const std::string build = GameCenterController::GameVersion + (tests.HasTest() ? tests.GetCurrentTestOption() : "");
    Field<Label>("m_VersionText")->SetText(Format("{0}({1})", hostVersion, build));
}

void UISettingWindow::TakeoutADBtnOnClick() {
    if (!AdRemovalOffer::HasWindow())
        return Offer::OfAdRemoval().Request({.channel = Offer::AdRemovalChannel});
    AdRemovalOffer::ClearRedDot();
    m_TakeoutADBtn->Child("RedDot")->SetActive(false);
    AdRemovalOffer::OpenWindow(AdRemovalOffer::InSettings, WhileAlive(this, [this] { RefreshOtherSetting(); }));
}

void UISettingWindow::OnMessageReceived(const Message& msg) {
    if (msg.Key == SystemDefine::ShowLogin)
        RefreshLoginText(msg.State == 1);
    else if (msg.Key == SystemDefine::GetCurrentVersion)
        ShowVersion(HostText(msg));
    else if (PurchaseManager::HasTakeOutAd()) // whichever product has brought it
        RefreshOtherSetting();
}

template WindowClass ClassOf<UISettingWindow>();

} // namespace vistrel
