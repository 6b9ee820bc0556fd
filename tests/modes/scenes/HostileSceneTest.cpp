// Scenes that fit into a small download, and would freeze the game, end it or never let the player go.

#include "SceneTest.h"
#include "core/base/SystemDefine.h"
#include "engine/audio/SilentSoundDevice.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"

namespace vistrel::scenes {
namespace {

using namespace result;

constexpr int spinner = 1;
constexpr int victim = 2;

class HostileSceneTest : public ClipSceneTest {
protected:
    void ScriptOverran() override { ++overruns; }
    void InvokeAction(const result::InvokeAction&) override {
        ++hookCalls;
        throw std::runtime_error("the hook is broken");
    }

    static Clause EachFrame(Results results) {
        Clause clause = On(ActionType::WaitTime, std::move(results));
        clause.events[0].waitTime = 0;
        return clause;
    }

    // Shows and hides the victim so many times a frame, whose Show event does the rest.
    static Clips Flashing(int times, Clause atEachShow) {
        Results results;
        for (int i = 0; i < times; ++i)
            results.push_back({ChangeSprite{{victim}, {victim}}});
        return {Hidden(Looping(Clip(victim, {std::move(atEachShow)}))),
                Looping(Clip(spinner, {EachFrame(std::move(results))}))};
    }

    void ExpectCutOff(Clips clips) {
        Build(std::move(clips));
        Frames(3);
        EXPECT_EQ(overruns, 1);
    }

    int overruns = 0;
    int hookCalls = 0;
};

TEST_F(HostileSceneTest, AClipHearsFurtherTapsAfterAResultThatThrew) {
    ExpectError("the hook is broken");
    Build({Clip(victim, {On(ActionType::Click, {{result::InvokeAction{1}}})})});
    Click();
    Wait(Input::doubleClickSeconds);
    Click();
    EXPECT_EQ(hookCalls, 2);
}

TEST_F(HostileSceneTest, AScriptThatNamesHalfAMillionClipsIsCutOff) {
    ExpectCutOff(Flashing(9000, On(ActionType::Show, {{ChangeSprite{std::vector(500'000, 99)}}})));
}

TEST_F(HostileSceneTest, SixtyThousandTestsAreCutOff) {
    const StateCheckTrigger check{{{spinner, CompareType::Equals, 1}}};
    ExpectCutOff(Flashing(9000, On(ActionType::Show, {}, {{condition::StateCheck{std::vector(60'000, check)}}})));
}

TEST_F(HostileSceneTest, ManyClipsShareTheBudgetOfAFrame) {
    Clips clips = Flashing(1, On(ActionType::Show, Results(15, {ChangeSprite{{99}}})));
    for (int id = 10; id < 1900; ++id)
        clips.push_back(Looping(Clip(id, {EachFrame({{ChangeSprite{{victim}, {victim}}}})})));
    ExpectCutOff(clips);

    scene->Build(OnePage(clips), SceneArt(sprites), {});
    Frames(3);
    EXPECT_EQ(overruns, 2) << "the window's next level is judged anew";
}

TEST_F(HostileSceneTest, ClipsCanBeNeitherTooManyNorTooDeep) {
    Clips chain;
    for (int id = 1; id <= 1900; ++id) {
        chain.push_back(Clip(id));
        chain.back().parentID = id - 1;
    }
    Build(chain);
    int deepest = 0;
    for (const ZuTrigger* clip : scene->Triggers()) {
        int depth = 0;
        for (const Node* node = &clip->GetNode(); node != &scene->GetNode(); node = node->Parent())
            ++depth;
        deepest = std::max(deepest, depth);
    }
    EXPECT_GT(deepest, 40);
    EXPECT_LT(deepest, 60);

    chain.resize(2001, Clip(0));
    EXPECT_THROW(Build(chain), FormatError);
}

TEST_F(HostileSceneTest, VibrationsRunSideBySideButNotWithoutEnd) {
    const SilentSoundDevice& device = SilentSoundDevice::Current();
    Build({Clip(spinner, {On(ActionType::None, {{MobileVibration{3}}, {MobileVibration{2}}})})});
    Wait(2);
    EXPECT_EQ(device.vibrations, 5);

    Build({Looping(Clip(spinner, {EachFrame(Results(100, {MobileVibration{2'000'000'000}}))}))});
    Wait(5);
    EXPECT_LE(device.vibrations, 100);
}

TEST_F(HostileSceneTest, ASecondVideoNeedsATouch) {
    AdManager::I().Initialize();
    Build({Looping(Clip(spinner, {EachFrame({{IncentiveVideo{spinner}}})}))});
    const auto videos = [&] { return host.Count(SystemDefine::IncentiveVideo); };
    Wait(1);
    host.Send(SystemDefine::IncentiveVideo, 1, Concat(R"({"VideoName": )", AdDefine::AD_DecodeTrigger, "}"));
    Wait(5);
    EXPECT_EQ(videos(), 1);
    Click();
    Wait(1);
    EXPECT_EQ(videos(), 2);
}

} // namespace
} // namespace vistrel::scenes
