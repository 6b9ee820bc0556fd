#include "modes/scenes/goals/GoalScene.h"

#include "core/base/Debuger.h"
#include "engine/draw/Screen.h"

namespace vistrel::scenes {
namespace {

// Of a scene, this much below and above the middle of the screen always shows between the bars.
constexpr float sceneBelow = 524;
constexpr float sceneAbove = 756;
constexpr float barHeight = 220;
constexpr float topHeight = 162;

bool HasGoal(const SceneLevel& level) {
    const auto isGoal = [](const ClipInfo& clip) { return clip.triggerInfo && clip.triggerInfo->goalItem; };
    return std::ranges::any_of(level.pages,
                               [&](const auto& page) { return std::ranges::any_of(page.clipInfos, isGoal); });
}

} // namespace

float ScaleBetweenBars(float bannerHeight) {
    const float half = Screen::I().CanvasSize().y / 2;
    return std::min({(half - bannerHeight - barHeight) / sceneBelow, 1.f, (half - topHeight) / sceneAbove});
}

std::optional<SceneLevel> ReadPlayableLevel(const Json& description, const Dialect& dialect, std::string_view name) {
    try {
        SceneLevel level = ReadLevel(description, dialect);
        if (!HasGoal(level))
            throw FormatError("it has no goal");
        return level;
    } catch (const FormatError& error) {
        Debuger::LogError("The level ", name, " cannot be played: ", error.what());
        return {};
    }
}

} // namespace vistrel::scenes
