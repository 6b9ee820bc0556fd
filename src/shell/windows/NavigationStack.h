#pragma once

#include <vector>

namespace vistrel {

enum class WindowID : int;

// The back sequence: for each window on it, the one from which the player came.
class NavigationStack {
public:
    // An earlier entry of the same window is dropped.
    void Push(WindowID window, WindowID previous);
    void Clear();

    // WindowID_Invaild when the stack is empty, or the window has no entry.
    WindowID Top() const;
    WindowID PreviousOf(WindowID window) const;
    bool LeadsBackTo(WindowID window) const;

    // Drops the window's entry and leads those who came from it on to where it came from, so that windows may close in
    // any order and none that was closed comes back. A window without an entry stays their way back.
    void Remove(WindowID window);

private:
    struct Entry {
        WindowID window;
        WindowID previous;
    };

    std::vector<Entry> entries;
};

} // namespace vistrel
