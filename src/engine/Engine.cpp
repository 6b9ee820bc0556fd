#include "engine/Engine.h"

#include "engine/audio/SoundDevice.h"
#include "engine/base/MainThread.h"
#include "engine/base/Palette.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/base/Workers.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/dev/DeveloperKeys.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/io/Resources.h"
#include "engine/motion/Transitions.h"
#include "engine/motion/Tween.h"
#include "engine/scene/NodePlace.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/BoxCollider.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/ImageMask.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/SpriteEffects.h"
#include "engine/ui/TextField.h"
#include "engine/video/VideoPlayer.h"

#include <chrono>
#include <csignal>
#include <filesystem>
#include <malloc.h>
#include <pwd.h>
#include <unistd.h>

namespace vistrel {
namespace {

Engine* current = nullptr;

std::string HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home)
        return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : ".";
}

std::string UserDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return Concat(data, "/vistrel");
    return HomeFolder() + "/.local/share/vistrel";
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

// Left alone, the C library moves ever larger blocks into its heap, where a level's pictures stay after it has ended.
void ReturnLargeBlocksAtOnce() {
    constexpr int largeBlock = 2 << 20; // more than what a driver takes and frees in every frame
    mallopt(M_MMAP_THRESHOLD, largeBlock);
    mallopt(M_TRIM_THRESHOLD, 4 * largeBlock);
    mallopt(M_ARENA_MAX, 2); // the workers share one, which saves some megabytes at the start
}

void ReadPalette() {
    const Json colors = Json::ParseOrLog(Resources::I().Read("Palette").value_or("{}"), "Palette");
    for (const auto& [name, color] : colors.Entries())
        Palette::I().colors[name] = FromJson<Color>(color);
}

void RegisterComponents() {
    Templates& templates = Templates::I();
    templates.Register<Canvas>("Canvas");
    templates.Register<SafeArea>("SafeArea");
    templates.Register<WidePlace>("WidePlace");
    templates.Register<CanvasGroup>("CanvasGroup");
    templates.Register<Image>("Image");
    templates.Register<RectClip>("RectClip");
    templates.Register<ImageMask>("ImageMask");
    templates.Register<Camera>("Camera");
    templates.Register<SpriteRenderer>("SpriteRenderer");
    templates.Register<RadialSprite>("RadialSprite");
    templates.Register<LightSweep>("LightSweep");
    templates.Register<BoxCollider>("BoxCollider");
    templates.Register<Skeleton>("Skeleton");
    templates.Register<Label>("Label");
    templates.Register<TextField>("TextField");
    templates.Register<VideoPlayer>("VideoPlayer");
    templates.Register<Button>("Button");
    templates.Register<Toggle>("Toggle");
    templates.Register<Slider>("Slider");
    templates.Register<ScrollView>("ScrollView");
    templates.Register<SizeFitter>("SizeFitter");
    templates.Register<HeightFitter>("HeightFitter");
    templates.Register<HorizontalLayout>("HorizontalLayout");
    templates.Register<VerticalLayout>("VerticalLayout");
    templates.Register<GridLayout>("GridLayout");
}

// When the display goes, Xlib ends the process by exit(), wherever the game is. That would take the libraries from
// under the threads that still run. What is registered last runs first, so this must come after the graphics drivers.
void SaveAndEnd() {
    if (!SaveStore::Exists())
        return; // the engine has ended before
    SaveStore::I().Flush();
    std::_Exit(1);
}

void OpenWindow(const EngineOptions& options) {
    // A write to a display that has gone raises it. If it were ignored instead, so it would be in the programs that the
    // game starts.
    std::signal(SIGPIPE, [](int) {});
    for (const std::string& atlas : options.firstAtlases)
        Atlas::Preload(atlas);
    Display::Replace(std::make_unique<Display>(options.title, options.pixelSize)).SetIcon(options.icon);
    Renderer::I();
    [[maybe_unused]] static const int isRegistered = std::atexit(SaveAndEnd);
    Workers::I().WaitUntilIdle();
    MainThread::RunPosted();
}

void ShowFrame() {
    if (Display::I().TakeDamage())
        Renderer::I().ForgetScreen();
    const bool isMinimized = Display::I().IsMinimized();
    SoundDevice::I().Mute(isMinimized);
    if (!Engine::I().SkipsDrawing() && !isMinimized && Renderer::I().DrawScene())
        Renderer::I().Present();
    Display::I().Pace(Engine::frameSeconds);
}

} // namespace

Engine::Engine(const EngineOptions& options) : headless(options.headless) {
    current = this;
    ReturnLargeBlocksAtOnce();
    SetUpFolders(options);
    Time::SetScale(options.speed);
    if (options.seed)
        Random::Seed(*options.seed);
    Screen::I().pixelSize = options.pixelSize.value_or(Screen::designSize);
    ReadPalette();
    Resources::I().onReload.Add(Owner::None(), ReadPalette);
    RegisterComponents();
    try {
        dataLock = std::make_unique<FolderLock>(Folders::I().data);
        SaveStore::I().waitsForDisk = headless;
        if (!headless)
            OpenWindow(options);
    } catch (...) {
        Singles::DropAll();
        current = nullptr;
        throw;
    }
}

Engine::~Engine() {
    {
        // First all that may still call into the single instances.
        const SaveStore::Batch batch;
        Routines::I().StopAll();
        Scene::I().Clear();
        Routines::I().StopAll();
        Tweens::I().Clear();
    }
    Singles::DropAll();
    MainThread::DropPosted();
    Singles::DropAll();
    current = nullptr;
}

Engine& Engine::I() {
    return *current;
}

bool Engine::SkipsDrawing() const {
    constexpr double settlingSeconds = 1; // a list may still roll
    const bool isSettled = std::min(Input::I().IdleSeconds(), Transitions::I().IdleSeconds()) > settlingSeconds;
    return Time::Frame() % 2 == 1 && (quality == Quality::Low || (quality == Quality::Standard && isSettled));
}

void Engine::Frame(float seconds) {
    Step(seconds);
    if (!headless)
        ShowFrame();
}

void Engine::Step(float seconds) {
    const SaveStore::Batch batch;
    if (headless && Workers::Exists())
        Workers::I().WaitUntilIdle();
    if (!headless && !Display::I().PumpEvents())
        Quit();
    Time::I().Advance(seconds);
    MainThread::RunPosted();
    Input::I().Dispatch();
    DeveloperKeys::I().Step();
    Scene::I().Update();
    Scene::I().LateUpdate();
    Routines::I().Step();
    Tweens::I().Step();
    Layouts::I().Step();
    Scene::I().DestroyDoomed();
}

void Engine::Run() {
    // After a stall the game goes on where it was, and does not leap.
    constexpr float longestFrameSeconds = 0.1f;
    for (auto last = std::chrono::steady_clock::now(); !quitting;) {
        const auto now = std::chrono::steady_clock::now();
        const std::chrono::duration<float> passed = now - std::exchange(last, now);
        Frame(headless ? frameSeconds : std::min(passed.count(), longestFrameSeconds));
    }
}

} // namespace vistrel
