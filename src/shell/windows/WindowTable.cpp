#include "shell/windows/WindowTable.h"

#include "engine/base/Log.h"

#include <algorithm>

namespace vistrel {

template class Single<WindowTable>;

void WindowTable::Add(std::span<const WindowRow> newRows) {
    for (const WindowRow& row : newRows) {
        if (FindWindowRow(row.id))
            Log::Error(WindowName(row.id), " is registered twice");
        else
            rows.push_back(row);
    }
}

std::span<const WindowRow> WindowTable::Rows() const {
    return rows;
}

const WindowRow* FindWindowRow(WindowID id) {
    const std::span<const WindowRow> rows = WindowTable::I().Rows();
    const auto row = std::ranges::find(rows, id, &WindowRow::id);
    return row == rows.end() ? nullptr : &*row;
}

std::string WindowName(WindowID id) {
    const WindowRow* row = FindWindowRow(id);
    return row ? "WindowID_" + std::string(row->name) : std::to_string(static_cast<int>(id));
}

} // namespace vistrel
