#include "modes/challenge/ChallengeCommands.h"

#include "core/config/LevelStore.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/Reach.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/challenge/endless/InfiniteGameWindow.h"
#include "modes/challenge/endless/SpawnItem.h"
#include "modes/challenge/race/PVPAIHelper.h"
#include "modes/challenge/race/UIPVPDifferentModeWindow.h"
#include "modes/challenge/timed/LimitTimeWindow.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

using Text = const std::string&;

template <class Window> Window* Shown() {
    return dynamic_cast<Window*>(GameCenterController::I().InGameWindow.Get());
}

template <class Window> Window* InPlay() {
    Window* level = Shown<Window>();
    return level && level->IsInGame() ? level : nullptr;
}

bool TapIfInReach(Pilot& pilot, const ItemBase& item) {
    const Vec2 pixel = Pilot::MiddlePixel(item.GetRaycastRect());
    if (FrontAt(pixel) != &item.GetRaycastRect())
        return false;
    pilot.TapAt(pixel);
    return true;
}

// Taps a guide on where its mask takes the tap.
void PassGuide(Pilot& pilot) {
    const Vec2 middle = Screen::I().pixelSize / 2;
    if (const Node* guide = Pilot::Find("UITutorialWindow"); guide && TapReaches(middle, *guide))
        pilot.TapAt(middle);
}

// `tryFind` says whether it has made one.
void Repeat(Pilot& pilot, int count, const std::function<bool()>& tryFind) {
    constexpr double secondsBetweenTries = 0.25;
    constexpr double patience = 40; // the belt, the guides and the windows between rounds take their time
    for (double end = Time::UnscaledNow() + patience; count > 0;) {
        if (tryFind()) {
            end = Time::UnscaledNow() + patience;
            if (--count == 0)
                break;
        } else if (Time::UnscaledNow() > end) {
            throw std::runtime_error("no target can be reached");
        } else {
            PassGuide(pilot);
        }
        pilot.Wait(secondsBetweenTries);
    }
}

// Drags the board towards the nearest wanted thing when that is out of reach.
bool TryEndlessFind(Pilot& pilot, const InfiniteGameWindow& level) {
    const SpawnItem* nearest = nullptr;
    const auto offset = [](const SpawnItem* item) { return item->GetCenterWorldPosition().x / Screen::worldPerUnit; };
    for (const SpawnItem* item : level.Items()) {
        if (!level.IsWanted(*item) || item->GetNode().Scale().x != 1)
            continue;
        if ((level.IsInGame() || Pilot::Find("GlassToolShowingItem")) && TapIfInReach(pilot, *item))
            return true;
        if (!nearest || std::abs(offset(item)) < std::abs(offset(nearest)))
            nearest = item;
    }
    constexpr float longestDrag = 480;
    if (nearest && level.IsInGame() && !level.HasMarkedItem())
        pilot.Drag(*level.GetNode().Field("MainContainer"),
                   {std::clamp(-offset(nearest), -longestDrag, longestDrag), 0});
    return false;
}

void SolveEndlessLevel(Pilot& pilot) {
    const Ref<InfiniteGameWindow> level = Shown<InfiniteGameWindow>();
    for (const int index = level->LevelIndex(); level->LevelIndex() == index;)
        FindEndlessThings(pilot, 1);
}

void SolveRace(Pilot& pilot) {
    const auto isDecided = [] { return PVPAIHelper::I().activedAIPersons.size() < 2; };
    constexpr double flightSeconds = 1.5;
    do
        FindRaceDifferences(pilot, 1);
    while (!pilot.RunUntil(isDecided, flightSeconds));
}

void Open(WindowID id) {
    if (GameCenterController::I().InGameWindow)
        GameCenterController::I().ReturnToMenuWindow();
    UICenterMasterManager::I().ShowWindow(id);
}

void OpenTimed(Text asset) {
    const auto level = std::ranges::find(timedLevels, asset, &TimedLevel::assetName);
    if (level == std::end(timedLevels))
        throw std::runtime_error(Concat("there is no timed level \"", asset, "\""));
    Open(level->window);
}

void OpenRace(Text level) {
    PVPAIHelper::SetLevelID(Script::Integer(level));
    Open(WindowID_PVPDifferentMode);
}

} // namespace

void FindTimedTargets(Pilot& pilot, int count) {
    Repeat(pilot, count, [&pilot] {
        const LimitTimeWindow* level = InPlay<LimitTimeWindow>();
        return level && std::ranges::any_of(level->Clips(), [&](const SpriteClip* clip) {
                   // A shell may shut under the finger.
                   return !clip->completed && level->CanBeTaken(*clip) && TapIfInReach(pilot, *clip) && clip->completed;
               });
    });
}

void FindEndlessThings(Pilot& pilot, int count) {
    Repeat(pilot, count, [&pilot] {
        const InfiniteGameWindow* level = Shown<InfiniteGameWindow>();
        return level && TryEndlessFind(pilot, *level);
    });
}

void FindRaceDifferences(Pilot& pilot, int count) {
    Repeat(pilot, count, [&pilot] {
        const UIPVPDifferentModeWindow* race = InPlay<UIPVPDifferentModeWindow>();
        return race && !Pilot::Find("ErrorItem") && std::ranges::any_of(race->Targets(), [&](const SpriteClip* target) {
                   return !target->completed && TapIfInReach(pilot, *target);
               });
    });
}

void RegisterChallengeCommands() {
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.modes["timed"] = {OpenTimed, InPlay<LimitTimeWindow>,
                            [](Pilot& pilot) { FindTimedTargets(pilot, LimitTimeWindow::findCount); }};
    // Its first run begins with a guide, which solving passes.
    words.modes["endless"] = {[](Text) { Open(WindowID_FifthMode); }, Shown<InfiniteGameWindow>, SolveEndlessLevel};
    words.modes["race"] = {OpenRace, InPlay<UIPVPDifferentModeWindow>, SolveRace};
    words.values["timed.stars"] = {[](Text asset) {
        const auto record = LevelStore::I().GetWebLevelInfo_LimitTimeForName(asset);
        return Concat(record ? record->starCount : 0);
    }};
}

} // namespace vistrel::challenge
