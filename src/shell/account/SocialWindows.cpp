#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/FirebaseTapper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/data/Settings.h"
#include "engine/input/Device.h"
#include "engine/ui/Button.h"
#include "engine/video/VideoPlayer.h"
#include "host/VexelAgent.h"
#include "shell/account/AccountContexts.h"
#include "shell/player/CheckInUtils.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {

// The game's two chat groups, each behind a QR code.
class UICommunityWindow : public UIPopupWindow {
    struct Group {
        const char* name; // in reports
        const char* button;
        const char* code;
        const char* clickedKey;
        const char* buttonId;
    };

    static constexpr Group groups[] = {
        {FirebaseTapper::COMMUNITY_QQ, "m_QQBtn", "m_QqQRCode", "community_qq_clicked", "game_group_qq"},
        {FirebaseTapper::COMMUNITY_WECHAT, "m_WeiXinBtn", "m_WeiXinQRCode", "community_weixin_clicked",
         "game_group_vx"}};

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1010}; }

    void InitWindowOnAwake() override {
        for (const Group& group : groups)
            Offer(group);
        Field("m_WeiXinBtn")->SetActive(KeyValueUtils::GetInt(KeyValueUtils::COMMUNITY_WECHET_SHOW) == 1);
    }

    void Offer(const Group& group) {
        Node* redDot = Field(group.button)->Child("RedDot");
        Node* code = Field(group.code);
        redDot->SetActive(KeyValueUtils::GetInt(group.clickedKey) == 0);
        code->Child<Button>("Close")->onClick.Add(this, [code] { code->SetActive(false); });
        OnClick(group.button, [&group, redDot, code] {
            KeyValueUtils::SetInt(group.clickedKey, 1);
            FirebaseTapper::FireBaseReport(FirebaseTapper::SETTING_COMMUNITY, "2", group.name);
            PlReportHelper::BtnClickReport(group.buttonId);
            redDot->SetActive(false);
            code->SetActive(true);
        });
        FirebaseTapper::FireBaseReport(FirebaseTapper::SETTING_COMMUNITY, "1", group.name);
    }
};

// Invites the player to the game's page, with a looping video.
class UIFacebookWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return FacebookWindowContextData{.type = 1}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        if (const auto asked = context.As<FacebookWindowContextData>())
            notShowTodayToggle->SetNodeActive(asked->type == 1 || asked->type == 2);
    }

    void HideWindow(Action onComplete) override {
        videoPlayer->Stop();
        UIPopupWindow::HideWindow(std::move(onComplete));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }

    void InitWindowOnAwake() override {
        videoPlayer = Field<VideoPlayer>("videoPlayer");
        notShowTodayToggle = Field<Toggle>("notShowTodayToggle");
        notShowTodayToggle->SetOn(!CheckInUtils::HasDailyBonus(SystemDefine::FACEBOOK_WINDOW_SHOW));
        notShowTodayToggle->onChanged.Add(this, [](bool on) {
            if (on)
                CheckInUtils::SaveGetDailyBonusDay(SystemDefine::FACEBOOK_WINDOW_SHOW);
            else
                KeyValueUtils::DeleteKey(SystemDefine::FACEBOOK_WINDOW_SHOW);
        });
        OnClick("confirmBtn", [] {
            VexelAgent::SendMessage(SystemDefine::OpenUrl, 0, Settings::I()["social.facebookPage"].AsString());
        });
    }

    void OnEntered() override { videoPlayer->Play(ResourcesUtils::GetVideoStreamingPathByName("FacebookVideo.mp4")); }

    VideoPlayer* videoPlayer = nullptr;
    Toggle* notShowTodayToggle = nullptr;
};

// Puts a link to the game on the clipboard.
class UIShareWindow : public UIPopupWindow {
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }

    void InitWindowOnAwake() override {
        OnClick("Container/duplicateBtn", [] {
            Device::I().SetClipboard(Settings::I()["social.shareUrl"].AsString());
            GameUtility::ShowTip(GameUtility::GetText("CopySuccess"));
            VexelAgent::SendMessage(SystemDefine::ShowShare, 0);
        });
    }
};

template WindowClass ClassOf<UICommunityWindow>();
template WindowClass ClassOf<UIFacebookWindow>();
template WindowClass ClassOf<UIShareWindow>();

} // namespace vistrel
