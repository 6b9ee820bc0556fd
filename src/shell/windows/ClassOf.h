#pragma once

// For a window's source file only, which ends with `template WindowClass ClassOf<UIConfirmWindow>();`. A room's rows
// see just the declaration in WindowTable.h, and so need no header of their windows.

#include "shell/windows/UIWindowBase.h"

namespace vistrel {

template <class Window> WindowClass ClassOf() {
    return {ReplaceAll(TypeName(typeid(Window)), "::", "/"),
            [](Node& node) -> UIWindowBase& { return node.Add<Window>(); }, &Window::SampleContext};
}

} // namespace vistrel
