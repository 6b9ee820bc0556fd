#include "modes/finding/objects/FindObjItem.h"

#include "core/config/LevelStore.h"
#include "modes/finding/objects/FindObjGameWindow.h"

namespace vistrel {

std::string FindObjItem::PackageName() const {
    return "findObj-" + LevelStore::I().GetAdjustStrByID_FindObj(Data().m_LevelID);
}

std::string FindObjItem::PackageLabel() const {
    return FindObjGameWindow::PackageLabel(Data().m_LevelID);
}

} // namespace vistrel
