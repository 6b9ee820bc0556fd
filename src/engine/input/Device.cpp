#include "engine/input/Device.h"

#include "engine/Engine.h"
#include "engine/draw/Display.h"
#include "engine/draw/Screen.h"

#include <SDL.h>

namespace vistrel {
namespace {

bool IsSafeLink(std::string_view link) {
    constexpr std::string_view schemes[] = {"http://", "https://", "mailto:", "market://"};
    const std::string lower = ToLower(link);
    return std::ranges::any_of(schemes, [&](std::string_view scheme) { return lower.starts_with(scheme); }) &&
           std::ranges::none_of(link, [](unsigned char letter) { return letter < ' '; });
}

} // namespace

std::string Device::Clipboard() const {
    if (Engine::I().IsHeadless())
        return clipboard;
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Device::SetClipboard(std::string text) {
    clipboard = std::move(text);
    if (!Engine::I().IsHeadless())
        SDL_SetClipboardText(clipboard.c_str());
}

void Device::SetTypingArea(std::optional<Rect> screenPixels) {
    if (Engine::I().IsHeadless())
        return;
    if (!screenPixels)
        return SDL_StopTextInput();
    int width = 1;
    SDL_GetWindowSize(Display::I().Handle(), &width, nullptr);
    const Vec2 screen = Screen::I().pixelSize;
    const auto toWindow = [&](float pixels) { return static_cast<int>(pixels * width / screen.x); };
    SDL_Rect area{toWindow(screenPixels->min.x), toWindow(screen.y - screenPixels->max.y),
                  toWindow(screenPixels->Size().x), toWindow(screenPixels->Size().y)};
    SDL_SetTextInputRect(&area);
    SDL_StartTextInput();
}

bool Device::OpenLink(const std::string& link) {
    // The link may hold a token, so it stays out of the log.
    if (!IsSafeLink(link)) {
        Log::Warning("a link of an unknown kind was not opened");
        return false;
    }
    openedLinks.push_back(link);
    // SDL hands the link to the desktop's opener as one argument; no shell reads it.
    if (Engine::I().IsHeadless() || SDL_OpenURL(link.c_str()) == 0)
        return true;
    Log::Warning("a link could not be opened: ", SDL_GetError());
    return false;
}

} // namespace vistrel
