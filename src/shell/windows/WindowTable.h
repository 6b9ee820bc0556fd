#pragma once

#include "engine/base/Single.h"
#include "shell/windows/WindowData.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

class Node;
class UIWindowBase;

struct WindowClass {
    std::string name; // of its template: the name of the class, with a namespace as a folder
    UIWindowBase& (*addTo)(Node& node);
    WindowContext (*sampleContext)();
};

// Defined in ClassOf.h.
template <class Window> WindowClass ClassOf();

struct WindowRow {
    WindowID id;
    std::string_view name; // the id's, without "WindowID_"
    WindowClass (*getClass)();
};

// Every window that the game has. Each room adds its rows in its Register function.
class WindowTable : public Single<WindowTable> {
public:
    // An id that has a row already is an error.
    void Add(std::span<const WindowRow> newRows);
    std::span<const WindowRow> Rows() const;

private:
    std::vector<WindowRow> rows;
};
extern template class Single<WindowTable>;

// Null for an id that has no window.
const WindowRow* FindWindowRow(WindowID id);

// Such as "WindowID_Confirm"; the number for an id without a row.
std::string WindowName(WindowID id);

// Shows a window with its sample record, by its number or name ("28", "Confirm", "WindowID_Confirm",
// "UIConfirmWindow"). False when there is no such window, or it failed.
bool OpenSampleWindow(std::string_view idOrName);
bool OpenSampleWindow(WindowID id);

} // namespace vistrel
