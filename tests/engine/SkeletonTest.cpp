#include "engine/skeleton/Skeleton.h"
#include "engine/io/Resources.h"
#include "engine/ui/Canvas.h"
#include "support/Damage.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

class SkeletonTest : public GameTest {
protected:
    SkeletonTest() {
        figure.Load("figures/stroller");
        figure.onPass.Add(figure, [this](const std::string& name) { heard.push_back("pass " + name); });
        figure.onComplete.Add(figure, [this](const std::string& name) { heard.push_back("end " + name); });
    }

    Vec2 Joint(std::string_view part) { return figure.JointPosition(part).value(); }

    Skeleton& figure = Canvas::Create().GetNode().AddChild("figure").Add<Skeleton>();
    std::vector<std::string> heard;
};

TEST_F(SkeletonTest, PartsFollowTheirParentsAndMirror) {
    EXPECT_EQ(Joint("near-foot"), (Vec2{-5, 7}));
    figure.StopAt("walk", 0);
    const Vec2 forward = Joint("near-foot");
    EXPECT_GT(forward.x, 20);
    EXPECT_LT(Joint("far-foot").x, -20) << "half a pass later";
    figure.flipX = true;
    EXPECT_EQ(Joint("near-foot"), (Vec2{-forward.x, forward.y}));
}

TEST_F(SkeletonTest, AWalkKeepsAFootOnTheGroundAndNeverLeaps) {
    figure.Play("walk");
    for (int frame = 0; frame < 130; ++frame) {
        const Vec2 before = Joint("far-foot");
        Frames();
        EXPECT_LT((Joint("far-foot") - before).Length(), 8) << frame;
        EXPECT_NEAR(std::min(Joint("far-foot").y, Joint("near-foot").y), 7, 3) << frame;
    }
}

TEST_F(SkeletonTest, CountsPassesAndCompletesOnce) {
    EXPECT_FALSE(figure.Play("fly"));
    figure.Play("walk", 2);
    Wait(3);
    figure.Play("wave");
    Wait(2);
    figure.Play("wave");
    figure.Stop();
    Wait(2);
    EXPECT_EQ(heard, (std::vector<std::string>{"pass walk", "pass walk", "end walk", "pass wave", "end wave"}));
}

TEST_F(SkeletonTest, BlendsFromThePresentPoseAndAHigherTrackWins) {
    figure.StopAt("walk", 0);
    const Vec2 striding = Joint("near-foot");
    figure.Play("idle", {.blendSeconds = 0.2f});
    EXPECT_EQ(Joint("near-foot"), striding);
    Wait(0.25);
    EXPECT_LT(Joint("near-foot").x, 0);
    figure.Play("walk", {.track = 1});
    EXPECT_NEAR(Joint("near-foot").x, striding.x, 0.01);
}

TEST_F(SkeletonTest, RefusesDataThatPointsNowhere) {
    const std::string text = Resources::I().Read("figures/stroller_ske").value();
    const TexturePtr texture = figure.Data()->texture;
    EXPECT_TRUE(SkeletonData::Parse(text, texture));
    for (const auto& [from, to] : {std::pair{"\"parent\":0", "\"parent\":40"},
                                   {"\"part\":2", "\"part\":-2"},
                                   {"\"channel\":2", "\"channel\":6"},
                                   {"[0.125,", "[0.0,"},
                                   {"}]}", ""}})
        EXPECT_FALSE(SkeletonData::Parse(ReplaceAll(text, from, to), texture)) << to;
}

TEST_F(SkeletonTest, FuzzedDataIsRefusedOrCanBePosed) {
    const char* sound = R"({"parts": [{"name": "root"}, {"name": "arm", "parent": 0, "joint": [1, 2]}],
        "pictures": [{"part": 1, "place": [0, 0, 9, 9], "area": [0, 0, 9, 9]}],
        "animations": [{"name": "a", "seconds": 1, "keys": [{"part": 1, "channel": 2, "points": [[0, 0], [1, 9]]}]}]})";
    const TexturePtr texture = figure.Data()->texture;
    Fuzz(sound, 2000, [&](std::string_view damaged) {
        figure.SetData(SkeletonData::Parse(damaged, texture));
        figure.Play("a");
        figure.Advance(0.4f);
        DrawList list;
        list.Reset({100, 100});
        figure.Draw(list);
        return figure.Data() != nullptr;
    });
}

} // namespace
} // namespace vistrel
