#include "engine/Engine.h"

#include "engine/base/MainThread.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/base/Workers.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"

#include <filesystem>

namespace vistrel {
namespace {

Engine* current = nullptr;

std::string UserDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return Concat(data, "/vistrel");
    const char* home = std::getenv("HOME");
    return Concat(home ? home : ".", "/.local/share/vistrel");
}

void SetUpFolders(const EngineOptions& options) {
    Folders& folders = Folders::I();
    folders.program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    folders.content = options.contentFolder.empty()
                          ? std::filesystem::path(folders.program).replace_filename("content").string()
                          : options.contentFolder;
    folders.data = std::filesystem::absolute(options.dataFolder.empty() ? UserDataFolder() : options.dataFolder);
    folders.cache = folders.data + "/cache";
    files::MakeFolder(folders.cache);
}

void RegisterComponents() {
    Templates& templates = Templates::I();
    templates.Register<Label>("Label");
    templates.Register<TextField>("TextField");
    templates.Register<Button>("Button");
    templates.Register<Toggle>("Toggle");
    templates.Register<Slider>("Slider");
    templates.Register<ScrollView>("ScrollView");
    templates.Register<SizeFitter>("SizeFitter");
    templates.Register<HorizontalLayout>("HorizontalLayout");
    templates.Register<VerticalLayout>("VerticalLayout");
    templates.Register<GridLayout>("GridLayout");
}

} // namespace

Engine::Engine(const EngineOptions& options) : headless(options.headless) {
    current = this;
    SetUpFolders(options);
    Time::SetScale(options.speed);
    if (options.seed)
        Random::Seed(*options.seed);
    Screen::I().pixelSize = options.pixelSize.value_or(Screen::designSize);
    RegisterComponents();
}

Engine::~Engine() {
    // First all that may still call into the single instances.
    Routines::I().StopAll();
    Scene::I().Clear();
    Routines::I().StopAll();
    Tweens::I().Clear();
    Singles::DropAll();
    MainThread::DropPosted();
    Singles::DropAll();
    current = nullptr;
}

Engine& Engine::I() {
    return *current;
}

void Engine::Frame(float seconds) {
    if (headless && Workers::Exists())
        Workers::I().WaitUntilIdle();
    Time::I().Advance(seconds);
    MainThread::RunPosted();
    Scene::I().Update();
    Scene::I().LateUpdate();
    Routines::I().Step();
    Tweens::I().Step();
    Layouts::I().Step();
    Scene::I().DestroyDoomed();
    if (Preferences::Exists())
        Preferences::I().Save();
}

void Engine::Run() {
    while (!quitting)
        Frame();
}

} // namespace vistrel
