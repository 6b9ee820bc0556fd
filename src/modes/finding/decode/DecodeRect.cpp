#include "modes/finding/decode/DecodeRect.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "modes/finding/decode/DecodeItem.h"
#include "modes/level/lists/AdditionLevelRole.h"
#include "modes/level/lists/LevelCard.h"
#include "modes/level/lists/LevelList.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr size_t additionLevelIndexs[] = {5, 9, 13};
constexpr int passedBeforeMuseumLevels = 13;
constexpr float titleHeight = 70;

} // namespace

DecodeRect::DecodeRect() : LevelListRect({.pageName = "decode", .redDot = RedDotHelper::DecodeRect}) {}

void DecodeRect::Wake() {
    LevelListRect::Wake();
    moreGameItem = Field("MoreGameItem");
    moreGameItem->Child<Button>("button")->onClick.Add(this,
                                                       [] { VexelAgent::SendMessage(SystemDefine::MoreGame, 0); });
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage& video) { OnVideoGranted(video); });
}

std::vector<LevelItemData> DecodeRect::ReadInfo() {
    Debuger::Log("DecodeRect:LoadInfo()");
    AcquirePicHelper::CalculateDecodeAcquiredPicture();
    std::vector<LevelItemData> levels;
    for (const DecodeChapterConfig& chapter : LevelStore::I().decodeConfig)
        for (const NormalLevelConfig& row : chapter.levels) {
            LevelItemData& level = levels.emplace_back();
            level.ResetConfig(chapter.chapterID, ResourcesUtils::GroupOfDecodeLevel(row), row);
            level.ReadProgress(row);
        }
    return levels;
}

// The levels that the museum opens appear late, and a free one when its timer starts.
std::vector<const LevelItemData*> DecodeRect::ListedLevels() const {
    const bool isMuseumReached = LevelStore::I().GetMaxLevel_Decode(false) >= passedBeforeMuseumLevels ||
                                 std::ranges::any_of(levelItemDatas, [](const LevelItemData& level) {
                                     return level.m_AdUnlock && level.m_Unlock;
                                 });
    std::vector<const LevelItemData*> listed;
    bool hasLockedOne = false;
    for (const LevelItemData& level : levelItemDatas) {
        if (level.m_Free && level.GetAcquireState() == AcquireState::NotStart && !DecodeItem::ShowsWaitingLevels())
            continue;
        if (level.m_AdUnlock && !isMuseumReached)
            continue;
        // Tasks open them one by one, so only the next is shown.
        if constexpr (ABTest_019::ContainDecodeLevelUnlockByMuseumTask())
            if (level.m_AdUnlock && !level.m_Unlock && std::exchange(hasLockedOne, true))
                continue;
        listed.push_back(&level);
    }
    return listed;
}

std::vector<LevelGrid::Cell> DecodeRect::MakeCells() {
    std::vector<LevelGrid::Cell> cells;
    for (const LevelItemData* level : ListedLevels())
        cells.push_back(LevelCard::CellFor("DecodeItem", *level, RefreshAction()));
    // Not in Wake, which runs before the grid's.
    if (const Node* pattern = GameUtility::LoadUIResource("AdditionLevelItem"))
        for (size_t i = additionLevelItems.size(); i < std::size(additionLevelIndexs); ++i)
            additionLevelItems.emplace_back(&pattern->Clone(grid->Cells()))->name = Concat("Addition_", i);
    for (int i = 0; Node * card : additionLevelItems) {
        cells.insert(cells.begin() + std::min(additionLevelIndexs[i], cells.size()), LevelGrid::Cell::Of(*card));
        card->Get<IAdditionLevelItem>()->Show(i++);
    }
    InsertChapterTitles(cells);
    cells.push_back(LevelGrid::Cell::Of(*unCompleteItem));
    moreGameItem->SetActive(KeyValueUtils::GetInt(KeyValueUtils::HIDE_MORE_GAME) == 0);
    if (moreGameItem->IsActiveSelf())
        cells.push_back(LevelGrid::Cell::Of(*moreGameItem));
    return cells;
}

void DecodeRect::InsertChapterTitles(std::vector<LevelGrid::Cell>& cells) const {
    for (int number = 0; const DecodeChapterConfig& chapter : LevelStore::I().decodeConfig) {
        ++number;
        if (chapter.levels.empty() || chapter.levels.front().adUnlock)
            continue;
        const auto first =
            std::ranges::find(cells, LevelCard::NameOf(chapter.levels.front().levelID), &LevelGrid::Cell::name);
        if (first == cells.end())
            continue;
        const std::string title =
            chapter.free ? GameUtility::GetText("Dailyupdate") : GameUtility::GetFormattedText("Chapter", number);
        cells.insert(first, {.name = Concat("Chapter_", number),
                             .pattern = "ChapterTitle",
                             .bind = [title](Node& row) { row.Child<Label>("Title")->SetText(title); },
                             .size = {0, titleHeight}});
    }
}

// A new player's list stays at its top.
void DecodeRect::ScrollOnShow() {
    if (std::ranges::count_if(levelItemDatas, &LevelItemData::m_Unlock) <= 2)
        return;
    if (needMove)
        MoveToFirstUnlockItem();
    else
        grid->OfferTop();
}

void DecodeRect::MoveToTargetSite(int levelID, Action onComplete) {
    grid->MoveTo(LevelCard::NameOf(levelID), false, std::move(onComplete));
}

void DecodeRect::MoveToTargetAdditionLevel(int index, Action onComplete) {
    grid->MoveTo(Concat("Addition_", index), false, std::move(onComplete));
}

void DecodeRect::MoveToFirstLimitLevelItem() {
    for (const Node* card : additionLevelItems)
        if (!card->Get<IAdditionLevelItem>()->IsPassed())
            return grid->MoveTo(card->name, false);
}

Button* DecodeRect::GetFirstPlayBtn() const {
    const Node* card =
        levelItemDatas.empty() ? nullptr : grid->Cells().Find(LevelCard::NameOf(levelItemDatas.front().m_LevelID));
    return card ? &card->Get<LevelCard>()->GetPlayBtn() : nullptr;
}

void DecodeRect::OnVideoGranted(const IncentiveVideoMessage& video) {
    if (video.VideoName == AdDefine::AD_UnlockDecodeLevel)
        OnUnlockVideo(video);
}

} // namespace vistrel
