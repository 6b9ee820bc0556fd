#include "core/base/KeyValueUtils.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "modes/maps/shell/AddrResMgr.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/GuideUI.h"
#include "modes/maps/shell/LoopScroll.h"
#include "modes/maps/shell/LuaMgr.h"
#include "modes/maps/shell/MainThreadActionQueue.h"
#include "modes/maps/shell/MapModuleBase.h"
#include "modes/maps/shell/SPLimitAD.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/widgets/HollowOutImage.h"
#include "support/Reports.h"
#include "support/StartedGameTest.h"

#include <thread>

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;
using enum InputManager::EventType;
using Events = std::vector<InputManager::EventType>;

class TouchTest : public GameTest {
protected:
    TouchTest() {
        for (int times = 0; times < 2; ++times)
            InputManager::I().RegisterInputEvent(listener, [this](const auto& arg) { heard.push_back(arg); });
    }

    void Step(int frames = 1) {
        for (; frames > 0; --frames) {
            Frames();
            InputManager::I().Update();
        }
    }
    Events Take() {
        Events types;
        for (const InputManager::EventArg& arg : std::exchange(heard, {}))
            types.push_back(arg.eventType);
        return types;
    }

    Input& input = Input::I();
    Object listener;
    std::vector<InputManager::EventArg> heard;
};

TEST_F(TouchTest, OnlyAQuickAndLongMoveIsASwipe) {
    const std::tuple<float, int, Events> cases[] = {{0, 6, {ScreenDown, ScreenUp}},
                                                    {9, 6, {ScreenDown, ScreenUp}},
                                                    {12, 6, {ScreenDown, ScreenSwipe, ScreenUp}},
                                                    {12, 12, {ScreenDown, ScreenUp}}};
    for (const auto& [pixels, frames, events] : cases) {
        input.FeedPress(0, {100, 100});
        Step(frames);
        input.FeedRelease(0, {100 + pixels, 100});
        Step(2);
        EXPECT_EQ(Take(), events) << pixels << " pixels in " << frames << " frames";
    }
}

TEST_F(TouchTest, TwoFingersPinchAndThreeDoNothing) {
    input.FeedPress(0, {100, 100});
    Step();
    input.FeedPress(1, {300, 100});
    Step();
    EXPECT_EQ(heard.back().pos, (Vec2{200, 100}));
    input.FeedMove(1, {330, 100});
    Step();
    EXPECT_EQ(heard.back().scale, -30);
    EXPECT_EQ(Take(), (Events{ScreenDown, ZoomBegin, Zoom}));

    input.FeedPress(2, {500, 500});
    input.FeedMove(0, {90, 100});
    Step();
    input.FeedRelease(2, {500, 500});
    Step(2);
    EXPECT_EQ(Take(), Events{});

    input.FeedRelease(0, {90, 100});
    Step();
    EXPECT_EQ(heard.back().fingerid1, InputManager::noFinger);
    input.FeedMove(1, {340, 100});
    Step(20);
    input.FeedCancel();
    Step();
    EXPECT_EQ(Take(), (Events{ZoomEnd, ScreenMove, ScreenUp}));
}

TEST_F(TouchTest, TheWheelIsAWholePinchUntilTheHandlerLeaves) {
    input.FeedWheel({400, 500}, 1);
    Step();
    EXPECT_LT(heard.at(1).scale, 0);
    EXPECT_EQ(heard.at(1).pos, (Vec2{400, 500}));
    EXPECT_EQ(Take(), (Events{ZoomBegin, Zoom, ZoomEnd}));

    InputManager::I().UnRegisterInputEvent(listener);
    input.FeedWheel({400, 500}, 1);
    Step();
    EXPECT_EQ(Take(), Events{});
}

using LoopScrollTest = GameTest;

TEST_F(LoopScrollTest, KeepsOnlyTheCellsInView) {
    Node& node = Make(R"({"size": [330, 500], "ScrollView": {},
                          "Maps.LoopScroll": {"row": 3, "spacing": 10, "firstArrow": "Up", "endArrow": "Down"},
                          "children": [{"size": [330, 0], "children": [{"anchor": "top-left"}]},
                                       {"name": "Up"}, {"name": "Down"}]})",
                      Canvas::Create().GetNode());
    LoopScroll& list = *node.Get<LoopScroll>();
    Node& content = node.Get<ScrollView>()->Content();
    list.Init([](Node& cell, int index) { cell.tag = Concat(index); });
    list.ShowList(1000);
    EXPECT_EQ(content.Size().y, 334 * 110);
    EXPECT_EQ(content.Child("6")->Position(), (Vec2{0, -220}));
    EXPECT_EQ(content.Child("6")->tag, "7");
    EXPECT_FALSE(Find("Up"));
    EXPECT_TRUE(Find("Down"));

    content.SetY(22'000);
    Frames(2);
    EXPECT_EQ(content.Child("600")->tag, "601");
    EXPECT_FALSE(content.Find("6"));
    EXPECT_LE(content.ChildCount(), 3 * 6 + 1);
    EXPECT_TRUE(Find("Up"));

    list.ShowList(1000);
    EXPECT_EQ(content.Position().y, 22'000);
    list.ShowList(2);
    EXPECT_EQ(content.Position().y, 0);
    EXPECT_EQ(std::ranges::count_if(content.Children(), &Node::IsActive), 2);
    EXPECT_FALSE(Find("Down"));
}

// A mode with nothing of its own.
class PlainMode : public MapModuleBase {
public:
    PlainMode() : MapModuleBase(SubGameType::AI) {}

    void LoadListUI(AppStart::ListAction completeAction) override {
        ++listsMade;
        completeAction(AppStart::I().LevelListRoot->AddChild("PlainList"));
    }
    bool ShowAdsLayer() override { return ++prompts; }
    std::optional<ReportedLevel> GetReportedLevel() const override { return ReportedLevel{"7"}; }
    void OnTouchEnd(const EventArg&) override { ++taps; }

    int listsMade = 0, prompts = 0, taps = 0;
};

class ShellTest : public StartedGameTest {
protected:
    void SetUp() override {
        KeyValueUtils::SetInt("decodeEnterTutorial", 1);
        StartedGameTest::SetUp();
        AppStart::AddMode(SubGameType::AI, [] { return std::make_unique<PlainMode>(); });
        ShowPanel();
    }

    static void ShowPanel() { UIMenuWindow::Find()->GotoTargetPanel(PanelID::AIFind, true, true); }
    static PlainMode& Mode() { return static_cast<PlainMode&>(*AppStart::FindMapModule(SubGameType::AI)); }
    static Node& Screen() { return *AppStart::I().RealUIRoot; }

    // The last one, as it was sent.
    std::string Report(std::string_view event) {
        Frames();
        const std::vector<Json> reports = ReportsNamed(host, event);
        return reports.empty() ? "" : reports.back().Dump();
    }
};

TEST_F(ShellTest, TheMenuMakesTheApplicationOnceAndAgainAfterARelease) {
    const Ref<AppStart> first = AppStart::Instance();
    ShowPanel();
    EXPECT_EQ(first, AppStart::Instance());
    EXPECT_EQ(Mode().listsMade, 1);
    AppStart::PlayGame(SubGameType::MiniMap, [](Node&) { FAIL(); });

    Mode().BeginPlay();
    Facade::ReleaseAll();
    EXPECT_FALSE(first);
    EXPECT_FALSE(Find("Maps"));
    EXPECT_TRUE(Camera::All().empty());
    EXPECT_TRUE(GameCenterController::I().IsInMainGame);
}

TEST_F(ShellTest, ALongFrameIsOneTick) {
    int ticks = 0;
    AppStart::I().OnOneSecondUpdate.Add(Mode(), [&] { ++ticks; });
    app->engine.Frame(2.5f);
    Wait(0.9);
    EXPECT_EQ(ticks, 1);
}

TEST_F(ShellTest, PostedWorkAndTheScriptsHooksRunWithTheShellsFrame) {
    std::string order;
    LuaMgr::I().luaUpdate = [&](float delta, float) { order += delta > 0 ? "u" : "?"; };
    LuaMgr::I().luaLateUpdate = [&] { order += "l"; };
    std::thread worker([&] {
        MainThreadActionQueue::Add([&] {
            order += "1";
            MainThreadActionQueue::Add([&] { order += "3"; });
        });
        MainThreadActionQueue::Add([&] { order += "2"; });
    });
    worker.join();
    Frames(1);
    EXPECT_EQ(order, "u123l");

    order.clear();
    MainThreadActionQueue::Add([] { throw std::runtime_error("no such work"); });
    MainThreadActionQueue::Add([&] { order += "4"; });
    ExpectError("no such work");
    Frames(2);
    EXPECT_EQ(order, "ulu4l");
}

TEST_F(ShellTest, ACameraIsInTheStackOnceAndTheNewestAtTheFrontIsFirst) {
    AppStart& shell = AppStart::I();
    Camera *const map = Mode().MainCamera, *const flights = Mode().AniCamera;
    Mode().ResetCamera(true);
    EXPECT_EQ(shell.cameraStack, (std::vector<Camera*>{flights, nullptr}));
    Camera& scene = Mode().Root->AddChild("Scene").Add<Camera>();
    for (int times = 0; times < 2; ++times)
        CommonUtils::RegisterCamera(&scene, true);
    EXPECT_EQ(shell.cameraStack, (std::vector<Camera*>{&scene, flights, nullptr}));
    EXPECT_TRUE(map->depth < scene.depth && scene.depth < flights->depth && flights->depth < 0);

    CommonUtils::ClearTack();
    CommonUtils::RegisterCamera(nullptr, false);
    CommonUtils::RegisterCamera(flights, false);
    EXPECT_GT(flights->depth, 0);
}

TEST_F(ShellTest, EveryLoadByAddressIsHeldUntilAllAreReleased) {
    std::vector<std::weak_ptr<const std::string>> loaded;
    std::string error;
    for (int times = 0; times < 2; ++times)
        AddrResMgr::I().Load<TextPtr>("BigMap2/Map/1/index", [&](const TextPtr& text) { loaded.push_back(text); });
    AddrResMgr::I().Load<TextPtr>("nowhere", [](const TextPtr&) { FAIL(); }, [&](const auto& text) { error = text; });
    ASSERT_TRUE(RunUntil([&] { return loaded.size() == 2 && !error.empty(); }));
    Frames(2);
    EXPECT_FALSE(loaded[0].expired() || loaded[1].expired());
    AddrResMgr::I().ReleaseAll();
    EXPECT_TRUE(loaded[0].expired() && loaded[1].expired());
}

TEST_F(ShellTest, MusicThatIsSwitchedOnLaterIsHeardWithoutARestart) {
    const SilentSoundDevice& device = SilentSoundDevice::Current();
    Mode().BeginPlay();
    Wait(2);
    AppStart& shell = AppStart::I();
    shell.SetBgmEnable(false);
    shell.SetSoundEnable(false);
    shell.PlayBgmAudio("bgm");
    shell.PlayEffectAudio("cow");
    EXPECT_TRUE(device.Audible().empty());

    const size_t starts = device.started.size();
    shell.SetBgmEnable(true);
    EXPECT_EQ(device.started.size(), starts);
    shell.SetSoundEnable(true);
    for (const char* name : {"cow", "cat", "endlevel", "no such sound"})
        shell.PlayEffectAudio(name);
    EXPECT_EQ(device.Audible().size(), 4);
    Mode().EndPlay();
    Wait(5);
    EXPECT_EQ(device.Audible().size(), 1) << "the menu's own music";
}

TEST_F(ShellTest, TheCameraKeepsWithinItsLimits) {
    const std::array<float, 4> limits[] = {{9.6f, 4.84f, 4.05f, 5.54f}, {7.5f, 6.02125f, 6.15f, 4.328125f}};
    for (const auto& [size, right, top, bottom] : limits) {
        Mode().SetCameraSize(size);
        Mode().CameraPosLimit({-99, 99}, false);
        EXPECT_NEAR(Mode().CameraPos().x, -right, 1e-4);
        EXPECT_NEAR(Mode().CameraPos().y, std::max(top, bottom), 1e-4);
        Mode().CameraPosLimit({99, -99}, false);
        EXPECT_NEAR(Mode().CameraPos().y, std::min(top, bottom), 1e-4);
    }
}

TEST_F(ShellTest, APinchKeepsItsPointUnderTheFingers) {
    Mode().BGSizeX = Mode().BGSizeY = 100;
    Mode().BeginPlay();
    Mode().SetCameraSize(12);
    Mode().CameraPosLimit({0, 50}, false);
    const Vec2 pixel{200, 1500};
    const Vec2 point = Mode().MainCamera->ToWorld(pixel);
    for (const auto& [steps, size] : {std::pair{1.f, 10.8f}, {9.f, 7.5f}, {-99.f, 19.2f}}) {
        Input::I().FeedWheel(pixel, steps);
        Frames();
        EXPECT_NEAR(Mode().MainCamera->halfHeight, size, 1e-4);
        EXPECT_LT((Mode().MainCamera->ToPixel(point) - pixel).Length(), 0.5f);
    }
}

TEST_F(ShellTest, ADragIsEasedAndGlidesOn) {
    Mode().BGSizeX = Mode().BGSizeY = 100;
    Mode().BeginPlay();
    Mode().SetCameraSize(12);
    Mode().CameraPosLimit({0, 50}, false);
    Input::I().FeedPress(0, {500, 900});
    Frames();
    Input::I().FeedMove(0, {500, 800});
    Frames();
    // 100 pixels x 0.01 x the speed x the size x 0.0625, of which a frame of 1/60 s covers 15 percent.
    EXPECT_NEAR(Mode().CameraPos().y, 50 + 6.75 * 0.15, 1e-3);
    Wait(2);
    EXPECT_NEAR(Mode().CameraPos().y, 50 + 6.75, 1e-2);
}

TEST_F(ShellTest, AButtonsTouchNeverReachesTheMapAndAGuideLocksTheButton) {
    Mode().BeginPlay();
    Mode().BeginPlay();
    UIBase1& panel = Make(R"({"children": [{"name": "ok", "Image": {}, "Button": {}}]})", Screen()).Add<UIBase1>();
    panel.Init();
    panel.RegButtonEvent("ok", [&] { panel.SetNodeActive(false); });
    panel.RegButtonEvent("unknown", {});

    int ignored = 0;
    Log::Listen(panel, [&](const LogEntry& entry) { ignored += entry.text == "InputEvent_ 222222"; });
    Mode().CurGuide = {.GuideKey = "step", .GType = GuideType::Pinch, .IsShow = true};
    Tap("Panels/ok");
    EXPECT_TRUE(panel.IsRunning());
    EXPECT_GT(ignored, 0);
    Mode().CurGuide->GType = GuideType::CollectAll;
    Tap("Panels/ok");
    EXPECT_FALSE(panel.IsRunning());
    EXPECT_EQ(Mode().taps, 0);

    TapAt({540, 960});
    EXPECT_EQ(Mode().taps, 1);
    Mode().EndPlay();
    TapAt({540, 960});
    EXPECT_EQ(Mode().taps, 1);
}

TEST_F(ShellTest, ThePromptComesAfterTheCooldownOfUnpausedPlay) {
    host.SetParameter("AdPolicy_OnlinePara", R"({"cleanroom": {"insAutoCd": 60}})");
    AdsManager& ads = AdsManager::I();
    const auto promptsAfter = [&](int seconds) {
        for (; seconds > 0; --seconds)
            AppStart::I().OnOneSecondUpdate.Emit();
        return Mode().prompts;
    };
    Mode().BeginPlay();
    ads.SetCurLevel("1", 1);
    EXPECT_EQ(promptsAfter(100), 0);
    ads.SetCurLevel("1", 2);
    ads.Pause = true;
    EXPECT_EQ(promptsAfter(100), 0);
    ads.Pause = false;
    EXPECT_EQ(promptsAfter(59), 0);
    EXPECT_EQ(promptsAfter(1), 1);
    EXPECT_EQ(promptsAfter(100), 1);

    ads.ShowInterstitalAds_InGame();
    ASSERT_TRUE(RunUntil([] { return !AppStart::I().PauseGame; }));
    EXPECT_EQ(promptsAfter(58), 1);
    EXPECT_EQ(promptsAfter(2), 2);
}

TEST_F(ShellTest, TheOfferLeavesByItselfOrPaysEvenWhenItsScreenHasGone) {
    Mode().BeginPlay();
    SPLimitAD& offer = *CommonUtils::Instantiate("freeSp", Screen()).Get<SPLimitAD>();
    offer.InitAD(SubGameType::AI);
    offer.CheckInterval(true);
    const auto shownAfter = [&](float seconds) {
        app->engine.Frame(seconds);
        offer.Step();
        return offer.IsRunning();
    };
    EXPECT_FALSE(shownAfter(Facade::GetLimitTimeADInterval(0) - 1));
    EXPECT_TRUE(shownAfter(2));
    Wait(SPLimitAD::WaitTime + 1.2);
    EXPECT_FALSE(shownAfter(Facade::GetLimitTimeADInterval(1) - 1));
    EXPECT_TRUE(shownAfter(2));

    const int magnifiers = Facade::GetGlassNum();
    Wait(0.6);
    offer.Require<Button>("fsp_bg1").Click();
    offer.Require<Button>("fsp_bg1").Click();
    Facade::ReleaseAll();
    Wait(1);
    EXPECT_EQ(Facade::GetGlassNum(), magnifiers + Facade::GetLimitTimeRewardNum(Facade::GetLimitTimeADInterval(1)));
}

TEST_F(ShellTest, ReportsAddUpPlayTimeAndRememberAMagnifier) {
    using enum SubGameType;
    EXPECT_EQ(EventTrackDef::GetMapLevelKey("7", 3, BlackWhite), "bigmap_Level__7_1_bw");
    EXPECT_EQ(EventTrackDef::GetMapLevelKey("2", 3, MiniMap), "bigmap_Level__2_3_mini");
    for (const int seconds : {60, 30}) {
        EventTrackDef::TrackStart("2", 3, FindLarge);
        clock->Skip(seconds);
        EventTrackDef::TrackMapExit("2", 3, FindLarge);
    }
    EXPECT_EQ(Report("progre_exit"), R"({"event_name":"progre_exit","time_cost":90,"step_id":"bigmap_Level__2_3"})");

    EventTrackDef::TrackStart("7", 1, BlackWhite);
    EventTrackDef::TrackUseSp("7", 1, 0, BlackWhite);
    for (const int seconds : {20, 5}) {
        clock->Skip(seconds);
        EventTrackDef::TrackWaveComplete("7", 3, 0, BlackWhite);
    }
    EXPECT_EQ(Report("progre_step_completed"), R"({"event_name":"progre_step_completed","flags":"tools",)"
                                               R"("step_order":3,"time_cost":5,"step_id":"findcat_level_7_3"})");

    host.ClearTraffic();
    Facade::OnExitApp();
    EXPECT_EQ(Report("progre_exit"), "");
    Mode().BeginPlay();
    Facade::OnExitApp();
    EXPECT_EQ(Report("progre_exit"), R"({"event_name":"progre_exit","time_cost":0})");
}

TEST_F(ShellTest, GuideStepsComeInTurnAndTheOverlayPointsAtTheirTargets) {
    GuideManager& guides = GuideManager::I();
    guides.GetCurGuide()->FinishGuide();
    GuideConfig step = guides.GetCurGuide().value();
    EXPECT_EQ(step.GuideKey, "CollectAll");

    Mode().BeginPlay();
    GuideUI& overlay = *CommonUtils::Instantiate("GuideUI", Screen()).Get<GuideUI>();
    overlay.Init();
    AdsManager::I().BannerSize = 150;
    Node& count = Screen().AddChild("count");
    count.SetPosition({323, -617});
    count.SetSize({});
    for (const float tipY : {-452.74f + 150, -302.74f + 150}) {
        overlay.ShowCollectAll(step, count);
        EXPECT_FLOAT_EQ(overlay.Require("sp_tips").Position().y, tipY);
        EXPECT_LT((overlay.Require("Hand").WorldPosition() - count.WorldPosition()).Length(), 0.01f);
    }

    // The tip keeps its place, and the hand comes from where there is room for it.
    Node& target = Mode().Root->AddChild("target");
    for (const Vec2 place : {Vec2{0, 0}, {430, -600}, {-430, -850}}) {
        target.SetPosition(Mode().CameraPos());
        overlay.ShowGuideRoundTip(target, place, step);
        EXPECT_EQ(overlay.Require("sp_tips").Position(), step.TipsPos);
        EXPECT_EQ(overlay.Require("Hand").Rotation(), place.y < -800 ? 180 : 0) << place.x;
    }
    overlay.ShowGuideRoundTip(target, {10, 60}, {});
    EXPECT_LT((overlay.Require<HollowOutImage>("Dimmer").origin - Vec2{10, 60}).Length(), 0.01f);
    EXPECT_FALSE(Find("sp_tips"));

    guides.Reset();
    EXPECT_EQ(guides.GetCurGuide()->GuideKey, "Touch");
}

} // namespace
} // namespace vistrel::maps
