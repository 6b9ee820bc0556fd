#include "modes/finding/hidden/FindHideRect.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "modes/finding/hidden/ChapterItem.h"
#include "modes/finding/hidden/FindHideChapters.h"
#include "shell/hub/MessageManager.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {
namespace {

constexpr float bannerHeight = 197;

} // namespace

FindHideRect::FindHideRect() : LevelListRect({.pageName = "findHide", .redDot = RedDotHelper::FindItemRect}) {}

void FindHideRect::Show(Action onComplete) {
    LevelStore::I().CheckFindHideChapterUnlock();
    constexpr int newPlayer = 1;
    if (KeyValueUtils::GetInt(SystemDefine::Player_Type) == newPlayer &&
        !KeyValueUtils::HasKey(PlayerDataHelper::NEW_START_GAME_TIME))
        PlayerDataHelper::SetFirstInGameDay();
    LevelListRect::Show(std::move(onComplete));
    grid->onBottomButton = {};
    MessageManager::GetFindHideADTestList();
}

std::vector<LevelItemData> FindHideRect::ReadInfo() {
    AcquirePicHelper::CalculateFindHideAcquiredPicture();
    return FindHideChapters::ShownLevels();
}

std::vector<LevelGrid::Cell> FindHideRect::MakeCells() {
    const LevelStore& store = LevelStore::I();
    std::vector<LevelGrid::Cell> cells;
    for (size_t i = 0; i < store.findHideConfig.size(); ++i) {
        const ChapterConfig& chapter = store.findHideConfig[i];
        if (!FindHideChapters::IsShown(chapter))
            continue;
        const bool isBanner = chapter.chapterID < FindHideChapters::firstOrdinary;
        std::shared_ptr<ChapterItemData>& data = chapterItemDatas[chapter.chapterID];
        if (!data)
            data = std::make_shared<ChapterItemData>(chapter);
        if (i < store.chapterInfos.size())
            data->ChangeInfo(store.chapterInfos[i].unlock, false);
        else
            Log::Error("未找到匹配的解锁信息: nothing is saved of find-hidden chapter ", chapter.chapterID);
        cells.push_back({.name = Concat("Chapter_", chapter.chapterID),
                         .pattern = isBanner ? "FindHideSpChapter" : "ChapterItem",
                         .bind = [data](Node& card) { card.Get<ChapterItem>()->SetInfo(data); },
                         .size = {0, isBanner ? bannerHeight : 0}});
    }
    cells.push_back(LevelGrid::Cell::Of(*unCompleteItem));
    return cells;
}

} // namespace vistrel
