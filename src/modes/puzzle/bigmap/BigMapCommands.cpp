#include "modes/puzzle/bigmap/BigMapCommands.h"

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/Reach.h"
#include "engine/script/Pilot.h"
#include "modes/level/LevelCommands.h"
#include "modes/puzzle/bigmap/BigMapMode.h"
#include "modes/puzzle/bigmap/BigMapViews.h"
#include "modes/puzzle/bigmap/FindObjScrollRect.h"
#include "modes/puzzle/bigmap/UIBigMapModeWindow.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "shell/guides/EndGuide.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

// The nearest goal first. The map does not end by itself, so the last tap is on Next.
void Solve(Pilot& pilot) {
    const Ref map = UICenterMasterManager::I().GetGameWindowScript<UIBigMapModeWindow>(WindowID_BigMapMode);
    // A guide would take the taps.
    EndGuide();
    const auto distance = [](const BigMapClip* clip) { return clip->GetCenterWorldPosition().Length(); };
    while (pilot.RunUntil([&map] { return map->IsAtRest(); }) && !map->OpenClips().empty())
        FindOnBigMap(pilot, *std::ranges::min(map->OpenClips(), {}, distance));
    pilot.Tap("UIBigMapModeWindow/nextButton");
}

} // namespace

void FindOnBigMap(Pilot& pilot, const BigMapClip& goal) {
    constexpr int mostDrags = 30;
    constexpr float longestDrag = 500;
    Node& view = goal.GetNode().GetAbove<FindObjScrollRect>()->Viewport();
    for (int drags = 0; drags < mostDrags && !TapReaches(Pilot::MiddlePixel(goal.GetNode()), goal.GetNode()); ++drags) {
        const Vec2 way = -view.ToLocal(goal.GetCenterWorldPosition());
        pilot.Drag(view, way * (longestDrag / std::max(way.Length(), longestDrag)));
    }
    pilot.TapAt(Pilot::MiddlePixel(goal.GetNode()));
    if (!goal.trigger.found)
        throw std::runtime_error(Concat("the ", goal.goalName, " with the id ", goal.id, " cannot be tapped"));
}

void RegisterBigMapCommands() {
    RegisterScriptedMode(ScriptedMode::Of(bigMapMode, Solve));
}

} // namespace vistrel
