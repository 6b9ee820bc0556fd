#include "engine/input/Input.h"

#include "engine/data/Files.h"
#include "engine/dev/DeveloperKeys.h"
#include "engine/draw/Screen.h"
#include "engine/input/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

struct Recorder : Component {
    explicit Recorder(std::string& heard) : heard(heard) {}
    void Note(std::string_view what) { heard += Concat(heard.empty() ? "" : " ", what); }

    std::string& heard;
};

struct Tappable : Recorder, PressHandler, ClickHandler {
    using Recorder::Recorder;
    void OnPress(const PointerEvent&) override { Note("press"); }
    void OnRelease(const PointerEvent&) override { Note("release"); }
    void OnClick(const PointerEvent& event) override { Note("click:" + event.pressed->name); }
};

struct Draggable : Recorder, DragHandler, WheelHandler {
    using Recorder::Recorder;
    void OnDragBegin(const PointerEvent&) override { Note("begin"); }
    void OnDrag(const PointerEvent& event) override {
        Note(Concat("drag:", std::lround(event.worldDelta.x / Screen::worldPerUnit)));
    }
    void OnDragEnd(const PointerEvent&) override { Note("end"); }
    void OnWheel(const PointerEvent&, float steps) override { Note(Concat("wheel:", steps)); }
};

struct Enterable : Recorder, EnterHandler {
    using Recorder::Recorder;
    void OnEnter(const PointerEvent&) override { Note("enter"); }
};

// A list with a button in it, on a screen of half the design's size.
class Pointers : public GameTest {
public:
    Pointers() {
        Screen::I().pixelSize = Screen::designSize / 2;
        canvas = &Canvas::Create().GetNode();
        Node& list = Make(R"({"name": "List", "size": 600, "Image": {"takesTaps": true}, "children": [
            {"name": "Button", "children": [{"name": "Icon", "Image": {"takesTaps": true}}]}]})",
                          *canvas);
        list.Add<Draggable>(heard);
        button = list.Child("Button");
        button->Add<Tappable>(heard);
    }

    static Vec2 At(float x, float y = 0) { return Screen::I().ToPixel(Vec2{x, y} * Screen::worldPerUnit); }

    std::string Heard() {
        Frames();
        return std::exchange(heard, {});
    }

    std::string Hits(float x, float y = 0) {
        std::vector<std::string> names;
        for (const Node* node : input.RayCast(At(x, y)))
            names.push_back(node->name);
        return Join(names, " ");
    }

    Input& input = Input::I();
    std::string heard;
    Node* canvas;
    Node* button;
};

TEST_F(Pointers, ATapWithinOneFrameClicksAndIsSeenAsATouch) {
    input.FeedPress(0, At(0));
    input.FeedRelease(0, At(10));
    EXPECT_EQ(Heard(), "press release click:Icon");
    EXPECT_TRUE(input.WasPointerPressed());
    EXPECT_EQ(input.Touches().at(0).phase, TouchPhase::Began);
    Frames();
    EXPECT_FALSE(input.WasPointerPressed());
    EXPECT_EQ(input.Touches().at(0).phase, TouchPhase::Ended);
    Frames();
    EXPECT_TRUE(input.Touches().empty());
}

TEST_F(Pointers, ADragGoesToTheListLosesNoDistanceAndMakesNoClick) {
    input.FeedPress(0, At(0));
    input.FeedMove(0, At(27));
    EXPECT_EQ(Heard(), "press") << "hands tremble as much in a small window";
    input.FeedMove(0, At(30));
    input.FeedMove(0, At(500));
    EXPECT_EQ(Heard(), "begin drag:30 drag:470");
    EXPECT_EQ(input.Touches().at(0).phase, TouchPhase::Moved);
    EXPECT_NEAR(input.Touches().at(0).pixelDelta.x, 236.5, 0.01);
    input.FeedRelease(0, At(0));
    input.FeedWheel(At(0), 2);
    EXPECT_EQ(Heard(), "drag:-500 release end wheel:2");
}

TEST_F(Pointers, AFingerMayStrayOverAButtonThatNothingDrags) {
    Make(R"({"pos": [0, 700], "size": 300, "Button": {}, "Image": {"takesTaps": true}})", *canvas)
        .Get<Button>()
        ->onClick.Add(Owner::None(), [this] { heard += "clicked"; });
    for (const auto& [liftsAt, expected] : {std::pair{100, "clicked"}, {200, ""}}) {
        input.FeedPress(0, At(0, 700));
        input.FeedRelease(0, At(liftsAt, 700));
        EXPECT_EQ(Heard(), expected) << liftsAt;
    }
}

TEST_F(Pointers, WhatHappensWhileAFingerIsDownDecidesTheClick) {
    const std::tuple<const char*, Action, const char*> cases[] = {
        {"shrunk away", [&] { button->SetScale(0.5f); }, "release click:Icon"},
        {"focus lost", [&] { input.FeedCancel(); }, "release"},
        {"second finger", [&] { input.FeedPress(1, At(200)); }, "release"},
        {"ignored finger", [&] { input.multiTouch = false, input.FeedPress(1, At(200)); }, "release click:Icon"},
        {"hidden", [&] { button->SetActive(false); }, "release"},
        {"covered", [&] { Make(R"({"name": "Cover", "Image": {"takesTaps": true}})", *canvas); }, "release"},
        {"destroyed", [&] { button->DestroyNow(); }, ""},
    };
    for (const auto& [name, happen, expected] : cases) {
        button->SetScale(1);
        button->SetActive(true);
        if (Node* cover = canvas->Find("Cover"))
            cover->DestroyNow();
        input.FeedPress(0, At(45));
        ASSERT_EQ(Heard(), "press") << name;
        happen();
        input.FeedRelease(0, At(45));
        input.FeedCancel();
        EXPECT_EQ(Heard(), expected) << name;
        Wait(Input::doubleClickSeconds);
    }
}

TEST_F(Pointers, ADoubleClickIsOneClick) {
    const auto click = [&](float x) {
        input.FeedPress(0, At(x));
        input.FeedRelease(0, At(x));
        return Heard();
    };
    const std::tuple<double, float, const char*> cases[] = {{0.1, 20, "press release"},
                                                            {0.2, 0, "press release"},
                                                            {0.2, 40, "press release click:Icon"},
                                                            {0.4, 0, "press release click:Icon"}};
    for (const auto& [pause, x, expected] : cases) {
        Wait(1);
        click(0);
        Wait(pause);
        EXPECT_EQ(click(x), expected) << pause << " " << x;
    }
}

TEST_F(Pointers, AnArrowThatTurnsPagesHearsEveryClick) {
    Make(R"({"pos": [0, 700], "size": 300, "Button": {"takesQuickClicks": true}, "Image": {}})", *canvas)
        .Get<Button>()
        ->onClick.Add(Owner::None(), [this] { heard += "clicked "; });
    for (int i = 0; i < 3; ++i) {
        input.FeedPress(0, At(0, 700));
        input.FeedRelease(0, At(0, 700));
    }
    EXPECT_EQ(Heard(), "clicked clicked clicked ");
}

TEST_F(Pointers, OnlyAFingerThatIsDownEnters) {
    Make(R"({"pos": [0, 500], "Image": {"takesTaps": true}})", *canvas).Add<Enterable>(heard);
    input.FeedMove(0, At(0, 500));
    EXPECT_EQ(Heard(), "");
    input.FeedPress(0, At(0, 800));
    for (const float y : {510, 490, 800, 500})
        input.FeedMove(0, At(0, y));
    EXPECT_EQ(Heard(), "enter enter");
}

TEST_F(Pointers, RayCastsHonourWhatStandsInFront) {
    const std::tuple<const char*, float, const char*> cases[] = {
        {R"("Image": {})", 0, "Icon List"},
        {R"("Image": {"takesTaps": true, "color": "#00000000"}, "CanvasGroup": {"alpha": 0})", 0, "Test Icon List"},
        {R"("Image": {"takesTaps": true}, "CanvasGroup": {"blocksTaps": false})", 0, "Icon List"},
        {R"("Image": {"takesTaps": true, "tapPadding": -30})", 75, "Test List"},
        {R"("Image": {"takesTaps": true}, "rotation": 45)", 65, "Test List"},
        {R"("Image": {"takesTaps": true}, "scale": 0)", 200, "List"},
        {R"("Image": {"takesTaps": true}, "Canvas": {"sortingOrder": -1})", 0, "Icon List Test"},
        {R"("RectClip": {}, "children": [{"name": "Wide", "size": 400, "Image": {"takesTaps": true}}])", 60, "List"},
    };
    for (const auto& [keys, x, expected] : cases) {
        Node& node = Make(Concat("{", keys, "}"), *canvas);
        EXPECT_EQ(Hits(x), expected) << keys;
        node.DestroyNow();
    }
}

TEST_F(Pointers, AGroupDecidesWhetherItsButtonsAnswer) {
    EXPECT_TRUE(CanvasGroup::IsInteractable(*button));
    canvas->Add<CanvasGroup>().interactable = false;
    EXPECT_FALSE(CanvasGroup::IsInteractable(*button));
}

TEST_F(Pointers, DeveloperKeysNameNodesAndChangeTime) {
    input.FeedMove(0, At(0));
    for (const Key key : {Key::F1, Key::F2, Key::F3})
        input.FeedKey(key);
    Wait(1);
    EXPECT_EQ(Time::Scale(), 0.5f);
    EXPECT_TRUE(Scene::Root().Child<Label>("FrameStatistics/Caption/Text")->Text().starts_with("60 fps"));
    EXPECT_TRUE(Scene::Root().Child<Label>("Inspector/Caption/Text")->Text().starts_with("Canvas/List/Button/Icon"));
    input.FeedKey(Key::F2);
    Frames();
    EXPECT_FALSE(Scene::Root().Find("Inspector"));
}

TEST_F(Pointers, TheReloadKeyWorksWithoutSourcesAndWithAnUnfinishedDrawing) {
    for (const bool hasSources : {false, true}) {
        if (hasSources)
            files::Replace(dataFolder + "/game/content/levels/findobj/99_draft.svg", "<svg");
        options.engine.contentFolder = dataFolder + "/game/build/content";
        Restart();
        heard.clear();
        DeveloperKeys::I().onContentReloaded.Add(Owner::None(), [this] { heard = "reloaded"; });
        Input::I().FeedKey(Key::F5);
        EXPECT_TRUE(RunUntil([this] { return heard == "reloaded"; }));
    }
}

TEST_F(Pointers, OnlyHarmlessLinksAreOpened) {
    for (const char* link : {"file:///etc/passwd", "javascript:x", "--help", "/bin/sh", "https://a\nb", ""})
        EXPECT_FALSE(Device::I().OpenLink(link)) << link;
    for (const char* link : {"HTTPS://example.com/?a=1&b=2", "mailto:a@example.com", "market://details?id=x"})
        EXPECT_TRUE(Device::I().OpenLink(link)) << link;
    EXPECT_EQ(Device::I().OpenedLinks().size(), 3u);
}

} // namespace
} // namespace vistrel
