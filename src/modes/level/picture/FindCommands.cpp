#include "modes/level/picture/FindCommands.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/Reach.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/level/picture/PictureGameWindow.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBarGameWindow.h"
#include "modes/level/views/ShowingItem_FindObj.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel {
namespace {

PictureGameWindow* LevelInPlay() {
    auto* level = dynamic_cast<PictureGameWindow*>(GameCenterController::I().InGameWindow.Get());
    return level && level->IsInGame() ? level : nullptr;
}

PictureGameWindow& WaitForLevel(Pilot& pilot) {
    if (!pilot.RunUntil(LevelInPlay, pilot.patience))
        throw std::runtime_error("no level came into play");
    return *LevelInPlay();
}

int OpenTargets(const PictureGameWindow& level) {
    return static_cast<int>(level.Targets().size()) - level.FoundCount();
}

// Where a tap would now be a find.
std::optional<Vec2> PixelOfOpenTarget(const PictureGameWindow& level) {
    if (level.View().IsGliding() || Pilot::Find("ErrorItem"))
        return {};
    for (const SpriteClip* target : level.Targets()) {
        const Vec2 pixel = Pilot::MiddlePixel(target->GetRaycastRect());
        if (const Node* hit = target->completed ? nullptr : FrontAt(pixel); hit && hit->tag == SpriteClip::tapAreaTag)
            return pixel;
    }
    return {};
}

// Taps a guide on, zooms out, or drags an open target out from under a bar or a button.
void ClearTheWay(Pilot& pilot, PictureGameWindow& level) {
    PictureView& view = level.View();
    constexpr double secondsBetweenTries = 0.25;
    const Vec2 middle = Pilot::MiddlePixel(view.GetNode());
    const Node* hit = FrontAt(middle);
    if (const Node* guide = Pilot::Find("UITutorialWindow"); guide && hit && hit->IsWithin(*guide))
        pilot.TapAt(middle);
    else if (hit && hit->IsWithin(view.GetNode()) && view.Zoom() > 1.01f && !view.IsGliding())
        pilot.Pinch(view.GetNode(), 1 / PictureView::findTargetScale);
    else if (hit && hit->IsWithin(view.GetNode()) && !view.IsGliding() && !Pilot::Find("ErrorItem")) {
        const auto open = std::ranges::find(level.Targets(), false, &SpriteClip::completed);
        pilot.Drag(view.GetNode(), view.GetNode().ToLocal((*open)->GetCenterWorldPosition()) * -0.4f);
    }
    pilot.Wait(secondsBetweenTries);
}

void FindTarget(Pilot& pilot) {
    for (const double end = Time::UnscaledNow() + pilot.patience; Time::UnscaledNow() < end;) {
        const Ref<PictureGameWindow> level = WaitForLevel(pilot);
        const int open = OpenTargets(*level);
        if (open == 0)
            throw std::runtime_error("nothing is left to find");
        if (const std::optional<Vec2> pixel = PixelOfOpenTarget(*level)) {
            pilot.TapAt(*pixel);
            if (OpenTargets(*level) == open)
                throw std::runtime_error("a tap on a target found nothing");
            return;
        }
        ClearTheWay(pilot, *level);
    }
    throw std::runtime_error("no target can be reached");
}

} // namespace

void FindTargets(Pilot& pilot, int count) {
    constexpr double secondsBetweenFinds = 0.3;
    WaitForLevel(pilot);
    for (int i = 0; i < count; ++i) {
        if (i > 0)
            pilot.Wait(secondsBetweenFinds);
        FindTarget(pilot);
    }
}

void FindAllTargets(Pilot& pilot) {
    FindTargets(pilot, OpenTargets(WaitForLevel(pilot)));
}

void AskForHint(Pilot& pilot) {
    PictureGameWindow& level = WaitForLevel(pilot);
    auto* listed = dynamic_cast<TargetBarGameWindow*>(&level);
    const SpriteClip* target = level.FindOneItem();
    if (!listed || !target || Pilot::Find("glassBtn"))
        return pilot.Tap("glassBtn");
    Node& entry = listed->GetShowingItemForID(target->id)->GetNode();
    pilot.ScrollTo(entry);
    pilot.Tap(entry);
    pilot.Tap("tipBtn");
}

void RegisterFindCommands() {
    ScriptVocabulary::I().commands["hint"] = {0, [](Pilot& pilot, const Script::Words&) { AskForHint(pilot); }};
    const auto find = [](Pilot& pilot, const Script::Words& words) {
        if (words[0] == "all")
            FindAllTargets(pilot);
        else if (const std::optional<int> count = ParseInt(words[0]))
            FindTargets(pilot, *count);
        else
            throw std::runtime_error("it takes a number, or \"all\"");
    };
    ScriptVocabulary::I().commands["find"] = {1, find};
}

} // namespace vistrel
