#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

bool OpenSampleWindow(WindowID id) {
    const WindowRow* row = FindWindowRow(id);
    if (!row)
        return false;
    UICenterMasterManager& manager = UICenterMasterManager::I();
    manager.ShowWindow(id, row->getClass().sampleContext());
    return manager.HasWindowShown(id);
}

bool OpenSampleWindow(std::string_view idOrName) {
    for (const WindowRow& row : WindowTable::I().Rows())
        if (idOrName == Concat(row.id) || idOrName == row.name || idOrName == WindowName(row.id) ||
            idOrName == row.getClass().name)
            return OpenSampleWindow(row.id);
    return false;
}

} // namespace vistrel
