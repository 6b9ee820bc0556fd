#include "modes/finding/objects/FindObjItem.h"

#include "core/config/LevelStore.h"
#include "modes/finding/objects/FindObjGameWindow.h"
#include "shell/ads/AdDefine.h"

namespace vistrel {

int FindObjItem::UnlockVideo() const {
    return AdDefine::AD_UnlockObjLevel;
}

std::string FindObjItem::PackageName() const {
    return "findObj-" + LevelStore::I().GetAdjustStrByID_FindObj(Data().m_LevelID);
}

std::string FindObjItem::PackageLabel() const {
    return FindObjGameWindow::PackageLabel(Data().m_LevelID);
}

void FindObjItem::RefreshDisplay() {
    PackageLevelCard::RefreshDisplay();
    ShowWhatComesFirst(LevelStore::I().findObjConfig);
}

} // namespace vistrel
