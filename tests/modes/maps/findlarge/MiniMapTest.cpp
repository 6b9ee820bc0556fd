#include "modes/maps/findlarge/MiniMap.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/shell/AppStart.h"
#include "modes/maps/shell/CommonUtils.h"
#include "support/GameTest.h"

namespace vistrel::maps {
namespace {

using enum TriggerEvent::TriggerOperateType;
using Kind = MiniMap::Kind;
using Get = MiniData::TargetGet;
using Names = std::vector<std::string>;

// A scene of four objects, "a" to "d", three units apart along y = 0, and of the target "prize" above them.
class MiniMapTest : public GameTest {
public:
    static constexpr Vec2 home{0, -4};

    // The save asks for the mode's controller.
    void SetUp() override {
        CommonUtils::Instantiate("Game", Scene::Root());
        AppStart::I().GetMapModule(SubGameType::FindLarge);
    }

    static MiniData Chain(std::string owner, std::vector<TriggerEvent> steps, std::optional<Get> get = {}) {
        return {.TriggerEvents = std::move(steps),
                .ChildName = std::move(owner),
                .TargetName = get ? "prize" : "",
                .DefaultState = MiniData::TargetStartState::Hide,
                .GType = get.value_or(Get::None)};
    }

    void Build(std::vector<MiniData> chains) {
        if (mini)
            mini->GetNode().DestroyNow();
        collected.clear();
        data = {.MiniDatas = std::move(chains)};
        for (const auto& [name, place] : places)
            data.Children.push_back(
                std::make_shared<TargetData>(TargetData{.Pos = place, .Scale = {1, 1}, .Name = name}));
        const MapConfig::MapLevel level{.Level = 1};
        MapSaveManager::I().DeleteSave();
        MapSaveManager::I().LoadSave({{{.ID = "1", .MapLevels = {level}}}});
        Instantiate();
    }

    void Instantiate(bool isEdit = false) {
        const auto package = std::make_shared<MapPackage>();
        camera.halfHeight = 12;
        mini = package->Instantiate(data, Scene::Root()).Add<MiniMap>();
        mini->IsEdit = isEdit;
        mini->Init(data, package, targets, camera);
        mini->onCollect = [this](Node& object, const TargetData& record) {
            collected.push_back(object.name);
            MapSaveManager::I().FoundTar(record);
        };
    }

    Node& Thing(std::string_view name) const { return *mini->GetNode().FindBelow(name); }
    Vec2 PixelOf(std::string_view name) const { return camera.ToPixel(Thing(name).WorldPosition()); }
    void Hold(std::string_view name, double seconds = 0) {
        const Vec2 pixel = PixelOf(name);
        mini->OnTouchBegin(pixel);
        Wait(seconds);
        mini->OnTouchEnd(pixel);
    }
    void DragTo(std::string_view name, Vec2 place) {
        mini->OnTouchBegin(PixelOf(name));
        mini->OnSwip(camera.ToPixel(place));
        mini->OnTouchEnd(camera.ToPixel(place));
    }
    TriggerEvent DragHome(Kind kind, const char* name, float range = 0.5f) const {
        return {.OpTyps = kind,
                .DragPoint_Start = places.at(name),
                .DragPoint_End = home,
                .Drage_Range = range,
                .GroupName = "all"};
    }
    // Where the hint's mark of that name is; none while it is hidden.
    std::optional<Vec2> Mark(std::string_view name) const {
        return Thing(name).IsActive() ? std::optional(Thing(name).Position()) : std::nullopt;
    }

    const std::map<std::string, Vec2> places{
        {"a", {-4.5f, 0}}, {"b", {-1.5f, 0}}, {"c", {1.5f, 0}}, {"d", {4.5f, 0}}, {"prize", {0, 4}}};
    const std::map<std::string, TargetData> targets{{"prize", MapSaveManager::MiniTarget("1", 1, 0, "prize")}};
    Camera& camera = Scene::Root().AddChild("camera").Add<Camera>();
    MiniMapData data;
    Ref<MiniMap> mini;
    Names collected;
};

TEST_F(MiniMapTest, AnEditorSeesEveryObjectAndNothingPlays) {
    Build({Chain("a", {{}}, Get::Direct)});
    EXPECT_FALSE(Thing("prize").IsActiveSelf());
    mini->GetNode().DestroyNow();
    Instantiate(true);
    Hold("a");
    EXPECT_TRUE(Thing("prize").IsActiveSelf());
    EXPECT_TRUE(collected.empty());
}

TEST_F(MiniMapTest, EveryStepDoesItsWorkAndPassesOn) {
    const struct {
        TriggerEvent step;
        double seconds; // negative: never
        std::function<bool(Node& b)> holds;
    } rows[] = {
        {{.OpTyps = Delay, .DelayTime = 1}, 1},
        {{.OpTyps = Position, .Vec3 = {2, 3, 0}, .Duration = 1}, 1, [](Node& b) { return b.Position() == Vec2{2, 3}; }},
        {{.OpTyps = Rotate, .Vec3 = {0, 0, 40}, .Duration = 1}, 1, [](Node& b) { return b.Rotation() == 40; }},
        {{.OpTyps = Scale, .Vec3 = {2, 2, 1}, .Duration = 1}, 1, [](Node& b) { return b.Scale() == Vec2{2, 2}; }},
        {{.OpTyps = Fade, .Duration = 1}, 1, [](Node& b) { return b.Get<SpriteRenderer>()->color.a == 0; }},
        {{.OpTyps = Kind::Show}, 0, [](Node& b) { return !b.IsActive(); }},
        {{.OpTyps = ParentChange, .ParentName = "c"}, 0, [](Node& b) { return b.Position() == Vec2{-3, 0}; }},
        {{.OpTyps = ChangeSprite}, 0},
        {{.OpTyps = AnimatorAnimation}, 0},
        {{.OpTyps = LayerChange}, 0},
        {{.OpTyps = Callback, .ActionName = "ShowMouse"}, -1},
        {{.OpTyps = Display}, -1},
    };
    for (auto [step, seconds, holds] : rows) {
        SCOPED_TRACE(static_cast<int>(step.OpTyps));
        step.ChildName = "b";
        Build({Chain("a", {{Kind::Touch}, step}, Get::Direct)});
        Hold("a");
        Hold("a");
        mini->SetNodeActive(seconds == 0); // time goes on in a scene that has been closed
        Wait(0.9);
        EXPECT_EQ(collected.size(), seconds == 0 ? 1u : 0u);
        Wait(0.2);
        EXPECT_EQ(collected.size(), seconds >= 0 ? 1u : 0u);
        EXPECT_TRUE(!holds || holds(Thing("b")));
    }
}

TEST_F(MiniMapTest, ADragSucceedsWithinItsRangeOrOneUnit) {
    const struct {
        float range, miss;
        bool succeeds;
    } rows[] = {{0.5f, 0.9f, true}, {0.5f, 1.05f, false}, {2.5f, 2, true}};
    for (const auto& [range, miss, succeeds] : rows) {
        Build({Chain("a", {DragHome(Kind::Drag, "a", range)}, Get::Touch)});
        DragTo("a", home + Vec2{miss, 0});
        EXPECT_EQ(Thing("a").Position(), succeeds ? home : places.at("a"));
        EXPECT_EQ(Thing("prize").IsActive(), succeeds);
        Hold("prize");
        Hold("prize");
        EXPECT_EQ(collected.size(), succeeds ? 1u : 0u);
    }
}

TEST_F(MiniMapTest, ADraggedThingGoesToTheFingerAndATapCountsWhereItEnds) {
    Build({Chain("a", {DragHome(Kind::Drag, "a")}, Get::Direct), Chain("b", {{Kind::Touch}})});
    mini->OnTouchBegin(camera.ToPixel(places.at("a") + Vec2{0.6f, 0}));
    mini->OnSwip(camera.ToPixel({2, 2}));
    EXPECT_LT((Thing("a").Position() - Vec2{2, 2}).Length(), 1e-4f);
    mini->LetGo();

    DragTo("b", {2, 2});
    EXPECT_EQ(data.MiniDatas[1].EventStepIndex, 0);
    DragTo("c", places.at("b"));
    EXPECT_EQ(data.MiniDatas[1].EventStepIndex, 1);
}

TEST_F(MiniMapTest, WhatLiesInFrontTakesTheTouchUntilItsChainHasEnded) {
    Build({Chain("a", {{Kind::Touch}}, Get::Touch), Chain("b", {{Kind::Touch}})});
    Thing("b").SetPosition(places.at("prize"));
    Thing("b").Get<SpriteRenderer>()->sortingOrder = 9;
    Hold("a");
    Hold("prize");
    EXPECT_EQ(collected, Names{});
    Hold("prize");
    EXPECT_EQ(collected, Names{"prize"});
}

TEST_F(MiniMapTest, AHoldRestartsWhenLetGoAndSkipsNoLaterStep) {
    Build({Chain("a",
                 {{Kind::Touch},
                  {.OpTyps = Position, .Vec3 = {-4, 2, 0}},
                  {.OpTyps = Press, .PressTime = 1.5f, .GroupName = "restart"},
                  {Kind::Touch}},
                 Get::Direct)});
    const auto reachHold = [this] {
        Hold("a");
        Frames(2);
    };
    reachHold();
    Hold("a", 1);
    EXPECT_EQ(data.MiniDatas[0].EventStepIndex, 0);
    EXPECT_EQ(Thing("a").Position(), places.at("a"));
    reachHold();
    Hold("a", 4);
    EXPECT_EQ(collected, Names{});
    Hold("a");
    EXPECT_EQ(collected, Names{"prize"});

    mini->ResetPos();
    EXPECT_EQ(Thing("a").Position(), places.at("a"));
    EXPECT_EQ(data.MiniDatas[0].EventStepIndex, 0);
}

TEST_F(MiniMapTest, AGroupGoesOnWithItsLastMemberAndIsGoneOnTheNextVisit) {
    Build({Chain("a", {DragHome(DragGroup, "a")}), Chain("b", {DragHome(DragGroup, "b")}, Get::Direct),
           Chain("c", {DragHome(DragGroup, "c")})});
    DragTo("b", home);
    ASSERT_TRUE(mini->ShowMiniSpTip());
    std::set<float> starts;
    for (int movement = 0; movement < 3; ++movement, Wait(1.5))
        starts.insert(Mark("Tip_White1").value().x);
    EXPECT_EQ(starts, (std::set{-4.5f, 1.5f}));

    DragTo("a", home);
    DragTo("a", {3, 3});
    EXPECT_EQ(Thing("a").Position(), home);
    EXPECT_EQ(collected, Names{});
    DragTo("c", home);
    EXPECT_EQ(collected, Names{"prize"});
    EXPECT_FALSE(mini->IsHintShowing());
    EXPECT_TRUE(mini->CheckIsAllFound());
    EXPECT_TRUE(Thing("d").Get<SpriteRenderer>()->grey);

    Instantiate();
    for (const char* name : {"a", "b", "c", "prize"})
        EXPECT_FALSE(Thing(name).IsActive()) << name;
}

TEST_F(MiniMapTest, HintsComeInTheOrderOfTheChains) {
    Build({Chain("a", {{.OpTyps = Press, .PressTime = 1}}, Get::Direct), Chain("b", {{Kind::Touch}}, Get::Direct)});
    ASSERT_TRUE(mini->ShowMiniSpTip());
    EXPECT_EQ(Mark("Tip_White1"), places.at("a"));
}

TEST_F(MiniMapTest, AHintFollowsATagToTheTarget) {
    MiniData key = Chain("b", {{Kind::Touch}, {.OpTyps = Delay, .DelayTime = 1}});
    MiniData door = Chain("c", {{Kind::Touch}}, Get::Touch);
    key.EventTag = door.EventTagCheck = "k";
    Build({Chain("a", {{Kind::Touch}, {Display}}), door, key, Chain("nowhere", {{Kind::Touch}})});
    Hold("c");
    EXPECT_FALSE(Thing("prize").IsActive());

    // The toy leads to nothing, and is passed over.
    ASSERT_TRUE(mini->ShowMiniSpTip());
    EXPECT_EQ(Mark("Tip_White1"), places.at("b"));
    Hold("b");
    EXPECT_FALSE(Mark("Tip_White1"));
    Wait(1.1);
    EXPECT_EQ(Mark("Tip_White1"), places.at("c"));
    Hold("c");
    EXPECT_EQ(Mark("Tip_Green"), places.at("prize"));
    EXPECT_FALSE(Mark("SpHand"));
    Hold("prize");
    EXPECT_FALSE(Mark("Tip_Green"));
    EXPECT_FALSE(mini->ShowMiniSpTip());
}

TEST_F(MiniMapTest, AHelperThatIsDoneLeadsOnToTheChainWhoseTargetItNames) {
    MiniData helper = Chain("b", {{Kind::Touch}}, Get::None);
    MiniData door = Chain("c", {{Kind::Touch}}, Get::Touch);
    helper.EventTag = door.EventTagCheck = "k";
    Build({helper, door});
    Hold("b");
    ASSERT_TRUE(mini->ShowMiniSpTip());
    EXPECT_EQ(Mark("Tip_White1"), places.at("c"));
    EXPECT_FALSE(Mark("Tip_Green"));
}

} // namespace
} // namespace vistrel::maps
