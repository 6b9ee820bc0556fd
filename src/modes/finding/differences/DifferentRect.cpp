#include "modes/finding/differences/DifferentRect.h"

#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "engine/ui/Label.h"
#include "modes/finding/differences/DifferentGameWindow.h"
#include "modes/level/lists/HouseAdCards.h"
#include "modes/level/lists/LevelList.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

std::string DifferentItem::PackageName() const {
    return Concat("different-", Data().m_LevelID);
}

std::string DifferentItem::PackageLabel() const {
    return DifferentGameWindow::PackageLabel(Data().m_LevelID);
}

// The stars take the caption's place.
void DifferentItem::RefreshDisplay() {
    PackageLevelCard::RefreshDisplay();
    const LevelItemData& data = Data();
    starsTf->SetActive(data.m_PassLevel);
    levelnameText->SetNodeActive(!data.m_PassLevel);
    levelnameText->SetText(Concat(GameUtility::GetText("Level"), " ", data.m_LevelID - data.m_FreeStartindex));
}

DifferentRect::DifferentRect()
    : LevelListRect({.pageName = "different", .redDot = RedDotHelper::FindItemRect, .mostWithoutTopButton = 7}) {}

void DifferentRect::Wake() {
    LevelListRect::Wake();
    adCards = &grid->GetNode().Add<HouseAdCards>();
    adCards->style = {
        .tag = SystemDefine::adlist_different_free, .pattern = "FindHideADItem", .logText = "找茬广告位置:{0}"};
    adCards->onChanged = RefreshAction();
    adSection = &grid->GetNode().Add<HouseAdCards>();
    adSection->style = {
        .tag = SystemDefine::adlist_different_ad, .pattern = "FindHideADItem", .takesSingleUpdates = false};
    adSection->onChanged = RefreshAction();
}

std::vector<LevelItemData> DifferentRect::ReadInfo() {
    return ReadLevels(LevelStore::I().differentConfig, ResourcesUtils::GroupType_Different);
}

void DifferentRect::SetBlockADItems() {
    adSection->HideADItems();
    adCards->SetBlockADItems(std::ssize(levelItemDatas));
}

std::vector<LevelGrid::Cell> DifferentRect::MakeCells() {
    std::vector<LevelGrid::Cell> cells;
    for (const LevelItemData& level : levelItemDatas)
        if (!level.m_AdUnlock)
            cells.push_back(LevelCard::CellFor("DifferentItem", level, RefreshAction()));
    adCards->InsertInto(cells);
    std::vector<LevelGrid::Cell> trailing;
    adSection->InsertInto(trailing);
    std::ranges::move(trailing, std::back_inserter(cells));
    cells.push_back(LevelGrid::Cell::Of(*unCompleteItem));
    return cells;
}

} // namespace vistrel
