#include "shell/windows/NavigationStack.h"

#include "shell/windows/WindowID.h"

#include <algorithm>

namespace vistrel {

void NavigationStack::Push(WindowID window, WindowID previous) {
    Remove(window);
    entries.push_back({window, previous});
}

void NavigationStack::Clear() {
    entries.clear();
}

WindowID NavigationStack::Top() const {
    return entries.empty() ? WindowID_Invaild : entries.back().window;
}

WindowID NavigationStack::PreviousOf(WindowID window) const {
    const auto entry = std::ranges::find(entries, window, &Entry::window);
    return entry == entries.end() ? WindowID_Invaild : entry->previous;
}

bool NavigationStack::LeadsBackTo(WindowID window) const {
    return std::ranges::find(entries, window, &Entry::previous) != entries.end();
}

void NavigationStack::Remove(WindowID window) {
    const WindowID previous = PreviousOf(window);
    if (previous == WindowID_Invaild)
        return;
    for (Entry& entry : entries)
        if (entry.previous == window)
            entry.previous = previous;
    std::erase_if(entries,
                  [&](const Entry& entry) { return entry.window == window || entry.window == entry.previous; });
}

} // namespace vistrel
