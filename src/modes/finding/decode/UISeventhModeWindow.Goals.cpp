// Goals: their entries, their finds and their hints.

#include "modes/finding/decode/UISeventhModeWindow.h"

#include "core/base/SystemDefine.h"
#include "core/reports/PlReportHelper.h"
#include "modes/finding/decode/GalleryReward.h"
#include "modes/level/HintFeedback.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/views/Celebration.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/Script.h"
#include "modes/scenes/goals/HintPanel.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel {

void UISeventhModeWindow::ClipLoaded(scenes::ZuTrigger& clip) {
    if (!clip.Script().goalItem)
        return;
    progress->AddGoal(clip.Id(), clip.clipName);
    Entry& entry = bar->Add(clip);
    if (progress->IsFound(clip.Id())) {
        entry.Complete(false);
        clip.found = true;
        clip.HideItem();
    }
    entry.Forbid(!entry.completed && (entry.forbid || progress->IsForbidden(clip.Id())));
}

// Finds

bool UISeventhModeWindow::HasExhibitShowing() const {
    return m_AcquireGalleryItem && m_AcquireGalleryItem->HasExhibit();
}

void UISeventhModeWindow::ClickGoalItemHandle(scenes::ZuTrigger& goal) {
    if (progress->IsFound(goal.Id()))
        return;
    Entry& entry = *bar->GetShowingItemForID(goal.Id());
    const bool counts = !progress->IsNameFound(entry.assetName);
    const int starsBefore = progress->Info().starCount;
    progress->RecordFind(goal.Id());
    scene->SaveSoon();
    Celebration::Found({goal.GetNode().WorldPosition()});
    if (!counts)
        return;

    offers->PostponeForcedOffer();
    SendAdjust_FoundItem(entry.index);
    if (ComputeStarCount(FoundCount()) > 0)
        PlReportHelper::LevelPassedReport(1, PLPasslevelSaveKey);
    // Once in the life of a save.
    if (m_AcquireGalleryItem && FoundCount() == starRule.maxClipCount && currentStarCount == StarRule::maxStars &&
        starsBefore < StarRule::maxStars)
        m_AcquireGalleryItem->WinPainting(AssetHead());
    ShowFind(goal, entry);
}

// A curio is shown in its popup, and any other find flies to its entry as a star.
void UISeventhModeWindow::ShowFind(const scenes::ZuTrigger& goal, Entry& entry) {
    const auto land = WhileAlive(play.get(), [this, &entry](bool isLast) { Land(entry, isLast); });
    const bool isCurio = goal.Script().goalItemLevel > 0 && m_AcquireGalleryItem &&
                         m_AcquireGalleryItem->ReadyShow(AssetHead(), goal.Id(), entry, land);
    bar->MoveShowingItemToCenter(entry, [=, this, &entry, from = goal.GetNode().WorldPosition()] {
        if (isCurio && m_AcquireGalleryItem->Show())
            return;
        Celebration::Fly(
            {.from = from, .to = bar->LandingPoint(entry), .owner = play.get(), .onLanded = [this, &entry] {
                 Land(entry, true);
             }});
    });
}

void UISeventhModeWindow::Land(Entry& entry, bool checksCompletion) {
    if (!entry.completed) {
        entry.Forbid(false);
        entry.Complete(true);
        CountShownFind();
    }
    if (!checksCompletion)
        return;
    CheckComplete();
    bar->CheckShowingItemsOnCenter();
}

// Forbidden goals. The scene is saved with the marks, or a killed game could come back spoilt without its reset button.

void UISeventhModeWindow::ShowingItemForbid(int goalId) {
    if (Entry* entry = bar->GetShowingItemForID(goalId); entry && !entry->completed) {
        entry->Forbid(true);
        bar->MoveShowingItemToCenter(*entry);
    }
    progress->Forbid(goalId);
    scene->SaveSoon();
}

void UISeventhModeWindow::ShowingItemFree() {
    for (Entry* entry : bar->Entries())
        entry->Forbid(false);
    progress->FreeAll();
    scene->SaveSoon();
}

void UISeventhModeWindow::ResetButtonOnclick() {
    scene->Reset();
    CloseTips();
}

// Hints

bool UISeventhModeWindow::GoalItemTipsUnlock(int goalId) const {
    const Entry* entry = bar->GetShowingItemForID(goalId);
    return entry && progress->IsTipUnlocked(entry->assetName);
}

void UISeventhModeWindow::ShowingItemOnClick(Entry& entry) {
    if (!IsInGame() || (!tipClause && entry.completed))
        return;
    currentEntry = entry;
    std::optional<std::string> hint;
    if (tipClause && progress->IsTipUnlocked(entry.assetName))
        hint = scenes::GetTipsStrByTag(tipClause.get(), entry.assetName);
    tips->ShowTips(entry.GetNode(), std::move(hint), entry.forbid);
}

void UISeventhModeWindow::CloseTips() {
    tips->CloseTips();
}

void UISeventhModeWindow::OnClick(const PointerEvent& event) {
    if (!event.pressed || !event.pressed->IsWithin(tips->GetNode()))
        CloseTips();
}

bool UISeventhModeWindow::HasTipShowing() const {
    return tips->GetNode().IsActiveSelf();
}

void UISeventhModeWindow::GetTipButtonOnclick() {
    // Without texts a hint is the find itself, and there is none to sell for a goal whose star is still flying.
    if (!currentEntry || (!tipClause && progress->IsNameFound(currentEntry->assetName)))
        return;
    if (hastutorial && SystemDefine::HasTutorial(hintGuide))
        return UnlockTip();
    boosters.currentTagetID = currentEntry->assetName;
    GlassToolOnClick(currentEntry->id, true);
}

// The magnifier has been paid for. It puts no spotlight up, so the next one may follow at once.
void UISeventhModeWindow::MarkItem(ItemBase&) {
    boosters.GlassToolUsed = false;
    UnlockTip();
}

void UISeventhModeWindow::UnlockTip() {
    progress->UnlockTip(currentEntry->assetName);
    if (tipClause)
        return ShowingItemOnClick(*currentEntry);
    GetTargetItem(currentEntry->id);
    CloseTips();
}

void UISeventhModeWindow::GetTargetItem(int id) {
    if (scenes::ZuTrigger* goal = scene->GetTriggerScriptByID(id); goal && !goal->found)
        goal->CheckAction_Click(true);
}

void UISeventhModeWindow::FullMarks() {
    if (!progress)
        return;
    ShowingItemFree();
    for (const Entry* entry : bar->Entries())
        GetTargetItem(entry->id);
    progress->GiveFullMarks();
}

void UISeventhModeWindow::FeedBackBtnOnClick() {
    if (!currentEntry)
        return;
    AskForHintFeedback(tips->HintText(), {.gameMode = ModeName(),
                                          .levelCode = AssetName(),
                                          .position = m_LevelData->levelID,
                                          .tag = currentEntry->assetName});
}

void UISeventhModeWindow::RefreshPropsCount() {
    m_remain->Show(PropsHelper::GetProp_Glass(), PropsHelper::HasInfiniteGlass());
}

} // namespace vistrel
