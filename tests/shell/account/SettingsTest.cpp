#include "core/audio/AudioManager.h"
#include "core/base/SystemDefine.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Button.h"
#include "host/text/I18n.h"
#include "host/text/TextHolders.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

class SettingsTest : public StartedGameTest {
protected:
    void Open() {
        Tap("UIMenuWindow/Buttons/Setting");
        Wait(1);
    }

    static bool IsAudible(bool music) {
        return std::ranges::any_of(AudioManager::I().GetNode().GetAll<AudioSource>(), [&](const AudioSource* source) {
            return source->Loop() == music && source->IsPlaying() && !source->Mute();
        });
    }

    static bool IsOn(std::string_view name) { return Find(Concat("musicSetting/", name))->Get<Toggle>()->IsOn(); }
};

TEST_F(SettingsTest, SwitchesActOnTheSoundAndOutliveARestart) {
    Open();
    ASSERT_TRUE(RunUntil([] { return IsAudible(true); }));
    Tap("musicSetting/music");
    EXPECT_FALSE(IsAudible(true));
    AudioManager::I().PlaySound("finditem");
    EXPECT_TRUE(IsAudible(false));
    Tap("musicSetting/soundeffect");
    AudioManager::I().PlaySound("finditem");
    EXPECT_FALSE(IsAudible(false));
    ASSERT_FALSE(IsOn("shake"));
    Tap("musicSetting/shake");

    StartAgain();
    Open();
    Wait(1);
    EXPECT_FALSE(IsAudible(true));
    EXPECT_FALSE(IsOn("music"));
    EXPECT_FALSE(IsOn("soundeffect"));
    EXPECT_TRUE(IsOn("shake"));
    Tap("musicSetting/music");
    EXPECT_TRUE(RunUntil([] { return IsAudible(true); }));
}

TEST_F(SettingsTest, EveryButtonThatIsShownLeadsSomewhere) {
    host.Script(R"({"notices": "show"})");
    Open();
    EXPECT_TRUE(TextOf(*Find("UISettingWindow/Version")).starts_with("1.0(0914"));
    for (const auto& button : Find("otherSetting")->Children()) {
        if (!button->IsActive())
            continue;
        const size_t windows = UICenterMasterManager::I().ShownWindows().size();
        Tap(*button);
        Wait(1);
        EXPECT_TRUE(Find("DeskNotice") || UICenterMasterManager::I().ShownWindows().size() > windows) << button->name;
        if (Find("DeskNotice"))
            Back();
        else
            UICenterMasterManager::I().ShownWindows().back()->CloseWindow();
        Wait(1);
    }
}

TEST_F(SettingsTest, AHostWithASignInOfItsOwnGetsAButtonForIt) {
    Open();
    EXPECT_FALSE(Find("otherSetting/login"));
    Back();
    WaitUntilGone("UISettingWindow");
    host.Send(SystemDefine::GetSettingState, 0, R"({"loginAndroid": true})");
    Open();
    EXPECT_EQ(TextOf(WaitFor("otherSetting/login")), "账号登录");
    Tap("otherSetting/login");
    Frames(3);
    EXPECT_EQ(TextOf(WaitFor("otherSetting/login")), "账号设置");
}

TEST_F(SettingsTest, AdRemovalIsBoughtAndRestoredAndThePanelClosesUp) {
    host.Send(SystemDefine::GetSettingState, 0, R"({"restore": true, "conversion": true})"); // nine buttons
    Open();
    const float height = Find("UISettingWindow/Container")->Size().y;
    Tap("takeoutAD");
    WaitUntilGone("takeoutAD");
    EXPECT_EQ(host.Received(SystemDefine::PurchaseCode).at(0).data["channel"].AsInt(), 4);
    EXPECT_LT(Find("UISettingWindow/Container")->Size().y, height);

    PurchaseManager::ClearTakeOutAd();
    Back();
    WaitUntilGone("UISettingWindow");
    Open();
    ASSERT_TRUE(Find("takeoutAD"));
    Tap("resetPurchase");
    WaitUntilGone("takeoutAD");
    EXPECT_TRUE(PurchaseManager::HasTakeOutAd());
}

TEST_F(SettingsTest, ALanguageRedrawsWhatIsOpenAndIsKept) {
    Open();
    Tap("otherSetting/language");
    WaitFor("UISelectLangWindow");
    const std::string english = TextOf(*Find("otherSetting/language"));
    for (const SystemLanguageExtend& language : I18n::I().CurrentHolder().Languages()) {
        Node& row = *Find(Concat("UISelectLangWindow/", language.Name));
        Wait(1);
        ScrollTo(row);
        Tap(row);
        Wait(0.3);
        EXPECT_EQ(Find("UISelectLangWindow/flag")->Position(), row.Position());
        EXPECT_EQ(TextOf(*Find("otherSetting/language")) == english, language == SystemLanguageExtend::English)
            << language.Name << " is offered without texts of its own";
    }
    const SystemLanguageExtend chosen = I18n::I().CurrentLanguageExtend();
    ASSERT_NE(chosen, SystemLanguageExtend::English);
    Back();
    WaitUntilGone("UISelectLangWindow");
    EXPECT_TRUE(Find("UISettingWindow"));

    StartAgain();
    EXPECT_EQ(I18n::I().CurrentLanguageExtend(), chosen);
}

} // namespace
} // namespace vistrel
