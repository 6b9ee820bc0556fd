#pragma once

#include "engine/base/Math.h"
#include "engine/base/Single.h"
#include "engine/input/MouseFingers.h"

#include <utility>

struct SDL_Window;
union SDL_Event;

namespace vistrel {

// The desktop's window: it keeps Screen up to date and feeds Input. The mouse is finger 0, and Ctrl, M, Shift and the
// digits 2 to 5 add more: see MouseFingers.
class Display : public Single<Display> {
public:
    // Off the screen, for pictures alone.
    Display();
    // Without a size it opens as the player left it, and at first fills most of the desktop. Throws, with a line for
    // the player, when there is no display.
    Display(const std::string& title, std::optional<Vec2> pixelSize);
    Display(const Display&) = delete;
    ~Display();

    SDL_Window* Handle() const { return window; }
    void SetIcon(std::string_view spritePath);
    void ToggleFullScreen();

    // False once the player has closed the window.
    bool PumpEvents();
    bool IsMinimized() const;
    // Whether the window may have lost its picture since the last call.
    bool TakeDamage() { return std::exchange(isDamaged, false); }
    // Sleeps for what is left of the frame, where waiting for the monitor has not used it up.
    void Pace(double frameSeconds);

private:
    void Open(const std::string& title, Vec2 size, uint32_t flags);
    void NotePlainSize();
    void Remember() const;
    void Measure();
    void HandleMouse(const SDL_Event& event);
    void HandleFinger(const SDL_Event& event);
    void HandleKey(const SDL_Event& event);
    void SetFocus(bool focused);
    Vec2 WindowSize() const; // not in pixels where the desktop is scaled
    Vec2 ToPixel(int windowX, int windowY) const;

    SDL_Window* window = nullptr;
    std::optional<Vec2> plainSize; // of the window when it fills no screen; none if a size was given
    Vec2 lastSize;
    double sizeTime = 0;
    std::optional<int64_t> fingerIds[10]; // the system's, by our numbers
    double frameEnd = 0;
    MouseFingers mouse;
    bool isDamaged = false;
    bool hasFocus = true;
};

} // namespace vistrel
