#include "modes/finding/objects/FindObjRect.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "modes/level/lists/HouseAdCards.h"
#include "modes/level/lists/LevelCard.h"
#include "modes/level/lists/LevelList.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {

FindObjRect::FindObjRect() : LevelListRect({.pageName = "findObj", .redDot = RedDotHelper::FindItemRect}) {}

void FindObjRect::Wake() {
    LevelListRect::Wake();
    adCards = &grid->GetNode().Add<HouseAdCards>();
    adCards->style = {.tag = SystemDefine::adlist_findobj_free,
                      .pattern = "FindObjADItem",
                      .logText = "寻物free列表广告位置:{0}",
                      .firstSlot = 0};
    adCards->onChanged = RefreshAction();
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage& video) {
        Debuger::Log("Vexel:FindObjrect:IncentiveVideo");
        if (video.VideoName == AdDefine::AD_UnlockObjLevel)
            OnUnlockVideo(video);
    });
}

void FindObjRect::Hide() {
    hasNewLevel |= std::ranges::any_of(levelItemDatas, &LevelItemData::m_NewLevel);
    LevelListRect::Hide();
}

// The classic big map can take the place of this mode.
std::vector<LevelItemData> FindObjRect::ReadInfo() {
    LevelStore& store = LevelStore::I();
    std::vector<LevelItemData> levels;
    if constexpr (ABTest_025::IsBigMapMode())
        levels = ReadLevels(store.bigMapConfig, ResourcesUtils::GroupType_BigMap);
    else
        levels = ReadLevels(store.findObjConfig, ResourcesUtils::GroupType_FindObj);
    for (LevelItemData& level : levels)
        level.m_NewLevel &= !hasNewLevel;
    store.SetAdjustCount_FindObj(std::ranges::count(levels, false, &LevelItemData::m_AdUnlock));
    return levels;
}

void FindObjRect::SetBlockADItems() {
    const auto& levels = LevelStore::I().findObjConfig;
    adCards->SetBlockADItems(std::ranges::find(levels, true, &NormalLevelConfig::adUnlock) - levels.begin());
}

std::vector<LevelGrid::Cell> FindObjRect::MakeCells() {
    std::vector<LevelGrid::Cell> cells;
    for (const LevelItemData& level : levelItemDatas)
        cells.push_back(LevelCard::CellFor("FindObjItem", level, RefreshAction()));
    adCards->InsertInto(cells);
    constexpr Vec2 entranceSize{0, 180};
    if (Node* entrance = grid->Cells().Child("BigMapEntrance"); entrance->IsActiveSelf())
        cells.insert(cells.begin(), LevelGrid::Cell::Of(*entrance, entranceSize));
    cells.push_back(LevelGrid::Cell::Of(*unCompleteItem));
    return cells;
}

void FindObjRect::ScrollOnShow() {
    const auto firstNew = std::ranges::find_if(levelItemDatas, &LevelItemData::m_NewLevel);
    if (firstNew != levelItemDatas.end())
        grid->MoveTo(LevelCard::NameOf(firstNew->m_LevelID), false);
    else if constexpr (!ABTest_025::IsBigMapMode())
        MoveToFirstUnlockItem();
}

} // namespace vistrel
