/*
 * Checks when skeletal animations start, complete and give up, for the two kinds that share the
 * same settings, Armature and Spine. Each test passes an entry to Make, which builds a scene of
 * one clip around it and returns the clip's animation. The test then starts it, lets game time
 * pass and compares the completions or the figure's current animation.
 */
#include "engine/io/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "modes/scenes/SceneTest.h"
#include "modes/scenes/animations/SkeletalAnimations.h"

namespace vistrel::scenes {
namespace {

// The stroller's "walk" loops, and takes a second.
class SkeletalTrigger : public ClipSceneTest {
protected:
    static anim::Skeletal Walk(int loops, bool autoPlay = false) {
        return {{.autoPlay = autoPlay, .loops = loops}, "figures", "stroller", "walk"};
    }

    // Builds a new scene each time, so the reference from an earlier call is dead after the next
    // one.
    BaseAnimation_Trigger& Make(anim::Any entry) {
        ClipInfo clip = Clip(1);
        clip.clipAnimations = {{std::move(entry)}};
        Build(OnePage({clip}), {}, dialects::bigMap);
        return *Get(1).FindAnimation(0);
    }

    Skeleton& Figure() const { return *Get(1).GetNode().GetAll<Skeleton>().at(0); }
};

TEST_F(SkeletalTrigger, LoopCountsDifferBetweenTheTwoKinds) {
    constexpr int never = -1;
    const std::pair<anim::Any, int> cases[] = {{anim::Armature{Walk(3)}, 3},      {anim::Armature{Walk(0)}, never},
                                               {anim::Armature{Walk(-1)}, never}, {anim::Spine{Walk(3)}, 3},
                                               {anim::Spine{Walk(0)}, 1},         {anim::Spine{Walk(-1)}, never}};
    // Completions are noted in whole seconds, which equal cycles as one takes a second. The wait
    // of 4.2 outlasts three cycles, so a second completion or a fourth cycle would show.
    for (const auto& [entry, cycles] : cases) {
        std::vector<int> completions;
        const double start = Time::Now();
        Make(entry).PlayAnimation([&] { completions.push_back(static_cast<int>(Time::Now() - start + 0.5)); });
        Wait(4.2);
        EXPECT_EQ(completions, cycles == never ? std::vector<int>{} : std::vector{cycles}) << entry.index();
    }
}

TEST_F(SkeletalTrigger, OnlyTheSecondKindHeedsTheNameOfANamedPlay) {
    Make(anim::Armature{Walk(1)}).PlayNamed("wave", 1);
    EXPECT_EQ(Figure().Current(), "walk");

    int calls = 0;
    BaseAnimation_Trigger& spine = Make(anim::Spine{Walk(1)});
    spine.PlayAnimation([&] { ++calls; });
    Wait(1.1);
    spine.PlayNamed("wave", 1);
    EXPECT_EQ(Figure().Current(), "wave");
    // One call came from the first play, within the 1.1 seconds. The named play got no callback of
    // its own, so the second call is the old one again.
    Wait(1.7);
    EXPECT_EQ(calls, 2) << "the earlier completion stays";
}

TEST_F(SkeletalTrigger, AFrozenArmatureNeverCompletesAndLeavingFinishesARunningOne) {
    int calls = 0;
    auto& frozen = static_cast<DoAnim_Trigger&>(Make(anim::Armature{Walk(1)}));
    // Half a second lies inside the one second of "walk", so the end is not reached.
    frozen.stopByTime = 0.5f;
    frozen.PlayAnimation([&] { ++calls; });
    Wait(1.5);
    EXPECT_TRUE(frozen.OnPlayMode() && calls == 0);

    for (const anim::Any& entry : {anim::Any(anim::Armature{Walk(2)}), anim::Any(anim::Spine{Walk(2)})}) {
        Make(entry).PlayAnimation([&] { ++calls; });
        scene->FinishPending();
    }
    EXPECT_EQ(calls, 2);
}

TEST_F(SkeletalTrigger, AnAutomaticStartWaitsWithinItsRange) {
    // The bounds are given the wrong way round on purpose: nothing may play at 0.45, before the
    // smaller, and it must at 2.05, past the larger.
    anim::Spine entry{Walk(-1, true)};
    entry.startRangeMin = 2;
    entry.startRangeMax = 0.5f;
    Make(entry);
    Wait(0.45);
    EXPECT_FALSE(Figure().IsPlaying());
    Wait(1.6);
    EXPECT_TRUE(Figure().IsPlaying());

    entry.animationRes = "nobody";
    ExpectError("nobody_SkeletonData");
    Make(entry).PlayAnimation({});
}

} // namespace
} // namespace vistrel::scenes
