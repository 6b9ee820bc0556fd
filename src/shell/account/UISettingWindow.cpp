#include "core/base/Debuger.h"
#include "core/base/HostText.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/ABTestManager.h"
#include "core/reports/FirebaseTapper.h"
#include "engine/data/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "host/MessageFlow.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/shop/AdRemovalOffer.h"
#include "shell/shop/Offer.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel {
namespace {

// A button of "otherSetting" that opens a window or sends the host a message.
struct Entry {
    std::string_view name;
    bool SettingState::* allowed = nullptr; // none: it stays as the template has it
    WindowID window = WindowID_Invaild;
    int message = 0;
};

constexpr Entry entries[] = {
    {"language", nullptr, WindowID_SelectLang},
    {"comment", &SettingState::comment, WindowID_Comment},
    {"share", &SettingState::share, WindowID_Share},
    {"conversion", &SettingState::conversion, WindowID_Conversion},
    {"logout", &SettingState::logout, WindowID_Logout},
    {"logoutIos", nullptr, WindowID_LogoutIos},
    {"login", &SettingState::loginAndroid, {}, SystemDefine::ShowLogin},
    {"feedback", &SettingState::feedback, {}, SystemDefine::ShowCustomFeedBack},
    {"oppo", &SettingState::oppo, {}, SystemDefine::Oppo},
    {"resetPurchase", &SettingState::restore, {}, SystemDefine::Restore},
    {"policy", nullptr, {}, SystemDefine::PolicyCode},
    {"service", nullptr, {}, SystemDefine::ServiceyCode},
};

constexpr int maxInOneColumn = 6;

void Follow(const Entry& entry) {
    if (entry.window == WindowID_Comment)
        return UICenterMasterManager::I().ShowWindow(entry.window, CommentWindowContextData{});
    if (entry.message == 0)
        return UICenterMasterManager::I().ShowWindow(entry.window);
    if (entry.message == SystemDefine::ShowCustomFeedBack) {
        if (!GameCenterController::I().CanClickBtn())
            return;
        Debuger::Log("Vexel:点击了反馈按钮");
    }
    VexelAgent::SendMessage(entry.message, 0);
}

} // namespace

// The three switches, and the ways to everything that is not play.
class UISettingWindow : public UIPopupWindow, public IMessageCallback {
public:
    void ShowWindow(const WindowContext& context) override;
    void OnMessageReceived(const Message& msg) override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .windowData = {.windowSite = UIWindowSite::Normal}};
    }
    void InitWindowOnAwake() override;

    void RefreshOtherSetting() const;
    void RefreshTakeoutAD() const;
    void ChooseColumns() const;
    void RefreshLoginText(bool loginSuc) const;
    void ShowVersion(std::string_view hostVersion) const;
    void TakeoutADBtnOnClick();

    void BindSocialButton(const char* name, const char* clickedKey, Action open);

    Node* otherRect = nullptr;
    std::vector<Button*> entryButtons; // in the order of `entries`
    Button* m_TakeoutADBtn = nullptr;
    Node* m_TakeoutADRedDot = nullptr;
    Label* m_LogInBtnText = nullptr;
    Label* m_VersionText = nullptr;
};

void UISettingWindow::InitWindowOnAwake() {
    otherRect = Child("Container/otherSetting");
    for (const Entry& entry : entries)
        entryButtons.push_back(OnClick(Concat("Container/otherSetting/", entry.name), [&entry] { Follow(entry); }));
    m_TakeoutADBtn = OnClick("m_TakeoutADBtn", [this] { TakeoutADBtnOnClick(); });
    m_TakeoutADRedDot = m_TakeoutADBtn->GetNode().Child("RedDot");
    m_LogInBtnText = otherRect->Child<Label>("login/Text");
    m_VersionText = Field<Label>("m_VersionText");
    BindSocialButton(FirebaseTapper::COMMUNITY_FACEBOOK, SystemDefine::FACEBOOK_CLICKED, [] {
        VexelAgent::SendMessage(SystemDefine::OpenUrl, 0, Settings::I()["social.facebookPage"].AsString());
    });
    BindSocialButton(FirebaseTapper::COMMUNITY_COMMUNITY, "community_clicked",
                     [] { UICenterMasterManager::I().ShowWindow(WindowID_CommunityWindow); });
    for (const int key : {SystemDefine::PurchaseCode, SystemDefine::GetCurrentVersion, SystemDefine::ShowLogin})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
}

void UISettingWindow::BindSocialButton(const char* name, const char* clickedKey, Action open) {
    Node* redDot = otherRect->Child(name)->Child("RedDot");
    redDot->SetActive(KeyValueUtils::GetInt(clickedKey) == 0);
    OnClick(Concat("Container/otherSetting/", name), [=] {
        KeyValueUtils::SetInt(clickedKey, 1);
        redDot->SetActive(false);
        FirebaseTapper::FireBaseReport(FirebaseTapper::SETTING_COMMUNITY, "2", name);
        open();
    });
}

void UISettingWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    VexelAgent::SendMessage(SystemDefine::GetCurrentVersion, 0);
    RefreshOtherSetting();
}

void UISettingWindow::RefreshOtherSetting() const {
    const SettingState& state = GameCenterController::I().settingState;
    for (size_t i = 0; i < std::size(entries); ++i)
        if (entries[i].allowed)
            entryButtons[i]->SetNodeActive(state.*entries[i].allowed);
    if (state.loginAndroid) {
        const auto signedIn = VexelAgent::CallNativeReturn<BoolNativeData>(SystemDefine::CheckLogin);
        RefreshLoginText(signedIn && signedIn->Data);
    }
    RefreshTakeoutAD();
    ChooseColumns();
}

void UISettingWindow::RefreshTakeoutAD() const {
    m_TakeoutADBtn->SetNodeActive(!PurchaseManager::HasTakeOutAd());
    if (PurchaseManager::HasTakeOutAd())
        return;
    AdRemovalOffer::ReportShown(AdRemovalOffer::InSettings);
    AdjustHelper::SendPurchaseMsg(SystemDefine::SkuTakeoutad());
    m_TakeoutADRedDot->SetActive(AdRemovalOffer::HasRedDot());
}

void UISettingWindow::ChooseColumns() const {
    const auto shown = std::ranges::count_if(otherRect->Children(), &Node::IsActiveSelf);
    GridLayout& grid = *otherRect->Get<GridLayout>();
    grid.columns = shown > maxInOneColumn ? 2 : 1;
    grid.cellSize.x = (otherRect->Size().x + grid.spacing.x) / grid.columns - grid.spacing.x;
}

// Only the hosts of one country show this button.
void UISettingWindow::RefreshLoginText(bool loginSuc) const {
    m_LogInBtnText->SetText(loginSuc ? "账号设置" : "账号登录");
}

void UISettingWindow::ShowVersion(std::string_view hostVersion) const {
    ABTestManager& tests = ABTestManager::I();
    const std::string build = GameCenterController::GameVersion + (tests.HasTest() ? tests.GetCurrentTestOption() : "");
    m_VersionText->SetText(Format("{0}({1})", hostVersion, build));
}

void UISettingWindow::TakeoutADBtnOnClick() {
    if constexpr (AdRemovalOffer::HasWindow()) {
        AdRemovalOffer::ClearRedDot();
        m_TakeoutADRedDot->SetActive(false);
        AdRemovalOffer::OpenWindow(AdRemovalOffer::InSettings, WhileAlive(this, [this] { RefreshOtherSetting(); }));
    } else {
        Offer::OfAdRemoval().Request({.channel = Offer::AdRemovalChannel});
    }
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
