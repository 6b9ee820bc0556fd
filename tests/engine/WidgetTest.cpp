#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/script/Script.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

struct WidgetTest : GameTest {
    Node& canvas = Make(R"({"Canvas": {}})");
    int clicks = 0;

    // Ten buttons of 200 units in a window of 600.
    ScrollView& MakeList() {
        Node& list = Make(R"({"name": "list", "size": [400, 600], "Image": {}, "RectClip": {}, "ScrollView": {},
            "children": [{"name": "rows", "anchor": "top-stretch", "VerticalLayout": {"fit": true}}]})",
                          canvas);
        for (int i = 0; i < 10; ++i) {
            Node& row = Make(R"({"size": [400, 200], "Image": {}, "Button": {}})", *list.Child("rows"));
            row.name = Concat("row", i);
            row.Get<Button>()->onClick.Add(row, [this] { ++clicks; });
        }
        Frames();
        return *list.Get<ScrollView>();
    }
};

TEST_F(WidgetTest, ADragScrollsAndIsNoClick) {
    ScrollView& list = MakeList();
    Drag(WaitFor("row1"), {0, 250});
    EXPECT_EQ(clicks, 0);
    EXPECT_NEAR(list.Content().Position().y, 250, 30);

    patience = 1;
    EXPECT_THROW(Tap("row9"), std::runtime_error);
    ScrollTo(WaitFor("row9"));
    Tap("row9");
    EXPECT_EQ(clicks, 1);
    Wait(1);
    EXPECT_NEAR(WaitFor("row9").Scale().x, 1, 1e-4);
}

TEST_F(WidgetTest, AFlingGlidesOnAndTheEdgeSpringsBack) {
    ScrollView& list = MakeList();
    Drag(list.GetNode(), {0, 200}, true);
    Wait(3);
    EXPECT_GT(list.Content().Position().y, 400);

    list.SetNormalizedPosition({0, 1});
    Drag(list.GetNode(), {0, -280});
    EXPECT_LT(list.Content().Position().y, -50);
    Wait(1);
    EXPECT_NEAR(list.Content().Position().y, 0, 0.1);
    EXPECT_NEAR(list.NormalizedPosition().y, 1, 1e-3);
}

TEST_F(WidgetTest, ATrackpadMovesAListNoFurtherThanTheFingersAndAFineWheelAsFarAsAnyOther) {
    const auto turn = [&](int times, float steps) {
        ScrollView& list = MakeList();
        for (int i = 0; i < times; ++i)
            Input::I().FeedWheel(Screen::I().pixelSize / 2, steps);
        Wait(1);
        const float way = list.Content().Position().y;
        list.GetNode().DestroyNow();
        return way;
    };
    EXPECT_NEAR(turn(10, -1.3f), 234, 1);
    EXPECT_NEAR(turn(8, -0.125f), turn(1, -1), 1);
}

TEST_F(WidgetTest, TogglesAndSlidersFollowTheFingerUnlessTheirGroupIsOff) {
    Node& panel = Make(R"({"CanvasGroup": {}, "children": [
        {"name": "toggle", "pos": [0, 300], "Image": {}, "Toggle": {}, "children": [{"name": "On"}, {"name": "Off"}]},
        {"name": "slider", "size": [400, 60], "Image": {}, "Slider": {}, "children": [{"name": "Fill", "anchor": "stretch"}]},
        {"pos": [0, -300], "CanvasGroup": {"interactable": false}, "children": [{"name": "off", "Image": {}, "Toggle": {}}]}
    ]})",
                       canvas);
    Tap("toggle");
    EXPECT_TRUE(Find("toggle/On") && !Find("toggle/Off"));
    Drag(*panel.Child("slider"), {100, 0});
    EXPECT_NEAR(panel.Child("slider/Fill")->Size().x, 300, 1);
    Tap("off");
    EXPECT_FALSE(Find("off")->Get<Toggle>()->IsOn());
}

TEST_F(WidgetTest, LayoutsSkipHiddenChildrenNestAndLeaveMovedOnesAlone) {
    Node& row = Make(R"({"HorizontalLayout": {"fit": true, "spacing": 10, "padding": [5, 0, 15, 0]}, "children": [
        {"name": "a"}, {"name": "hidden", "active": false},
        {"name": "grid", "size": [110, 0], "GridLayout": {"fit": true, "cellSize": 50, "spacing": 10},
         "children": [{}, {}, {"name": "third"}]}]})");
    Layouts::RebuildNow(row);
    EXPECT_EQ(row.Size().x, 240);
    EXPECT_EQ(row.Child("a")->LocalPosition(), (Vec2{-65, 0}));
    EXPECT_EQ(row.Child("grid")->Size().y, 110);
    EXPECT_EQ(row.Child("grid/third")->LocalPosition(), (Vec2{-30, -30}));

    row.Child("a")->SetX(7);
    Frames();
    EXPECT_EQ(row.Child("a")->Position().x, 7);
    row.Child("hidden")->SetActive(true);
    Frames();
    EXPECT_EQ(row.Child("a")->Position().x, -120);
}

TEST_F(WidgetTest, AScriptStopsAtTheLineThatFails) {
    MakeList();
    Make(R"({"name": "title", "Label": {"text": "Two words"}})", canvas);
    Script script(dataFolder);
    script.pilot.patience = 1;
    try {
        script.Play("tap list/row0 # fine\n\nexpect title \"Two words\"\ntap row7\ntap row0", "play");
        FAIL();
    } catch (const std::runtime_error& failure) {
        EXPECT_TRUE(std::string_view(failure.what()).starts_with("play:4: tap row7: ")) << failure.what();
    }
    EXPECT_EQ(clicks, 1);
}

} // namespace
} // namespace vistrel
