/*
 * Adds the game's commands to a Script by giving Define a name, a number of words and a handler
 * for each. A command that cannot be carried out throws a runtime_error. Language and prompts are
 * settings of the running game, so the script also keeps them in members, and restart applies them
 * to the new one.
 */
#include "app/devtools/GameScript.h"

#include "app/devtools/PromptWatch.h"
#include "app/devtools/WayHome.h"
#include "core/base/Events.h"
#include "engine/data/Settings.h"
#include "engine/scene/Scene.h"
#include "host/text/I18n.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {
namespace {

void SwitchLanguage(const std::string& code) {
    for (const SystemLanguageExtend* language : SystemLanguageExtend::All())
        if (language->tag == code && I18n::I().Offers(*language)) {
            I18n::I().SetCurrentLanguageExtend(*language);
            return LanguageChangeEvent::Trigger("language");
        }
    throw std::runtime_error(Concat("the game does not speak \"", code, "\""));
}

void AllowPrompts() {
    Settings::I().Override("popups.unasked", true);
    Scene::Root().GetOrAdd<PromptWatch>();
}

} // namespace

GameScript::GameScript(std::string shotFolder, Restart restart) : Script(std::move(shotFolder)) {
    Define("restart", 0, [this, restart = std::move(restart)](const Words&) {
        // The order matters: the prompts are allowed before the wait, so the PromptWatch is there
        // for the frames that it runs, and the language is switched only when the start is over.
        restart(hostScript);
        if (hasPrompts)
            AllowPrompts();
        WaitForStart();
        if (!language.empty())
            SwitchLanguage(language);
    });
    Define("home", 0, [this](const Words&) {
        if (!FindWayHome(pilot))
            throw std::runtime_error("there is no way to the menu");
    });
    Define("prompts", 0, [this](const Words&) {
        hasPrompts = true;
        AllowPrompts();
    });
    Define("dismiss", 0, [this](const Words&) { PromptWatch::Dismiss(pilot); });
    Define("host", 1, [this](const Words& w) { hostScript = folder / w[0]; });
    // The code is stored first, which is what lets restart switch the new game to it.
    Define("language", 1, [this](const Words& w) { SwitchLanguage(language = w[0]); });
    Define("window", 1, [](const Words& w) {
        if (!OpenSampleWindow(w[0]))
            throw std::runtime_error(Concat("the window \"", w[0], "\" cannot be opened"));
    });
}

void GameScript::WaitForStart() {
    if (!pilot.RunUntil([] { return GameCenterController::I().StartGameOver; }, pilot.patience))
        throw std::runtime_error("the game did not start");
}

} // namespace vistrel
