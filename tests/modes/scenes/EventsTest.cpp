#include "SceneTest.h"
#include "engine/input/Device.h"
#include "engine/input/MouseFingers.h"

namespace vistrel::scenes {
namespace {

using enum ActionType;
using SceneEventsTest = ClipSceneTest;

void GiveSensors() {
    Device& device = Device::I();
    device.hasGyroscope = true;
    device.acceleration = device.gravity = device.rotationRate = {};
    device.orientation = DeviceOrientation::Portrait;
    device.batteryStatus = BatteryStatus::Charging;
}

TEST_F(SceneEventsTest, EachKindTakesEffectByItsGestureAndNotByANearMiss) {
    struct Case {
        ZuEvent event;
        Action miss;
        Action hit;
    };
    const auto nothing = [] {};
    const auto two = [&](Vec2 a, Vec2 b, Vec2 toA, Vec2 toB) {
        return [=, this] { Down(a), Down(b, 1), MoveTo(toA), MoveTo(toB, 1), Up(toB, 1), Up(toA); };
    };
    const auto stroke = [&](std::vector<Vec2> points) { return [=, this] { Stroke(points); }; };
    const auto hold = [&](double seconds) { return [=, this] { Down({}), Wait(seconds), Up({}); }; };
    const auto sense = [&](auto member, auto value) { return [=, this] { Device::I().*member = value, Frames(); }; };
    const auto call = [&](std::function<void(ZuTrigger&)> step) { return [=, this] { step(Get(1)); }; };
    const Action tap = [&] { Click(); };
    const Action tapBeside = [&] { Click({0, 300}); };
    const Action drag = stroke({{}, {50, 0}});
    const Action bothOn = two({-20, 0}, {20, 0}, {-20, 0}, {60, 0});
    const Action oneOff = two({0, 0}, {0, 400}, {0, 0}, {0, 400});
    const std::vector<ConditionTrigger> second{{condition::DurationTime{1, true}}};

    const Case cases[] = {
        {{None, second}, [&] { Wait(0.9); }, [&] { Wait(0.2); }},
        {{.actionType = WaitTime, .waitTime = 2}, [&] { Wait(1.9); }, [&] { Wait(0.2); }},
        {{ActionType::Click}, stroke({{}, {12, 0}}), [&] { Click({40, 0}); }},
        {{ActionType::Click}, hold(1.2), hold(0.8)},
        {{.actionType = ActionType::Click, .clickCount = 2}, [&] { tap(), Wait(0.3), tap(); }, tap},
        {{PressDown}, tapBeside, [&] { Down({}); }},
        {{Press, second}, hold(0.5), hold(1.1)},
        {{PressUp}, [&] { Down({}); }, [&] { Up({300, 0}); }},
        {{BeginDrag}, tap, drag},
        {{ActionType::Drag}, hold(0.5), drag},
        {{EndDrag}, tap, drag},
        {{Hide}, call(&ZuTrigger::ShowItem), call(&ZuTrigger::HideItem)},
        {{Show}, call(&ZuTrigger::HideItem), call(&ZuTrigger::ShowItem)},
        {{ActionType::Touch, second}, [&] { hold(0.6)(), hold(0.6)(); }, hold(1.1)},
        {{Shake}, sense(&Device::acceleration, Vec3{0.7f, -2, 0}), sense(&Device::acceleration, Vec3{})},
        {{.actionType = Slide, .slideDir = Direction::Right}, stroke({{}, {80, 200}}), stroke({{}, {120, 0}})},
        {{Overturn},
         sense(&Device::orientation, DeviceOrientation::FaceUp),
         sense(&Device::orientation, DeviceOrientation::FaceDown)},
        {{MultiFinger}, oneOff, bothOn},
        {{.actionType = MultiSlide, .sDir = Direction::UpperRight},
         two({}, {20, 0}, {120, 0}, {140, 0}),
         two({}, {20, 0}, {120, 120}, {140, 120})},
        {{.actionType = MultiSlide, .sDis = 80, .sDir = Direction::OppositeHorizontal},
         two({-90, 0}, {90, 0}, {}, {}),
         two({-90, 0}, {90, 0}, {-190, 0}, {210, 0})},
        {{.actionType = MultiSlide, .sDis = 80, .sDir = Direction::RelativeHorizontal},
         bothOn,
         two({90, 0}, {-90, 0}, {}, {})},
        {{.actionType = MultiSlide, .sDir = Direction::Right, .slideFingers = 1}, // also by a finger that comes along
         stroke({{-300, 0}, {20, 0}, {90, 0}}),
         stroke({{-300, 0}, {-60, 0}, {90, 0}})},
        {{MultiPress}, oneOff, bothOn},
        {{DoubleFingerZoom}, oneOff, bothOn},
        {{.actionType = Gyroscope, .gyroscopeAxis = Axis::X},
         sense(&Device::acceleration, Vec3{0.3f, 1, 1}),
         sense(&Device::acceleration, Vec3{0.5f})},
        {{Reset}, call(&ZuTrigger::CheckAction_BackRoom), call(&ZuTrigger::CheckAction_Reset)},
        {{BackRoom}, call(&ZuTrigger::CheckAction_LeaveRoom), call(&ZuTrigger::CheckAction_BackRoom)},
        {{LeaveRoom}, nothing, call(&ZuTrigger::CheckAction_LeaveRoom)},
        {{.actionType = ActionType::Erasure, .erasure = {ErasureDir::UD}},
         stroke({{}, {90, 40}}),
         stroke({{}, {0, 60}})},
        {{DoubleFingerZoomPro}, tap, bothOn},
        {{DoubleFingerZoomPro}, // not by a pinch of something else
         two({280, 0}, {20, 0}, {280, 0}, {60, 0}),
         two({0, 400}, {20, 0}, {0, 400}, {60, 0})},
        {{DoubleFingerZoomPro}, // nor around the clip
         two({-150, 0}, {150, 0}, {-120, 0}, {120, 0}),
         two({20, 0}, {280, 0}, {60, 0}, {280, 0})},
        {{DoubleFingerZoomPro},
         [&] { Down({}), Down({60, 0}, 1), MoveTo({90, 0}, 1), Up({}), Up({90, 0}, 1); },
         bothOn},
        {{.actionType = GyroscopePro, .gyroPro = {Axis::Y, 0.6f, 0.4f}},
         sense(&Device::gravity, Vec3{0.5f, 0.7f}),
         sense(&Device::gravity, Vec3{0, 0.6f})},
        {{NativeKeyDown}, [&] { Get(1).CheckAction_KeyKey("--"); }, [&] { scene->ListenToHost(), Type("+"); }},
        {{IncentiveVideo},
         [&] { Get(1).CheckAction_IncentiveVideo(2); },
         [&] { Get(1).CheckAction_IncentiveVideo(1); }},
        {{PhoneCharging},
         [&] { Frames(), sense(&Device::batteryStatus, BatteryStatus::Discharging)(); },
         sense(&Device::batteryStatus, BatteryStatus::Charging)},
        {{.actionType = ErasureTarget, .erasurePos = {{{100, -50}, {400, 50}}}, .erasureWithOutPointer = true},
         [&] { Get(1).ChangePosition({90, 0}), Frames(3); },
         [&] { Get(1).ChangePosition({200, 0}), Frames(3); }},
        {{GameCallBack}, nothing, call(&ZuTrigger::GameCallBack)},
        {{.actionType = DrawLine, .linePointsId = {1, 2, 3}},
         stroke({{}, {300, -300}, {300, 0}}),
         stroke({{}, {300, 0}, {300, -300}})},
    };
    for (int row = 0; Case c : cases) {
        SCOPED_TRACE(Concat("row ", row++, ", kind ", static_cast<int>(c.event.actionType)));
        Input::I().FeedCancel();
        Frames(2);
        GiveSensors();
        c.event.results = {Count()};
        Build({Clip(1, {{.events = {c.event}}}), Clip(2, {}, {300, 0}), Clip(3, {}, {300, -300})});
        c.miss();
        EXPECT_EQ(Get(1).stateValue, 0);
        c.hit();
        EXPECT_EQ(Get(1).stateValue, 1);
        EXPECT_EQ(Get(1).curentLogicID, 1);
    }
}

TEST_F(SceneEventsTest, TheRulesWeighRunningAndFailingConditions) {
    const ConditionTrigger running{condition::DurationTime{100}};
    const ConditionTrigger failing = StateIs(1, 7);
    const struct {
        ActionType kind;
        ConditionTrigger condition;
        bool failBreak;
        int results;
        int clause;
    } cases[] = {
        {ActionType::Click, running, false, 1, 1},
        {ActionType::Click, failing, false, 0, 0},
        {ActionType::Click, failing, true, 0, 1},
        {None, running, true, 0, 0},
        {None, failing, true, 0, 1},
        {Press, running, true, 0, 0},
        {Press, failing, true, 0, 0},
        {ActionType::Touch, running, false, 0, 0},
        {ActionType::Touch, running, true, 0, 1}, // letting go
    };
    for (const auto& c : cases) {
        Clause clause = On(c.kind, {Count()}, {c.condition});
        clause.failBreak = c.failBreak;
        Build({Clip(1, {clause})});
        Wait(Input::doubleClickSeconds);
        Click();
        EXPECT_EQ(std::pair(Get(1).stateValue, Get(1).curentLogicID), std::pair(c.results, c.clause)) << &c - cases;
    }
}

TEST_F(SceneEventsTest, ClausesLoopJumpAndResume) {
    const Clause click = On(ActionType::Click);
    Build({Looping(Clip(1, {click, click})),
           Clip(2, {On(ActionType::Click, {{result::ChangeLogicID{0, 3}}, {result::ChangeLogicID{1, 0}}})}, {300, 0})});
    Click({300, 0});
    EXPECT_EQ(Get(2).curentLogicID, 4);
    EXPECT_EQ(Get(1).curentLogicID, 1);
    Click();
    EXPECT_EQ(Get(1).curentLogicID, 0);

    const SceneLevel level = OnePage({Clip(1, {click, On(Create, {Count()})})});
    const DecodePagesData saved{.clipDatas = {{.zuID = 1, .logicID = 1, .stateValue = 5}}};
    Build(level, saved);
    EXPECT_EQ(Get(1).stateValue, 6);
    Build(level, saved, dialects::fixGame);
    EXPECT_EQ(Get(1).stateValue, 5);
}

TEST_F(SceneEventsTest, AGoalIsFoundOnceAndStaysHidden) {
    ClipInfo goal = Clip(1, {On(GoalItemFound, {Count()}), On(Hide, {Count()}), On(Show, {Count()})});
    goal.triggerInfo->goalItem = true;
    Build({goal});
    Click();
    Get(1).ShowItem();
    Get(1).CheckAction_Click(true);
    EXPECT_EQ(heard, std::vector<std::string>{"found 1"});
    EXPECT_EQ(Get(1).stateValue, 2);
    EXPECT_FALSE(Get(1).IsShown());
}

TEST_F(SceneEventsTest, EachOfTwoQuickClicksCounts) {
    Build({Looping(Clip(1, {On(ActionType::Click, {{result::PlaySound{"flick"}}})}))});
    Click();
    Click();
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(SceneEventsTest, WithoutItsSensorAnEventIsAClick) {
    Build({Clip(1, {On(Shake), On(Overturn), On(Gyroscope), On(GyroscopePro), On(GyroAttitude), On(PhoneCharging)})});
    for (int i = 0; i < 6; ++i)
        Click();
    EXPECT_EQ(Get(1).curentLogicID, 6);
}

TEST_F(SceneEventsTest, ADraggedClipHangsAboveTheFingerOrKeepsToItsRail) {
    const result::AddToDragList rail{1, false, 2, DragDirection::Horizontal, true, {{-200, 0}, {200, 0}}};
    Build({Clip(1, {On(BeginDrag, {{rail}}), On(BeginDrag, {{result::AddToDragList{1}}}), On(Reset)}),
           Clip(2, {}, {0, 500})});
    Down({}), MoveTo({450, 80});
    EXPECT_EQ(Get(1).GetNode().SiblingIndex(), 1);
    Up({450, 80});
    EXPECT_EQ(Get(1).GetNode().SiblingIndex(), 0);
    EXPECT_PRED2(IsNear, Get(1).Pose().position, (Vec2{200, 0}));
    EXPECT_PRED2(IsNear, Get(2).Pose().position, (Vec2{200, 500}));

    Stroke({{200, 0}, {100, 0}, {-300, -400}});
    EXPECT_PRED2(IsNear, Get(1).Pose().position, (Vec2{-300, -300}));
    EXPECT_PRED2(IsNear, Get(2).Pose().position, (Vec2{-300, -400}));
}

TEST_F(SceneEventsTest, LeavingLetsGoOfWhatIsInHandAsItsReleaseWould) {
    const Clause inHand{
        .events = {{.actionType = PressUp, .results = {{result::PlaySound{"up"}}}},
                   {.actionType = EndDrag,
                    .results = {{result::PlaySound{"end"}}, {result::ChangePosition{{1, false, false, {}}}}}},
                   {.actionType = BeginDrag, .results = {{result::AddToDragList{1}}}}}};
    const SceneLevel level = OnePage({Looping(Clip(1, {inHand}))});
    const std::string path = dataFolder + "/scene";
    for (const bool isHidden : {false, true}) {
        Build(Clips{});
        scene->BuildFromSave(level, {}, path);
        Down({}), MoveTo({0, 300});
        EXPECT_FALSE(scene->IsAtRest());
        Up({0, 300});
        EXPECT_TRUE(scene->IsAtRest());
        const std::vector<std::string> released = std::exchange(heard, {});

        Get(1).ChangePosition({});
        Down({}), MoveTo({0, 300});
        scene->GetNode().Parent()->SetActive(!isHidden);
        scene->SaveAndClear();
        EXPECT_EQ(std::exchange(heard, {}), released);
        scene->BuildFromSave(level, {}, path);
        EXPECT_EQ(Get(1).Pose().position, Vec2{});
        Input::I().FeedCancel();
        Frames(2);
    }
}

TEST_F(SceneEventsTest, NothingLandsInARoomThatIsNotShown) {
    const ConditionTrigger touches{condition::ContactCheck{{{{1, 2}}}}};
    for (const auto& [hasOwnRoom, isShown, contacts] :
         {std::tuple(true, false, 0), {true, true, 1}, {false, false, 1}}) {
        ScenePage first{.clipInfos = {Clip(1, {On(EndDrag, {Count()}, {touches})})}, .pageInfo = {.id = 1}};
        ScenePage second{.pageInfo = {.id = 2, .isActive = isShown}};
        (hasOwnRoom ? second : first).clipInfos.push_back(Clip(2));
        first.pageInfo.isActive = hasOwnRoom || isShown;
        Build({SceneLevel::Layout::PageList, {first, second}});
        Get(1).Raise(EndDrag);
        EXPECT_EQ(Get(1).stateValue, contacts) << hasOwnRoom << isShown;
    }
}

TEST_F(SceneEventsTest, RubbingCountsOnlyTurnsAndShowsAClipForEachSense) {
    const AdditionAction reveal{.addActionType = AdditionActionType::Erasure, .luEraTriID = 2, .rdEraTriID = 3};
    const ZuEvent rub{.actionType = ActionType::Erasure, .additionActions = {reveal}, .results = {Count()}};
    Build({Looping(Clip(1, {{.events = {rub}}})), Hidden(Clip(2)), Hidden(Clip(3))});
    Down({}), MoveTo({60, 0}), MoveTo({130, 0});
    EXPECT_EQ(std::tuple(Get(1).stateValue, Get(2).IsShown(), Get(3).IsShown()), std::tuple(1, false, true));
    MoveTo({});
    EXPECT_EQ(std::tuple(Get(1).stateValue, Get(2).IsShown()), std::tuple(2, true));
}

TEST_F(SceneEventsTest, ABrokenLineGivesItsColoursBack) {
    const Color red{1, 0, 0, 1};
    const ZuEvent line{.actionType = DrawLine, .linePointsId = {1, 2, 3}, .linePointColor = red};
    const Action lift = [&] { Up({300, 0}); };
    const Action goBack = [&] { MoveTo({}); };
    const Action leaveAndReturn = [&] { MoveTo({150, 150}), MoveTo({300, 0}); };
    for (const Action& end : {lift, goBack, leaveAndReturn}) {
        Build({Clip(1, {{true, {line}}}), Clip(2, {}, {300, 0}), Clip(3, {}, {0, 300})});
        Down({}), MoveTo({60, 0}), MoveTo({300, 0});
        EXPECT_EQ(Get(2).Pose().color, red);
        end();
        EXPECT_EQ(Get(2).Pose().color, Color::White());
        EXPECT_EQ(Get(1).curentLogicID, 1);
    }
}

TEST_F(SceneEventsTest, CirclingPinchingTiltingAndTimeDriveOtherClips) {
    GiveSensors();
    using Type = AdditionActionType;
    const AdditionAction turn{Type::ChangeRotate, false, 1, false, 2, {0, 0, 0}, {0, 0, 300}, {0, 0, 1}};
    const AdditionAction slide{Type::ChangePosition, true, 1, true, 3, {0, -100, 0}, {0, 100, 0}, {0, 1, 0}};
    const AdditionAction zoom{.addActionType = Type::DoubleFingerZoom, .tsfItemID = 2, .axis = {1, 1, 0}};
    const AdditionAction grow{.addActionType = Type::GyroAttitude,
                              .tsfItemID = 3,
                              .minValue = {1, 1, 1},
                              .maxValue = {3, 3, 1},
                              .transType = TransformType::Scale};
    const ZuEvent never{DoubleFingerZoom, {StateIs(1, 7)}, {zoom}};
    Build({Clip(1, {{.events = {{Rotate, {}, {turn, slide}},
                                never,
                                {GyroAttitude, {}, {grow}},
                                {.actionType = UVScroll, .USpeed = 0.1f, .VSpeed = 0}}}}),
           Clip(2, {}, {0, 500}), Clip(3, {}, {300, 0})});
    Wait(1);
    EXPECT_NEAR(Get(1).Img().uvOffset.x, 0.1f, 0.01f);

    // Across the half turn, where the angle changes its sign; the way back only counts where it may.
    Stroke({{80, 0}, {0, 80}, {-80, 10}, {0, -80}, {-80, 0}});
    EXPECT_NEAR(Get(2).Pose().rotation.z, 270, 0.1f);
    EXPECT_PRED2(IsNear, Get(3).Pose().position, (Vec2{300, 10}));
    Stroke({{80, 0}, {0, 80}});
    EXPECT_NEAR(Get(2).Pose().rotation.z, 300, 0.1f);

    Down({-20, 0}), Down({20, 0}, 1), MoveTo({90, 0}, 1);
    EXPECT_EQ(Get(2).Scale(), (Vec3{2, 2, 1}));

    Device::I().rotationRate = {-25};
    Frames();
    EXPECT_EQ(Get(3).Scale(), (Vec3{2, 2, 1}));
    EXPECT_EQ(Get(1).curentLogicID, 0);
}

TEST_F(SceneEventsTest, APressThatIsTakenAwayFindsAndClicksNothing) {
    ClipInfo goal = Clip(1, {On(ActionType::Click, {Count()})});
    goal.triggerInfo->goalItem = true;
    ClipInfo button = Clip(2, {On(ActionType::Click, {Count()})}, {300, 0});
    Build({goal, button});
    for (const Vec2 place : {Vec2{}, Vec2{300, 0}}) {
        Down(place);
        Input::I().FeedCancel();
        Frames(2);
    }
    EXPECT_TRUE(heard.empty());
    EXPECT_EQ(Get(2).stateValue, 0);
    Click();
    EXPECT_EQ(heard, std::vector<std::string>{"found 1"});
}

TEST_F(SceneEventsTest, OneSlideServesClausesThatFollowEachOther) {
    const auto push = [](float way) {
        return Clause{.events = {{.actionType = MultiSlide, .sDis = way, .sDir = Direction::Right, .slideFingers = 1}}};
    };
    Build({Clip(1, {push(60), push(100), push(200)})});
    Stroke({{-50, 0}, {20, 0}, {70, 0}});
    EXPECT_EQ(Get(1).curentLogicID, 2);
}

TEST_F(SceneEventsTest, AMouseAndKeysMakeEveryGestureOfSeveralFingers) {
    const ZuEvent slide{.actionType = MultiSlide, .sDir = Direction::Up, .slideFingers = 3};
    const ZuEvent close{.actionType = MultiSlide, .sDis = 50, .sDir = Direction::RelativeHorizontal};
    const Vec2 middle = Pixel({300, 300});
    Build({Clip(1, {{.events = {slide}}, {.events = {close}}, On(MultiFinger)}, {300, 300})});
    MouseFingers mouse;
    const auto drag = [&](Vec2 from, Vec2 to) {
        mouse.Press(middle + from), Frames(), mouse.Move(middle + to), Frames(), mouse.Release(middle + to), Frames(2);
    };

    mouse.SetKeys({.sideBySide = 3});
    drag({}, {0, 150});
    EXPECT_EQ(Get(1).curentLogicID, 1);

    mouse.Move(middle);
    mouse.SetKeys({.mirrorsHere = true});
    mouse.Press(middle + Vec2{90, 0}), Frames(), mouse.Move(middle + Vec2{10, 0}), Frames();
    EXPECT_EQ(Get(1).curentLogicID, 2);
    mouse.Release(middle);
    Frames(2);

    Get(1).ChangeLogicID(2);
    mouse.SetKeys({.leavesFingers = true});
    drag({}, {});
    EXPECT_EQ(Get(1).curentLogicID, 2);
    drag({40, 40}, {40, 40});
    EXPECT_EQ(Get(1).curentLogicID, 3);
    mouse.SetKeys({});
    Frames(2);
    EXPECT_TRUE(Input::I().Touches().empty());
}

} // namespace
} // namespace vistrel::scenes
