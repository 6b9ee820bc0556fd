#include "modes/finding/LevelTest.h"

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/FailTip.h"
#include "modes/level/views/OrnamentClip.h"
#include "modes/level/views/SuccessedTip.h"

namespace vistrel {
namespace {

// The views that the modes share, laid over a level.
class ViewTest : public LevelTest {
protected:
    void SetUp() override {
        LevelTest::SetUp();
        Open(1);
        picture = &Make(R"({"tag": "Root", "size": [1000, 800], "scale": 0.9})", Level().GetNode());
    }

    template <class T> T& Add(std::string_view name) {
        return *Templates::I().Instantiate(Concat("UIPrefab/", name), *picture).Get<T>();
    }

    static SpritePtr Blank(int width, int height) {
        const Pixels pixels{width, height, std::vector<uint8_t>(width * height * 4, 255)};
        return Sprite::Whole(std::make_shared<Texture>(pixels, "blank"));
    }

    static bool IsNear(Vec2 a, Vec2 b) { return (a - b).Length() < 0.1f; }

    Node* picture = nullptr;
};

TEST_F(ViewTest, TargetsAndOrnamentsLieAtTheirSitesAndOnlyOpenTargetsTakeTaps) {
    SpriteClip& target = Add<SpriteClip>("SpriteClip");
    OrnamentClip& ornament = Add<OrnamentClip>("OrnamentClip");
    EXPECT_FALSE(ornament.GetNode().IsActive());
    target.Initialize();
    target.SetData(1, 1, Blank(300, 20), {0, 0}, picture->Size());
    ornament.SetData(2, Blank(60, 40), {440, -360}, picture->Size(), {2, 2});

    EXPECT_TRUE(IsNear(target.GetCenterAnchorPosition(), {-350, 390}));
    EXPECT_TRUE(IsNear(target.GetRaycastRect().Size(), {300, 100}));
    EXPECT_TRUE(IsNear(ornament.GetCenterAnchorPosition(), {440, -360}));
    const auto takesTap = [](const ItemBase& item) {
        return Input::I().RayCast(MiddlePixel(item.GetNode())).at(0)->IsWithin(item.GetNode());
    };
    EXPECT_TRUE(takesTap(target));
    EXPECT_TRUE(ornament.GetNode().IsActive() && !takesTap(ornament));
    target.Complete();
    EXPECT_FALSE(takesTap(target));
}

TEST_F(ViewTest, AnEntryFitsItsIcon) {
    ShowingItem& entry = Add<ShowingItem>("ShowingItem");
    const std::tuple<int, int, Vec2> cases[] = {{240, 60, {120, 30}}, {50, 80, {62.5f, 100}}, {110, 90, {110, 90}}};
    for (const auto& [width, height, shown] : cases) {
        entry.LoadSprite(3, Blank(width, height));
        EXPECT_TRUE(IsNear(entry.GetNode().Field("SpriteClip")->Size(), shown)) << width;
        EXPECT_FALSE(entry.completed);
        entry.Complete(true);
    }
    EXPECT_TRUE(IsNear(entry.GetCenterAnchorPosition(), {-450, 0}));
}

// With VISTREL_SHOTS set to a folder, it leaves a picture of them there.
TEST_F(ViewTest, MarksSitOnWhatTheyMeanAndMissesGoByThemselves) {
    Node& target = Make(R"({"pos": [200, 100], "pivot": 0, "rotation": 30, "scale": 2})", *picture);
    SuccessedTip& ring = Add<SuccessedTip>("SuccessedTip");
    Make("{}", *picture);
    ring.Show({}, &target);
    EXPECT_TRUE(IsNear(MiddlePixel(ring.GetNode()), MiddlePixel(target)));
    EXPECT_EQ(ring.GetNode().SiblingIndex(), picture->ChildCount() - 1);

    const Node& other = Level().FindOneItem()->GetNode();
    ErrorItem& mark = Add<ErrorItem>("ErrorItem");
    mark.Show(other, Level().GetNode());
    GameCenterController& hub = GameCenterController::I();
    hub.ShowFailTip({700, 1300}, picture);
    Wait(0.1);
    hub.ShowFailTip({300, 1300}, nullptr);
    hub.ShowFailTip_5s({600, 1300}, picture);
    ShowingItem& entry = Add<ShowingItem>("ShowingItem");
    entry.LoadSprite(1, Level().FindOneItem()->GetSprite());
    entry.Complete(false);
    Make(R"({"use": "Parts/CountdownWarning", "active": true})", Level().GetNode());
    Wait(0.3);
    if (const char* folder = std::getenv("VISTREL_SHOTS"))
        Shot(Concat(folder, "/marks.png"));

    EXPECT_TRUE(IsNear(MiddlePixel(mark.GetNode()), MiddlePixel(other)));
    EXPECT_TRUE(IsNear(MiddlePixel(WaitFor("FailTip")), {300, 1300}));
    EXPECT_TRUE(IsNear(MiddlePixel(WaitFor("FailTip_5s")), {600, 1300}));
    Wait(1);
    EXPECT_TRUE(!Find("FailTip") && !Find("FailTip_5s") && !Find("ErrorItem"));
    EXPECT_NE(Find("SuccessedTip"), nullptr);
}

} // namespace
} // namespace vistrel
