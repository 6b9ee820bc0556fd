#include "modes/puzzle/fixgame/FixGameRect.h"

#include "core/base/Debuger.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "modes/level/lists/LevelList.h"
#include "modes/puzzle/fixgame/FixGameMode.h"
#include "shell/ads/VideoOffer.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {

FixGameRect::FixGameRect() : LevelListRect({.redDot = RedDotHelper::DecodeRect}) {}

std::vector<LevelItemData> FixGameRect::ReadInfo() {
    Debuger::Log("FixGameRect:LoadInfo()");
    return ReadLevels(fixGameMode.levels(), fixGameMode.name);
}

std::vector<LevelGrid::Cell> FixGameRect::MakeCells() {
    std::vector<LevelGrid::Cell> cells;
    for (const LevelItemData& level : levelItemDatas)
        cells.push_back(LevelCard::CellFor("Item/FixGameItem", level, RefreshAction()));
    cells.push_back(LevelGrid::Cell::Of(*unCompleteItem));
    return cells;
}

void FixGameRect::ScrollOnShow() {
    if (std::ranges::count_if(levelItemDatas, &LevelItemData::m_Unlock) > 2)
        needMove ? MoveToFirstUnlockItem() : grid->OfferTop();
}

void FixGameItem::Wake() {
    LevelCard::Wake();
    m_ADGetBtn = Child<Button>("ADGetBtn");
    m_ADGetBtn->onClick.Add(this, [this] { ADGetBtnOnClick(); });
}

void FixGameItem::RefreshDisplay() {
    LevelCard::RefreshDisplay();
    levelnameText->SetText(Concat(Data().m_LevelID, ".", Data().m_TitleName));
    adImg->SetActive(false);
    lockImg->SetActive(!Data().m_Unlock);
    starsTf->SetActive(Data().m_Unlock && Data().m_PassLevel);
    m_ADGetBtn->SetNodeActive(!Data().m_Unlock);
}

void FixGameItem::PlayButtonOnClick() {
    if (Data().m_Unlock)
        LevelCard::PlayButtonOnClick();
}

void FixGameItem::ADGetBtnOnClick() {
    VideoOffer{.video = UnlockVideo(), .adId = "early_FixGame", .contexts = {Data().m_AssetName}}.Ask();
}

} // namespace vistrel
