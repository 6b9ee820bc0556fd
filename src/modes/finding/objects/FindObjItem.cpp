#include "modes/finding/objects/FindObjItem.h"

#include "core/config/ConfigurationManager.h"
#include "engine/ui/Label.h"
#include "modes/finding/objects/FindObjGameWindow.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

// The level whose pass opens that one; 0 when there is none.
int LevelBefore(int levelID) {
    int previous = 0;
    for (const NormalLevelConfig& level : ConfigurationManager::I().findObjConfig)
        if (level.levelID < levelID && !level.adUnlock)
            previous = level.levelID;
    return previous;
}

} // namespace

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
    const int previous = LevelBefore(Data().m_LevelID);
    hintText->SetNodeActive(lockImg->IsActiveSelf() && !starsTf->IsActiveSelf() && previous > 0);
    hintText->SetText(GameUtility::GetFormattedText("Menu_FinishFirst", previous));
}

} // namespace vistrel
