#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/BoxCollider.h"
#include "engine/ui/SpriteEffects.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using WorldSpritesTest = GameTest;

TEST_F(WorldSpritesTest, APointFindsTheTopmostRunningBox) {
    Node& world = Make(R"({"children": [
        {"name": "low", "SpriteRenderer": {"sortingOrder": 1}, "BoxCollider": {"size": [4, 4]}},
        {"name": "high", "pos": [1, 0], "scale": [-2, 1], "SpriteRenderer": {"sortingOrder": 2}, "BoxCollider": {"size": [1, 1]}}]})");
    const auto at = [](Vec2 point, int layers = ~0) {
        const BoxCollider* box = BoxCollider::TopAt(point, layers);
        return box ? box->GetNode().name : "";
    };
    EXPECT_EQ(at({0.1f, 0}), "high");
    EXPECT_EQ(at({-0.1f, 0}), "low");
    EXPECT_EQ(at({3, 0}), "");
    world.Child("low")->layer = 1;
    EXPECT_EQ(at({0.1f, 0}, 2), "low");
    world.Child("high")->SetActive(false);
    EXPECT_EQ(at({0.1f, 0}), "low");
}

TEST_F(WorldSpritesTest, ASectorIsCutClockwiseAndALightCrossesItsSprite) {
    Screen::I().pixelSize = {100, 100};
    Make(R"({"Camera": {"halfHeight": 0.5, "background": "black"}})");
    Node& node = Scene::Root().AddChild("sprite");
    RadialSprite& sprite = node.Add<RadialSprite>();
    sprite.sprite = Sprite::Whole(std::make_shared<Texture>(Pixels{1, 1, {100, 100, 100, 255}}));
    sprite.pixelsPerUnit = 1;
    sprite.angle = 120;
    const Pixels sector = Renderer::I().Capture();
    EXPECT_GT(sector.At(95, 5).r, 0.3f);
    EXPECT_GT(sector.At(95, 65).r, 0.3f);
    EXPECT_EQ(sector.At(80, 90).r, 0);
    EXPECT_EQ(sector.At(20, 20).r, 0);

    sprite.angle = 360;
    node.Add<LightSweep>().speed = 1;
    Wait(0.5);
    const Pixels lit = Renderer::I().Capture();
    EXPECT_GT(lit.At(50, 50).r, lit.At(5, 50).r + 0.15f);
}

} // namespace
} // namespace vistrel
