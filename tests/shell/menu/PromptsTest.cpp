#include "core/base/KeyValueUtils.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/video/VideoDecoder.h"
#include "engine/video/VideoPlayer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/moregames/MoreGameRect.h"
#include "shell/player/NotifyHelper.h"
#include "shell/shop/RewardsTest.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/PromptContexts.h"
#include "support/Reports.h"

namespace vistrel {
namespace {

class PromptsTest : public RewardsTest {
protected:
    bool WasReported(std::string_view part) const { return CountMentions(host, part) > 0; }

    // `isOvertaken`: a window opens over a level before the prompt appears.
    void AskForRating(bool isOvertaken = false) {
        Templates::I()
            .Instantiate("UIPrefab/UICommentViceWindow2", UICenterMasterManager::I().UITopWidowRoot())
            .Get<UIWindowBase>()
            ->ShowWindow(PauseContextData{.closeCallback = [this] { ++closings; }});
        EXPECT_FALSE(GameCenterController::I().CanPopWindow.IsOpen());
        if (isOvertaken) {
            Time::BeginEra();
            Time::StandStill(true);
        }
        Wait(3.5);
    }

    void Rate(int stars) {
        AskForRating();
        EXPECT_FALSE(Find("UICommentViceWindow2/Lit") ||
                     WaitFor("UICommentViceWindow2/Rate").Get<Button>()->IsUsable());
        EXPECT_EQ(TextOf(WaitFor("UICommentViceWindow2")).find("Tap a star"), std::string::npos);
        Tap(Concat("UICommentViceWindow2/Star", stars));
        Tap("UICommentViceWindow2/Rate");
    }

    int closings = 0;
};

TEST_F(PromptsTest, AGoodMarkLeadsToTheStoreAndAPoorOneToFeedback) {
    host.Silence(SystemDefine::GradeCode);
    Rate(4);
    Wait(1.5);
    EXPECT_EQ(closings, 0);
    WaitUntilGone("UICommentViceWindow2");
    EXPECT_EQ(host.Received(SystemDefine::GradeCode).at(0).state, 1);
    EXPECT_EQ(host.Received(SystemDefine::AdjustCode).at(0).text, "pq7r3k");
    EXPECT_TRUE(KeyValueUtils::HasKey(SystemDefine::Commented));

    Rate(3);
    WaitUntilGone("UICommentViceWindow2");
    EXPECT_EQ(host.Count(SystemDefine::GradeCode), 1);
    EXPECT_EQ(host.Count(SystemDefine::ShowCustomFeedBack), 1);
    EXPECT_EQ(closings, 2);
    EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
}

TEST_F(PromptsTest, OnlyItsButtonDeclinesToRate) {
    AskForRating();
    Back();
    Wait(1);
    EXPECT_TRUE(Find("UICommentViceWindow2") && !Find("UIForceQuitWindow"));
    Tap("UICommentViceWindow2/Close");
    WaitUntilGone("UICommentViceWindow2");
    EXPECT_EQ(closings, 1);
}

TEST_F(PromptsTest, AWindowThatOpensJustBeforeTheRatingDoesNotStopIt) {
    AskForRating(true);
    Tap("UICommentViceWindow2/Close");
    WaitUntilGone("UICommentViceWindow2");
}

TEST_F(PromptsTest, TheDeskAnswersEveryButtonWithANotice) {
    host.Script(R"({"notices": "show"})");
    const std::pair<WindowID, const char*> buttons[] = {{WindowID_Comment, "UICommentWindow/Yes"},
                                                        {WindowID_Comment, "UICommentWindow/Feedback"},
                                                        {WindowID_Feedback, "UIFeedbackWindow/Yes"},
                                                        {WindowID_OpenNotify, "UIOpenNotifyWindow/Yes"}};
    for (const auto& [id, button] : buttons) {
        Open(id, OpenNotifyWindowContextData{.type = 2});
        Tap(button);
        Tap("DeskNotice/Close");
        CloseAll();
    }
    EXPECT_FALSE(KeyValueUtils::HasKey(SystemDefine::Commented));
    EXPECT_TRUE(WasReported("noticelevel_popup") && WasReported("level_open"));

    Open(WindowID_WeekCardWindow);
    Tap("Bought/Buy");
    WaitFor("DeskNotice");
    EXPECT_TRUE(Shows("DeskNotice", "Weekly card"));
}

TEST_F(PromptsTest, TheNotificationPromptComesOnThreeDaysAndOnlyWhileTheyAreOff) {
    Settings::I().Override("popups.unasked", true);
    std::vector<bool> shown;
    for (const auto& [days, areOn] : {std::pair{0, true}, {0, false}, {0, false}, {1, false}, {1, false}, {1, false}}) {
        host.On(SystemDefine::CheckNotifyOpen, Format(R"({{"return": {0}}})", areOn ? "true" : "false"));
        SkipDays(days);
        NotifyHelper::ShowOpenNotifyWindow(1);
        Wait(1);
        shown.push_back(Find("UIOpenNotifyWindow"));
        CloseAll();
    }
    EXPECT_EQ(shown, (std::vector{false, true, false, true, true, false}));
}

TEST_F(PromptsTest, ThePollSendsATokenForEachChosenMode) {
    Open(WindowID_Pushmore);
    for (const char* button : {"decode", "decode", "submitButton", "different", "findObj", "submitButton"})
        Tap(Concat("UIPushmoreWindow/", button));
    ASSERT_EQ(host.Count(SystemDefine::AdjustCode), 2);
    EXPECT_EQ(host.Received(SystemDefine::AdjustCode)[0].text, "h6tzqa");
    EXPECT_EQ(host.Received(SystemDefine::AdjustCode)[1].text, "vjvj");
}

TEST_F(PromptsTest, HintFeedbackReportsTheLastReasonAndThanksOnlyAfterSending) {
    const TipsFeedBackContextData hint{.msg = {.tag = "key"}, .submitCallback = [this] { ++closings; }};
    Open(WindowID_TipsFeedBack2Window, hint);
    for (const char* button : {"Submit", "Reason2", "Close"})
        Tap(Concat("UITipsFeedBack2Window/", button));
    WaitUntilGone("UITipsFeedBack2Window");
    EXPECT_FALSE(closings > 0 || WasReported("feedback_0"));

    Open(WindowID_TipsFeedBack2Window, hint);
    for (const char* button : {"Reason3", "Reason1", "Submit"})
        Tap(Concat("UITipsFeedBack2Window/", button));
    WaitUntilGone("UITipsFeedBack2Window");
    EXPECT_TRUE(WasReported("feedback_03"));
    EXPECT_EQ(closings, 1);
}

TEST_F(PromptsTest, TheSurveyIsSentOnceAllIsAnswered) {
    Open(WindowID_Questionnaire);
    Tap("UIQuestionnaireWindow/Start");
    for (int answered = 0; const char* option : {"102", "201", "303", "401", "505"}) {
        EXPECT_TRUE(Shows("Questions/Submit", Concat("Send(", answered++, "/5)")));
        Frames();
        ScrollTo(WaitFor(Concat("Options/", option)));
        Tap(Concat("Options/", option));
    }
    Tap("Questions/Submit");
    WaitUntilGone("UIQuestionnaireWindow");
    EXPECT_TRUE(WasReported("[102,201,303,401,505]"));
}

TEST_F(PromptsTest, TheMoreGamesPanelPlaysVideosInTheFewCellsThatItReuses) {
    Node& panel = Templates::I().Instantiate("UIPrefab/MoreGameRect", UICenterMasterManager::I().UITopWidowRoot());
    const auto shownEntries = [&] {
        Wait(0.4);
        std::set<int> entries;
        for (const VideoItem* cell : panel.GetAll<VideoItem>())
            entries.insert(cell->Index());
        return entries;
    };
    EXPECT_EQ(shownEntries(), (std::set{1, 2, 3}));
    EXPECT_FALSE(Find("MoreGameRect/Still"));
    panel.Child("Viewport/Content")->SetY(1300);
    EXPECT_EQ(shownEntries(), (std::set{2, 3, 4}));
    panel.Child("Viewport/Content")->SetY(7400);
    EXPECT_EQ(shownEntries(), (std::set{6, 7, 8}));
}

TEST_F(PromptsTest, TheShippedVideoMovesAndLoopsAndABrokenOneNeverStarts) {
    const std::string shipped = ResourcesUtils::GetVideoStreamingPathByName("FacebookVideo.mp4");
    VideoDecoder decoder(shipped);
    const Pixels first = decoder.NextFrame();
    int length = 1;
    while (length < 1000 && decoder.NextFrame().rgba != first.rgba)
        ++length;
    EXPECT_GT(length * decoder.FrameSeconds(), 3);
    EXPECT_LT(length, 1000);

    const std::string whole = files::Read(shipped).value();
    files::Replace(dataFolder + "/cut.mp4", whole.substr(0, whole.size() / 2));
    files::Replace(dataFolder + "/text.mp4", "#EXTM3U\nfile:" + shipped);
    VideoPlayer& player = *Make(R"({"VideoPlayer": {}})").Get<VideoPlayer>();
    for (const char* name : {"/missing.mp4", "/cut.mp4", "/text.mp4"}) {
        player.Play(dataFolder + name);
        Frames(5);
        EXPECT_FALSE(player.IsPlaying()) << name;
    }
}

} // namespace
} // namespace vistrel
