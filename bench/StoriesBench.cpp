#include "StartedBench.h"

#include "core/content/ResourcesUtils.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "modes/level/views/OpenAnimation.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/stories/DetectiveGameWindow.h"
#include "modes/stories/DetectiveManager.h"

namespace vistrel::stories {
namespace {

// At the menu, with the shipped story whose bundle is the largest.
class Reader : public StartedBench {
public:
    Reader() {
        for (const DelTutorialStep step :
             {DelTutorialStep::Step2, DelTutorialStep::Step3, DelTutorialStep::Step4, DelTutorialStep::Step5})
            DetectiveManager::EndTutorial(step);
        story = std::ranges::max(DetectiveManager::I().progress.Stories(), {}, [](const Story& candidate) {
            const std::string name = DetectiveManager::GetLevelAssetCompletelyName(candidate.assetName);
            const std::string path = ResourcesUtils::GetLevelStreamingPathByName(name, DetectiveManager::ModeName);
            return files::Read(path).value_or("").size();
        });
    }

    // Until its scene stands behind the curtain.
    void Enter() {
        DetectiveManager::I().EnterLevel(story);
        if (!RunUntil([] { return !DetectiveManager::I().GameWindow()->Scene().Pages().empty(); }))
            throw std::runtime_error("the story does not open");
    }

private:
    Story story;
};

// All of the work, and whatever frames the reader lets pass after the curtain has closed.
void OpenStory(benchmark::State& state) {
    Reader reader;
    for (auto _ : state) {
        const double curtainClosed = Time::UnscaledNow() + OpenAnimation::closeSeconds;
        const double work = SecondsOf([&] { reader.Enter(); });
        state.SetIterationTime(work + std::max(0.0, Time::UnscaledNow() - curtainClosed));
    }
}

// The frame and its draw list. In a story, a finger slides the picture to and fro.
template <bool inStory> void FrameWithoutRasteriser(benchmark::State& state) {
    Reader reader;
    const Vec2 middle = Screen::I().pixelSize / 2;
    if (inStory) {
        reader.Enter();
        reader.WaitUntilGone("DetectiveGameWindow/Curtain");
        Input::I().FeedPress(0, middle);
    }
    DrawList list;
    for (float angle = 0; [[maybe_unused]] auto _ : state) {
        if (inStory)
            Input::I().FeedMove(0, middle + Vec2{std::sin(angle += 0.05f) * middle.x / 2, 0});
        reader.Frame();
        FillDrawList(list);
    }
}

const Comparison opening({.name = "A story's opening",
                          .run = OpenStory,
                          .baseline = FrameWithoutRasteriser<false>,
                          .maxMillis = 250,
                          .timesItself = true});
const Comparison frame({.name = "A story's frame",
                        .run = FrameWithoutRasteriser<true>,
                        .baseline = FrameWithoutRasteriser<false>,
                        .maxMillis = 2});

} // namespace
} // namespace vistrel::stories
