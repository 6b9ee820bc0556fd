#include "modes/finding/LevelTest.h"

#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/ui/Image.h"
#include "modes/finding/objects/ClipAnimations.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

Pixels Square(int side) {
    return {side, side, std::vector<uint8_t>(side * side * 4, 255)};
}

FindObjClipInfo Clip(std::string name, bool canClick, Vec2 place, std::string parent = {}) {
    return {.clipName = name,
            .canClick = canClick,
            .piovt_x = 0.5f,
            .piovt_y = 0.5f,
            .width = 60,
            .height = 40,
            .dx = place.x,
            .dy = place.y,
            .parent = parent};
}

FindObjConfig SoundLevel() {
    return {"main", "#FFFFFF", 2160, 2880, true, 2160, 2880, {Clip("cat", true, {})}};
}

class DescriptionTest : public LevelTest {
protected:
    static constexpr const char* asset = "77_made";

    static void Install(const std::string& config) {
        const std::string folder =
            ResourcesUtils::GetSavedPathByName(ResourcesUtils::GetLevelAssetCompletelyName(asset, "FindObj"));
        ASSERT_TRUE(files::Replace(folder + "/config.json", config));
        for (const char* name : {"main", "cat", "dog", "x", "cart"})
            ASSERT_TRUE(files::Replace(Concat(folder, "/", name, ".png"), Square(8).EncodePng()));
    }

    void ExpectRefusal() {
        Request(77, asset);
        ASSERT_TRUE(RunUntil([] { return !FindLevel(); }));
        EXPECT_EQ(TextOf(WaitFor("UITooltipWindow")), GameUtility::GetText("LoadFail"));
        EXPECT_FALSE(Windows().HasWindowShown(WindowID_Load));
        EXPECT_TRUE(Windows().HasWindowShown(WindowID_Menu));
        EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
        WaitUntilGone("UITooltipWindow");
    }
};

TEST_F(DescriptionTest, BrokenLevelsAreRefusedAndTheGameGoesOn) {
    const std::pair<const char*, void (*)(FindObjConfig&)> faults[] = {
        {"no size", [](FindObjConfig& level) { level.layerWidth = 0; }},
        {"no size", [](FindObjConfig& level) { level.mainHeight = -5; }},
        {"main picture is missing", [](FindObjConfig& level) { level.mainName = "other"; }},
        {"nothing to find", [](FindObjConfig& level) { level.clipInfos.clear(); }},
        {"nothing to find", [](FindObjConfig& level) { level.clipInfos[0].clipName = "unicorn"; }},
        {"no layer", [](FindObjConfig& level) { level.clipInfos[0].layer = 4; }},
        {"no layer", [](FindObjConfig& level) { level.clipInfos[0].layer = -1; }},
        {"out of reach", [](FindObjConfig& level) { level.clipInfos[0].dx = 5000; }},
        {"out of reach", [](FindObjConfig& level) { level.clipInfos[0].startScale = {0, 1, 1}; }},
        {"absurd", [](FindObjConfig& level) { level.clipInfos[0].clipAnimations = {{.endValue = {1e300, 0, 0}}}; }},
        {"too many", [](FindObjConfig& level) { level.clipInfos.resize(2001); }}};
    for (const auto& [fault, spoil] : faults) {
        SCOPED_TRACE(fault);
        FindObjConfig level = SoundLevel();
        spoil(level);
        Install(ToJson(level).Dump());
        ExpectError(fault);
        ExpectRefusal();
    }
    ExpectError("TextureManager Exception");
    for (const char* text : {"{\"mainName\": ", "[]", "{}"}) {
        Install(text);
        ExpectRefusal();
    }
    ExpectRefusal(); // the broken copy has been thrown away, and there is no other

    Open(1);
    FindTargets(*this, 1);
}

TEST_F(DescriptionTest, IdsCountEveryClipAndOddClipsDoNoHarm) {
    FindObjConfig level = SoundLevel();
    level.clipInfos = {Clip("x", true, {}),
                       Clip("unicorn", true, {}),
                       Clip("cart", false, {400, 400}),
                       Clip("cat", true, {600, 400}, "cart"),
                       Clip("dog", true, {-600, 0}, "dog"),
                       Clip("ghost", false, {}),
                       Clip("x", false, {}, "ghost")};
    level.clipInfos[4].startColor = {1};
    level.clipInfos[4].clipAnimations = {{.animtionType = 9}, {.animtionType = 2, .curve = 99, .loopType = 7}};
    Install(ToJson(level).Dump());
    Request(77, asset);
    WaitForPlay();

    ASSERT_EQ(Level().Targets().size(), 2u);
    const SpriteClip& cat = *Level().Targets()[0];
    EXPECT_EQ(std::pair(cat.id, cat.index), std::pair(4, 1));
    EXPECT_EQ(cat.GetNode().Parent()->name, "cart");
    EXPECT_FALSE(Find("clipLayers/x")) << "it belongs to scenery without a picture";
    EXPECT_NEAR((cat.GetCenterAnchorPosition() - Vec2{600, 400}).Length(), 0, 0.1);
    EXPECT_FLOAT_EQ(Level().View().RestScale(), 0.5f);
    EXPECT_FLOAT_EQ(cat.GetRaycastRect().Size().y, SpriteClip::minLength);
    FindAllTargets(*this);
    EXPECT_TRUE(WaitForOutcome());
}

class ClipAnimationTest : public GameTest {
protected:
    BaseAnimation& Play(const ClipAnimation& record) {
        node = &Scene::Root().AddChild("clip");
        image = &node->Add<Image>();
        image->sprite = sprites[0];
        BaseAnimation& animation = *BaseAnimation::Add(*node, record, sprites);
        animation.PlayAnimation();
        return animation;
    }

    const std::vector<SpritePtr> sprites{Sprite::Whole(std::make_shared<Texture>(Square(2), "a")),
                                         Sprite::Whole(std::make_shared<Texture>(Square(4), "b"))};
    Node* node = nullptr;
    Image* image = nullptr;
};

TEST_F(ClipAnimationTest, EachKindLoopsWithItsDelaysAndStopsWhereItBegan) {
    using Numbers = std::vector<double>;
    const auto make = [](int type, LoopType loop, Numbers start, Numbers end, double wait = 0, double rest = 0) {
        return ClipAnimation{type, 1, static_cast<int>(loop), 0, false, 1, wait, rest, start, end, {}, end};
    };
    const std::function<float()> x = [&] { return node->Position().x; };
    const std::function<float()> angle = [&] { return node->Rotation(); };
    const std::function<float()> scale = [&] { return node->Scale().y; };
    const std::function<float()> green = [&] { return image->color.g; };
    // At the start, and after 0.25, 1.25 and 2.25 seconds.
    const std::tuple<ClipAnimation, std::function<float()>, std::array<float, 4>> cases[] = {
        {make(0, LoopType::Yoyo, {50, 0, 0}, {100, 0, 0}), x, {0, 25, 75, 25}},
        {make(0, LoopType::Restart, {}, {100, 0, 0}, 0.5, 0.5), x, {0, 0, 75, 0}},
        {make(1, LoopType::Incremental, {0, 0, 0}, {0, 0, 120}), angle, {0, 30, 150, 270}},
        {make(1, LoopType::Yoyo, {0, 0, 10}, {0, 0, -10}), angle, {10, 5, 355, 5}},
        {make(2, LoopType::Restart, {2, 2, 1}, {4, 4, 1}), scale, {2, 2.5, 2.5, 2.5}},
        {make(3, LoopType::Yoyo, {1, 0, 0, 1}, {1, 1, 1, 1}), green, {0, 0.25, 0.75, 0.25}},
        {make(5, LoopType::Yoyo, {}, {100, 0, 0, 100, 100, 0}), x, {0, 50, 100, 50}},
        {make(5, LoopType::Yoyo, {}, {100, 0, 0, 100}), x, {0, 0, 0, 0}}};
    for (const auto& [record, value, expected] : cases) {
        SCOPED_TRACE(ToJson(record).Dump());
        BaseAnimation& animation = Play(record);
        for (int i = 0; const double seconds : {0.0, 0.25, 1.0, 1.0}) {
            Wait(seconds);
            EXPECT_NEAR(value(), expected[i++], 0.02);
        }
        animation.StopAnimation();
        Wait(0.2);
        EXPECT_NEAR(value(), expected[0], 0.02);
    }
}

TEST_F(ClipAnimationTest, FramesWaitAtBothEndsAndAnUnknownOneIsEmpty) {
    BaseAnimation& frames = Play({.animtionType = 4,
                                  .duration = 0.19,
                                  .startDelayTime = 0.2,
                                  .endDelayTime = 0.2,
                                  .framClipsName = {"a", "none", "b"}});
    std::string shown;
    Wait(0.1);
    for (int i = 0; i < 8; ++i, Wait(0.2))
        shown += image->IsEnabled() ? image->sprite->name : "-";
    EXPECT_EQ(shown, "a-bbba-b");
    frames.StopAnimation();
    EXPECT_EQ(std::pair(image->sprite, node->Size().x), std::pair(sprites[0], 100.f));
    Play({.animtionType = 4, .framClipsName = {"b"}});
    Wait(1);
    EXPECT_EQ(image->sprite->name, "a");
}

} // namespace
} // namespace vistrel
