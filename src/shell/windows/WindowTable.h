#pragma once

#include "shell/windows/WindowData.h"

#include <span>
#include <string>
#include <string_view>

namespace vistrel {

class Node;
class UIWindowBase;

struct WindowClass {
    std::string name; // of the class, and of its template
    UIWindowBase& (*addTo)(Node& node);
    WindowContext (*sampleContext)();
};

// A window's source file ends with `template WindowClass ClassOf<UIConfirmWindow>();`, so that the table needs no
// header of it.
template <class Window> WindowClass ClassOf();

struct WindowRow {
    WindowID id;
    std::string_view name; // the id's, without "WindowID_"
    WindowClass (*getClass)();
};

// Every window that the game has.
std::span<const WindowRow> WindowRows();
const WindowRow* FindWindowRow(WindowID id);

// Such as "WindowID_Confirm"; the number for an id without a row.
std::string WindowName(WindowID id);

// Shows a window with its sample record, by its number or name ("28", "Confirm", "WindowID_Confirm",
// "UIConfirmWindow"). False when there is no such window, or it failed.
bool OpenSampleWindow(std::string_view idOrName);
bool OpenSampleWindow(WindowID id);

} // namespace vistrel
