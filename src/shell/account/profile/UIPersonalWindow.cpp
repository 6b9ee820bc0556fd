#include "core/base/ABTests.h"
#include "core/base/HostText.h"
#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "core/config/RuleTables.h"
#include "core/content/SpriteManager.h"
#include "core/reports/PlReportHelper.h"
#include "engine/input/Device.h"
#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"
#include "shell/account/AccountManager.h"
#include "shell/account/profile/ProfileRows.h"
#include "shell/hub/AccountEvents.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

// What both profile windows show: the player's picture and name, and the pictures that stars earn.
class ProfileWindow : public UIPopupWindow, public MMEventListener<ProfileChangedEvent> {
public:
    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        Refresh();
    }

    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const ProfileChangedEvent&) override { Refresh(); }

protected:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }

    void InitWindowOnAwake() override {
        m_HeadImage = Field<Image>("m_HeadImage");
        m_NameText = Field<Label>("m_NameText");
        m_AchievementScrollRect = Field("m_AchievementScrollRect");
        OnClick("m_HeadBtn", [] { UICenterMasterManager::I().ShowWindow(WindowID_HeadSetting); });
        m_RenameBtn = OnClick("m_RenameBtn", [] { UICenterMasterManager::I().ShowWindow(WindowID_Rename); });
        EventRegister::MMEventStartListening<ProfileChangedEvent>(this);
    }

    virtual void RefreshNameText() const { m_NameText->SetText(PlayerStore::I().props.currentName); }

    Label* m_NameText = nullptr;
    Button* m_RenameBtn = nullptr;

private:
    void Refresh() const {
        const Props& props = PlayerStore::I().props;
        if (SpritePtr head = SpriteManager::I().GetHead(props.currentHeadIndex))
            m_HeadImage->sprite = std::move(head);
        RefreshNameText();

        m_AchievementScrollRect->DestroyChildren();
        for (const LevelBonusCfg& bonus : RuleTables::I().levelBonusCfg)
            Templates::I()
                .Instantiate("UIPrefab/AchievementItem", *m_AchievementScrollRect)
                .Child<AchievementItem>("")
                ->SetInfo(bonus, std::ranges::count(props.unlcokHeads, bonus.bonusIndex) > 0);
    }

    Image* m_HeadImage = nullptr;
    Node* m_AchievementScrollRect = nullptr;
};

// The profile that the menu opens, with the player's id and the way to the cloud save.
class UIPersonal2Window : public ProfileWindow, public IMessageCallback {
public:
    void OnMessageReceived(const Message& msg) override {
        userId = HostText(msg);
        m_UserIdText->SetText("ID:" + userId);
        m_CopyBtn->SetNodeActive(!userId.empty());
    }

private:
    void InitWindowOnAwake() override {
        ProfileWindow::InitWindowOnAwake();
        m_UserIdText = Field<Label>("m_UserIdText");
        OnClick("m_SaveBtn", SaveBtnOnClick);
        m_CopyBtn = OnGatedClick("m_CopyBtn", [this] {
            Device::I().SetClipboard(userId);
            GameUtility::ShowTip(GameUtility::GetText("CopySuccess"));
        });
        MessageFlow::Register(SystemDefine::GetUserId, this, Schedulers::MainFramelet());
        VexelAgent::SendMessage(SystemDefine::GetUserId, 0);
    }

    void RefreshNameText() const override {
        m_RenameBtn->SetNodeActive(!AccountManager::IsLoggedIn());
        m_NameText->SetText(PlayerStore::I().ShownName());
    }

    static void SaveBtnOnClick() {
        PlReportHelper::BtnClickReport("login_button");
        const bool isReady = AccountManager::IsLoggedIn() && AccountManager::CanShowSaveFile();
        UICenterMasterManager::I().ShowWindow(isReady ? WindowID_Account : WindowID_AccountSelect);
    }

    Label* m_UserIdText = nullptr;
    Button* m_CopyBtn = nullptr;
    std::string userId;
};

// The profile with a second tab for medals.
class UIPersonalWindow : public ProfileWindow {
    void InitWindowOnAwake() override {
        ProfileWindow::InitWindowOnAwake();
        if constexpr (ABTestCell_NewTask1::HasTask()) {
            m_PersonalPanel = Field("m_PersonalPanel");
            m_MedalPanel = Field("m_MedalPanel");
            m_PersonalMarkOverlay = OnClick("m_PersonalMarkOverlay", [this] { ShowTab(true); });
            m_MedalMarkOverlay = OnClick("m_MedalMarkOverlay", [this] { ShowTab(false); });
            GenerateMedalItems(*Field("m_MedalScrollRect"));
            ShowTab(true);
        } else {
            for (const char* part : {"m_PersonalMarkOverlay", "m_MedalMarkOverlay", "m_MedalPanel"})
                Field(part)->SetActive(false);
        }
    }

    static void GenerateMedalItems(Node& list) {
        const std::string table = Resources::I().Read(ABTestCell_NewTask1::BadgeDataConfigPath()).value_or("[]");
        for (const MedalConfig& medal : FromJson<std::vector<MedalConfig>>(Json::ParseOrLog(table, "the medals")))
            Templates::I()
                .Instantiate("UIPrefab/MedalItem", list)
                .Child<MedalItem>("")
                ->SetInfo(medal, PropsHelper::GetProp(medal.linkPropId) > 0);
    }

    void ShowTab(bool personal) const {
        m_PersonalPanel->SetActive(personal);
        m_MedalPanel->SetActive(!personal);
        m_PersonalMarkOverlay->GetNode().Child<Image>("")->grey = !personal;
        m_MedalMarkOverlay->GetNode().Child<Image>("")->grey = personal;
    }

    Node* m_PersonalPanel = nullptr;
    Node* m_MedalPanel = nullptr;
    Button* m_PersonalMarkOverlay = nullptr;
    Button* m_MedalMarkOverlay = nullptr;
};

template WindowClass ClassOf<UIPersonal2Window>();
template WindowClass ClassOf<UIPersonalWindow>();

} // namespace vistrel
