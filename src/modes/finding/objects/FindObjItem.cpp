#include "modes/finding/objects/FindObjItem.h"

#include "core/config/ConfigurationManager.h"
#include "modes/finding/objects/FindObjGameWindow.h"
#include "shell/ads/AdDefine.h"

namespace vistrel {

int FindObjItem::UnlockVideo() const {
    return AdDefine::AD_UnlockObjLevel;
}

std::string FindObjItem::PackageName() const {
    return "findObj-" + ConfigurationManager::I().GetAdjustStrByID_FindObj(Data().m_LevelID);
}

std::string FindObjItem::PackageLabel() const {
    return FindObjGameWindow::PackageLabel(Data().m_LevelID);
}

void FindObjItem::RefreshDisplay() {
    PackageLevelCard::RefreshDisplay();
    ShowWhatComesFirst(ConfigurationManager::I().findObjConfig);
}

} // namespace vistrel
