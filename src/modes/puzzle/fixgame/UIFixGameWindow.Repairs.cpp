// Pairs: their markers, their repair and their hints.

#include "modes/puzzle/fixgame/UIFixGameWindow.h"

#include "engine/scene/Templates.h"
#include "engine/ui/Label.h"
#include "modes/level/HintFeedback.h"
#include "modes/level/views/Celebration.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/puzzle/fixgame/FixGameViews.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/Script.h"
#include "modes/scenes/goals/HintPanel.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel {
namespace {

using Pair = FixGameProgress::Pair;

constexpr float hintSeconds = 0.5f;

// A child of that node that is not in use, or else a new one.
template <class Mark> Mark& TakeMark(Node& pool, const char* pattern, auto isUsed) {
    for (const auto& child : pool.Children())
        if (Mark* mark = child->template Get<Mark>(); mark && !std::invoke(isUsed, *mark))
            return *mark;
    return Templates::I().Instantiate(pattern, pool).GetOrAdd<Mark>();
}

Tween PopUp(Node& node) {
    node.SetScale(0);
    return tween::Scale(node, 1, hintSeconds).SetEase(Curves::I().ElasticityCurve);
}

} // namespace

void UIFixGameWindow::ClipLoaded(scenes::ZuTrigger& clip) {
    if (clip.Script().goalItem)
        progress->AddGoal(clip.Id(), clip.GetNode().name);
}

void UIFixGameWindow::RestoreGoals() {
    for (size_t count = 0; count < progress->Pairs().size(); ++count)
        fixGameQuestionList.push_back(
            &Templates::I().Instantiate("UIPrefab/Item/FixGameQuestion", *m_TargetList).GetOrAdd<FixGameQuestion>());
    for (const Pair& pair : progress->Pairs()) {
        const bool isFound = progress->IsFound(pair);
        if (isFound) {
            HidePair(pair);
            if (FixGameQuestion* marker = FreeQuestion())
                marker->Show(false);
        }
        // Both clips of a pair may have been forbidden, one after the other.
        for (const int id : pair.ids)
            if (FixGameQuestion* marker = FreeQuestion(); marker && !isFound && progress->IsForbidden(id))
                marker->Forbid(false);
    }
}

FixGameQuestion* UIFixGameWindow::FreeQuestion() const {
    const auto found = std::ranges::find_if(fixGameQuestionList, &FixGameQuestion::IsFree);
    return found == fixGameQuestionList.end() ? nullptr : *found;
}

// Repairs

bool UIFixGameWindow::GoalItemHasFound(int id) const {
    const Pair* pair = progress ? progress->PairOf(id) : nullptr;
    return pair && progress->IsFound(*pair);
}

// A goal that has to be worked on is not repaired by a mere tap.
bool UIFixGameWindow::CanClickGoalItem(scenes::ZuTrigger& goal) {
    return !goal.Script().isOperateTarget;
}

void UIFixGameWindow::ClickGoalItemHandle(scenes::ZuTrigger& goal) {
    const Pair* pair = progress->PairOf(goal.Id());
    if (!pair || progress->IsFound(*pair))
        return;
    progress->RecordFind(goal.Id(), goal.GetSpriteName());
    ComputeStarCount(FoundCount());
    HidePair(*pair);
    scene->SaveSoon();
    if (currentTag == pair->name)
        HideTips(true);
    ShowRepair(*pair);
}

void UIFixGameWindow::HidePair(const Pair& pair) {
    for (const int id : pair.ids)
        if (scenes::ZuTrigger* clip = GetTriggerScriptByID(id)) {
            clip->found = true;
            clip->HideItem();
        }
}

// A ring closes around each clip, and a star flies from it to the marker, which turns when the first arrives.
void UIFixGameWindow::ShowRepair(const Pair& pair) {
    std::vector<Vec2> places;
    for (const int id : pair.ids)
        if (const scenes::ZuTrigger* clip = GetTriggerScriptByID(id)) {
            places.push_back(clip->GetNode().WorldPosition());
            TakeMark<FixGameSuccessTip>(*m_Marks, "UIPrefab/Item/FixGameSuccessTip", &FixGameSuccessTip::onUsed)
                .Show(clip->GetNode());
        }
    Celebration::Found(places);

    FixGameQuestion* marker = FreeQuestion();
    if (!marker)
        return CheckComplete();
    marker->isCompeleted = true;
    Action turn = [this, marker] { marker->Show(true, [this] { CheckComplete(); }); };
    for (const Vec2 place : places)
        Celebration::Fly({.from = place,
                          .to = marker->GetCenterWorldPosition(),
                          .owner = play.get(),
                          .onLanded = std::exchange(turn, {})});
}

void UIFixGameWindow::CheckComplete() {
    MoveProgressOn();
    ShowPassedTipWhenDue();
    if (ShownCount() == starRule.maxClipCount)
        ShowOutcomeSoon();
}

void UIFixGameWindow::ShowingItemForbid(int goalId) {
    if (progress->IsForbidden(goalId))
        return;
    progress->Forbid(goalId);
    scene->SaveSoon();
    if (const Pair* pair = progress->PairOf(goalId))
        for (const int id : pair->ids)
            if (const scenes::ZuTrigger* clip = GetTriggerScriptByID(id); clip && clip->Script().isTrueGoal)
                TakeMark<ErrorItem>(*m_Marks, "UIPrefab/ErrorItem", &ErrorItem::Activate)
                    .Show(clip->GetNode(), *m_Marks);
    if (FixGameQuestion* marker = FreeQuestion())
        marker->Forbid(true);
}

// Hints

bool UIFixGameWindow::GoalItemTipsUnlock(int goalId) const {
    const Pair* pair = progress->PairOf(goalId);
    return pair && progress->IsTipUnlocked(pair->name);
}

void UIFixGameWindow::GlassBtnOnClick() {
    if (!Boosters::HasGlass(true))
        return OnUseGlassToolFail();
    const std::string tag = progress->GetRandomTipTag();
    if (!progress->IsTipUnlocked(tag)) {
        boosters.currentTagetID = tag;
        boosters.SpendGlass(true);
        progress->UnlockTip(tag);
    }
    ShowTips(tag);
}

void UIFixGameWindow::ShowTips(const std::string& tag) {
    currentTag = tag;
    m_GlassBtn->SetActive(false);
    m_FeedBackBtn->SetActive(true);
    m_TipsText->SetNodeActive(true);
    m_TipsText->SetText(scenes::GetTipsStrByTag(tipClause.get(), tag));
    tipsTween.Complete();
    tipsTween = tween::Sequence(this)
                    .Append(PopUp(m_TipsText->GetNode()))
                    .Join(scenes::Hop(this, *m_FeedBackBtn->Child("Image")));
}

void UIFixGameWindow::HideTips(bool animate) {
    currentTag.clear();
    tipsTween.Complete();
    m_FeedBackBtn->SetActive(false);
    m_TipsText->SetNodeActive(false);
    m_GlassBtn->SetActive(true);
    if (animate)
        tipsTween = PopUp(*m_GlassBtn);
}

void UIFixGameWindow::FeedBackBtnOnClick() {
    AskForHintFeedback(
        m_TipsText->Text(),
        {.gameMode = ModeName(), .levelCode = AssetName(), .position = m_LevelData->levelID, .tag = currentTag},
        WhileAlive(play.get(), [this] { HideTips(true); }));
}

} // namespace vistrel
