#include "core/base/StringExtension.h"
#include "core/config/PlayerStore.h"
#include "engine/draw/Screen.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/cases/RegisterCases.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "modes/cases/module/PrefsData.h"
#include "modes/cases/play/DetectiveGame.h"
#include "modes/cases/play/GameMain.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel::cases {
namespace {

using Text = const std::string&;

void Open(Text asset) {
    const std::vector<int>& list = BuildConfig::Data::I().ResList;
    const auto entry = std::ranges::find(list, ParseInt(StringExtension::Head(asset)).value_or(-1));
    if (entry == list.end())
        throw std::runtime_error(Concat("there is no case \"", asset, "\""));
    if (GameMain* screen = GameMain::Find())
        screen->BackGame();
    if (GameCenterController::I().InGameWindow)
        GameCenterController::I().ReturnToMenuWindow();
    PlayerStore::I().props.unlockDetective = true;
    Bridge::ReturnToMenu();
    GameMain::OpenGame(static_cast<int>(entry - list.begin()));
}

// Reads on through the story and the truths. Null once the case is solved.
GameMain* NextDoubt(Pilot& pilot) {
    const auto text = [] {
        return Pilot::Find("story_dialog") ? Pilot::Find("story_dialog") : Pilot::Find("turly_dialog");
    };
    const auto isAsking = [] { return GameMain::Find() && GameMain::Find()->TakesTaps(); };
    while (pilot.RunUntil([&] { return text() || isAsking() || Pilot::Find("over_dialog"); }, pilot.patience)) {
        if (!text())
            return isAsking() ? GameMain::Find() : nullptr;
        const std::string dialog = text()->name;
        pilot.Tap(dialog + "/Continue");
        pilot.WaitUntilGone(dialog);
    }
    throw std::runtime_error("no case asks for an answer");
}

// False when there is no doubt left.
bool Answer(Pilot& pilot) {
    const GameMain* screen = NextDoubt(pilot);
    if (!screen)
        return false;
    pilot.TapAt(Screen::I().ToPixel(screen->Scene().GetTargetPos(screen->CurrentDoubt())));
    pilot.WaitFor("turly_dialog");
    return true;
}

void Miss(Pilot& pilot) {
    if (const GameMain* screen = NextDoubt(pilot)) {
        const Rect picture = screen->Scene().GetNode().WorldBounds();
        for (const Vec2 share : {Vec2{0.1f, 0.1f}, Vec2{0.9f, 0.1f}, Vec2{0.9f, 0.9f}})
            if (const Vec2 point = picture.min + picture.Size() * share;
                !screen->Scene().IsClickTarget(point, screen->CurrentDoubt()))
                return pilot.TapAt(Screen::I().ToPixel(point));
    }
    throw std::runtime_error("there is nothing to miss");
}

void Solve(Pilot& pilot) {
    while (Answer(pilot)) {
    }
}

std::string CountPassed(Text) {
    int count = 0;
    for (int level = 0; level < std::ssize(BuildConfig::Data::I().ResList); ++level)
        count += PrefsData::IsLevelPass(level);
    return Concat(count);
}

void PassFirst(Text, Text number) {
    const int count = std::min(Script::Integer(number), static_cast<int>(BuildConfig::Data::I().ResList.size()));
    for (int level = 0; level < count; ++level)
        PrefsData::UpLevelPass(level, true);
    PrefsData::UpCurLevel(count);
}

} // namespace

void RegisterCaseCommands() {
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.modes["cases"] = {Open, [] { return GameMain::Find() != nullptr; }, Solve};
    words.commands["answer"] = {0, [](Pilot& pilot, const Script::Words&) { Answer(pilot); }};
    words.commands["miss"] = {0, [](Pilot& pilot, const Script::Words&) { Miss(pilot); }};
    words.values["cases.passed"] = {CountPassed, PassFirst};
    words.values["cases.hearts"] = {[](Text) { return Concat(PrefsData::GetGlobalHeart()); }};
}

} // namespace vistrel::cases
