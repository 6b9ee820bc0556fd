#include "engine/draw/Display.h"

#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Device.h"
#include "engine/input/Input.h"

#include <SDL.h>
#include <chrono>
#include <dlfcn.h>
#include <link.h>
#include <thread>

namespace vistrel {
namespace {

constexpr float desktopShare = 0.9f;
constexpr int smallestSide = 200;

constexpr std::pair<SDL_Keycode, Key> keyCodes[] = {
    {SDLK_ESCAPE, Key::Back},
    {SDLK_AC_BACK, Key::Back},
    {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter},
    {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},
    {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right},
    {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},
    {SDLK_F1, Key::F1},
    {SDLK_F2, Key::F2},
    {SDLK_F3, Key::F3},
    {SDLK_F4, Key::F4},
    {SDLK_F5, Key::F5},
    {SDLK_F6, Key::F6},
    {SDLK_F7, Key::F7},
    {SDLK_F8, Key::F8},
    {SDLK_F11, Key::F11},
    {SDLK_F12, Key::F12},
};

// A shortcut is meant by its letter, or by the letter's usual place where the layout writes Greek or Russian.
SDL_Keycode LatinLetter(const SDL_Keysym& pressed) {
    const bool isForeign =
        pressed.sym > SDLK_z && pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    return isForeign ? SDLK_a + (pressed.scancode - SDL_SCANCODE_A) : pressed.sym;
}

MouseFingers::Keys FingerKeys() {
    const Uint8* isDown = SDL_GetKeyboardState(nullptr);
    const SDL_Scancode letterM = SDL_GetScancodeFromKey(SDLK_m);
    MouseFingers::Keys keys{.mirrorsScreen = (SDL_GetModState() & KMOD_CTRL) != 0,
                            .mirrorsHere = isDown[letterM == SDL_SCANCODE_UNKNOWN ? SDL_SCANCODE_M : letterM] != 0,
                            .leavesFingers = (SDL_GetModState() & KMOD_SHIFT) != 0};
    for (int count = 2; count <= 5; ++count)
        if (isDown[SDL_SCANCODE_1 + count - 1])
            keys.sideBySide = count;
    return keys;
}

constexpr std::pair<SDL_Keycode, Key> controlKeyCodes[] = {
    {SDLK_v, Key::Paste}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_a, Key::SelectAll}};

bool Repeats(Key key) {
    return key == Key::Backspace || key == Key::Delete || key == Key::Left || key == Key::Right;
}

[[noreturn]] void Fail(const std::string& line) {
    SDL_Quit();
    throw std::runtime_error(line);
}

// Without a display SDL falls back on drivers that show nothing.
bool StartRealDriver() {
    if (SDL_GetHint(SDL_HINT_VIDEODRIVER))
        return SDL_Init(SDL_INIT_VIDEO) == 0;
    if ((!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) || SDL_Init(SDL_INIT_VIDEO) != 0)
        return false;
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

// Graphics drivers keep memory in their globals, which is lost each time SDL unloads them. Kept loaded they leak
// nothing, and the next engine of the process starts sooner.
void KeepDriversLoaded() {
    std::vector<std::string> paths;
    const auto note = [](dl_phdr_info* library, size_t, void* list) {
        static_cast<std::vector<std::string>*>(list)->emplace_back(library->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(note, &paths);
    for (const std::string& path : paths)
        if (path.find("GL") != path.npos || path.find("_dri") != path.npos || path.find("gallium") != path.npos)
            dlopen(path.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

// How the player left the window. It belongs to the machine, so no logout erases it and no cloud save carries it.
struct LastWindow {
    int width = 0;
    int height = 0;
    bool maximised = false;
    bool fullScreen = false;

    static std::string Path() { return Folders::I().data + "/window.json"; }

    template <class F> friend void Describe(F& f, LastWindow& r) {
        f("width", r.width);
        f("height", r.height);
        f("maximised", r.maximised);
        f("fullScreen", r.fullScreen);
    }
};

LastWindow ReadLastWindow() {
    const std::optional<std::string> text = files::Read(LastWindow::Path());
    return text ? FromJson<LastWindow>(Json::ParseOrLog(*text, LastWindow::Path())) : LastWindow{};
}

// The desktop may have become smaller since.
Vec2 SizeForDesktop(const LastWindow& last) {
    SDL_Rect usable;
    if (SDL_GetDisplayUsableBounds(0, &usable) != 0)
        return Screen::designSize / 2;
    const auto side = [](int lastSide, int room) {
        return std::floor(lastSide >= smallestSide ? std::min(lastSide, room) : room * desktopShare);
    };
    return {side(last.width, usable.w), side(last.height, usable.h)};
}

} // namespace

Display::Display() {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (SDL_Init(SDL_INIT_VIDEO) != 0)
        Fail(Concat("Nothing can be drawn off the screen: ", SDL_GetError()));
    Open({}, {1, 1}, SDL_WINDOW_HIDDEN);
}

Display::Display(const std::string& title, std::optional<Vec2> pixelSize) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    if (!StartRealDriver())
        Fail("There is no display to open a window on; --headless plays without one.");
    if (pixelSize) {
        Open(title, *pixelSize, SDL_WINDOW_RESIZABLE);
    } else {
        const LastWindow last = ReadLastWindow();
        plainSize = SizeForDesktop(last);
        Open(title, *plainSize,
             SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (last.maximised ? SDL_WINDOW_MAXIMIZED : 0) |
                 (last.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0));
    }
    SDL_SetWindowMinimumSize(window, smallestSide, smallestSide);
    SDL_StopTextInput(); // or an input method would take the game's keys
    SDL_GetDisplayDPI(0, &Screen::I().dpi, nullptr, nullptr);
    Measure();
}

Display::~Display() {
    if (plainSize)
        Remember();
    KeepDriversLoaded();
    SDL_DestroyWindow(window);
    SDL_Quit();
}

void Display::Open(const std::string& title, Vec2 size, uint32_t flags) {
    const auto open = [&] {
        window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                  static_cast<int>(size.x), static_cast<int>(size.y), flags | SDL_WINDOW_OPENGL);
        return window != nullptr;
    };
    // Some X servers have EGL only, which SDL takes when it starts or not at all.
    const auto startWithEgl = [] {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    };
    if (!open() && !(startWithEgl() && open()))
        Fail(Concat("No window with OpenGL could be opened: ", SDL_GetError()));
}

// On X11 a window has its new size shortly before it counts as maximised, so only a size that lasts is its own.
void Display::NotePlainSize() {
    constexpr double lastingSeconds = 1;
    const Vec2 size = WindowSize();
    const bool isPlain = !(SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN));
    if (std::exchange(lastSize, size) != size || !isPlain)
        sizeTime = Time::UnscaledNow();
    else if (Time::UnscaledNow() > sizeTime + lastingSeconds)
        plainSize = size;
}

void Display::Remember() const {
    const Uint32 flags = SDL_GetWindowFlags(window);
    const bool maximised = flags & SDL_WINDOW_MAXIMIZED;
    const bool fullScreen = flags & SDL_WINDOW_FULLSCREEN;
    const Vec2 size = maximised || fullScreen ? *plainSize : WindowSize();
    const LastWindow last{static_cast<int>(size.x), static_cast<int>(size.y), maximised, fullScreen};
    files::Replace(LastWindow::Path(), ToJson(last).Dump());
}

void Display::SetIcon(std::string_view spritePath) {
    const SpritePtr sprite = Sprite::Load(spritePath);
    if (!sprite || sprite->texture->Source().rgba.empty())
        return;
    const Pixels& page = sprite->texture->Source();
    const auto corner = static_cast<size_t>(sprite->area.min.y) * page.width + static_cast<size_t>(sprite->area.min.x);
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<uint8_t*>(&page.rgba[corner * 4]), static_cast<int>(sprite->Size().x),
        static_cast<int>(sprite->Size().y), 32, page.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

void Display::Measure() {
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    if (width > 0 && height > 0)
        Screen::I().pixelSize = {static_cast<float>(width), static_cast<float>(height)};
}

bool Display::PumpEvents() {
    bool open = true;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
        case SDL_QUIT:
            open = false;
            break;
        case SDL_WINDOWEVENT:
            isDamaged = true;
            Screen::I().isMinimized = SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED;
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED || event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                SetFocus(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
        case SDL_MOUSEMOTION:
        case SDL_MOUSEWHEEL:
            HandleMouse(event);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERUP:
        case SDL_FINGERMOTION:
            HandleFinger(event);
            break;
        case SDL_KEYDOWN:
            HandleKey(event);
            break;
        case SDL_TEXTEDITING:
            Input::I().FeedComposition(event.edit.text);
            break;
        case SDL_TEXTINPUT:
            // Foreign layouts also write the letter of a shortcut. What was being put together is meant as text.
            if (!(SDL_GetModState() & KMOD_CTRL) || !Input::I().Composition().empty())
                Input::I().FeedText(event.text.text);
            break;
        }
    }
    mouse.SetKeys(FingerKeys());
    Measure();
    if (plainSize)
        NotePlainSize();
    Device::I().neverSleep ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    return open;
}

Vec2 Display::WindowSize() const {
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

Vec2 Display::ToPixel(int windowX, int windowY) const {
    const Vec2 size = WindowSize();
    return Vec2{(windowX + 0.5f) / size.x, 1 - (windowY + 0.5f) / size.y} * Screen::I().pixelSize;
}

void Display::HandleMouse(const SDL_Event& event) {
    mouse.SetKeys(FingerKeys());
    if (event.type == SDL_MOUSEWHEEL)
        Input::I().FeedWheel(ToPixel(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY);
    else if (event.type == SDL_MOUSEMOTION)
        mouse.Move(ToPixel(event.motion.x, event.motion.y));
    else if (event.button.button == SDL_BUTTON_LEFT && event.type == SDL_MOUSEBUTTONDOWN)
        mouse.Press(ToPixel(event.button.x, event.button.y));
    else if (event.button.button == SDL_BUTTON_LEFT)
        mouse.Release(ToPixel(event.button.x, event.button.y));
}

void Display::HandleFinger(const SDL_Event& event) {
    const bool isNew = event.type == SDL_FINGERDOWN;
    const auto slot = std::ranges::find(fingerIds, isNew ? std::nullopt : std::optional(event.tfinger.fingerId));
    if (slot == std::end(fingerIds) || SDL_GetTouchDeviceType(event.tfinger.touchId) != SDL_TOUCH_DEVICE_DIRECT)
        return;
    const int finger = static_cast<int>(slot - fingerIds);
    const Vec2 pixel = Vec2{event.tfinger.x, 1 - event.tfinger.y} * Screen::I().pixelSize;
    if (isNew) {
        *slot = event.tfinger.fingerId;
        Input::I().FeedPress(finger, pixel);
    } else if (event.type == SDL_FINGERUP) {
        slot->reset();
        Input::I().FeedRelease(finger, pixel);
    } else {
        Input::I().FeedMove(finger, pixel);
    }
}

void Display::HandleKey(const SDL_Event& event) {
    const SDL_Keysym& pressed = event.key.keysym;
    for (const auto& [code, key] : controlKeyCodes)
        if (code == LatinLetter(pressed) && (pressed.mod & (KMOD_CTRL | KMOD_GUI)))
            Input::I().FeedKey(key);
    if (pressed.mod & KMOD_SHIFT)
        Input::I().FeedKey(Key::Shift);
    if (pressed.sym == SDLK_F11 && !event.key.repeat)
        ToggleFullScreen();
    for (const auto& [code, key] : keyCodes)
        if (code == pressed.sym && (!event.key.repeat || Repeats(key)))
            Input::I().FeedKey(key);
}

void Display::SetFocus(bool focused) {
    if (std::exchange(hasFocus, focused) == focused)
        return;
    if (!focused) {
        mouse = {};
        std::ranges::fill(fingerIds, std::nullopt);
        Input::I().FeedCancel();
    }
    Screen::I().onFocus.Emit(focused);
}

void Display::ToggleFullScreen() {
    SDL_SetWindowFullscreen(window,
                            SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

bool Display::IsMinimized() const {
    return SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
}

void Display::Pace(double frameSeconds) {
    using Duration = std::chrono::duration<double>;
    const double now = Duration(std::chrono::steady_clock::now().time_since_epoch()).count();
    // Counted from the last frame's planned end, so that oversleeping does not add up. A stall is not made up for.
    frameEnd = std::max(frameEnd + frameSeconds, now - frameSeconds);
    std::this_thread::sleep_for(Duration(frameEnd - now));
}

} // namespace vistrel
