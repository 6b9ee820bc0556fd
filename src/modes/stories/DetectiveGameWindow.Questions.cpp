#include "modes/stories/DetectiveGameWindow.h"

#include "core/audio/AudioName.h"
#include "core/base/Lists.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Label.h"
#include "modes/level/views/Celebration.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/stories/DetectiveManager.h"
#include "modes/stories/DetectiveTutorial.h"
#include "modes/stories/EndWindows.h"
#include "modes/stories/PlHelper.h"
#include "shell/guides/GuideBubble.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel::stories {
namespace {

constexpr float stampDelay = 0.1f;
constexpr float descriptionSeconds = 2;
constexpr float wrongTipSeconds = 2;
constexpr float giftDelay = 1.2f;

} // namespace

void DetectiveGameWindow::ShowQuestion() {
    const Question& question = questions[curIndex];
    m_Dialog->RefreshShow(question, GetTextStr(Concat(question.id)));
    RefreshProgress();
}

void DetectiveGameWindow::RefreshProgress() {
    m_Progress->DestroyChildren();
    for (size_t index = 0; index < questions.size(); ++index) {
        const bool isComplete = index < Info().completeQuestions.size();
        Node& item = Templates::I().Instantiate("UIPrefab/stories/ProgressItem", *m_Progress);
        item.Child("UnderLine")->SetActive(index + 1 < questions.size());
        item.Child("UnderLine/CoverLine")->SetActive(isComplete);
        item.Child("Icon")->SetActive(index == 0 || isComplete);
    }
}

bool DetectiveGameWindow::IsAskedFor(const scenes::ZuTrigger& goal) const {
    return phase == Phase::Asking && std::ranges::count(questions[curIndex].goals, &goal) > 0;
}

bool DetectiveGameWindow::CanClickGoalItem(scenes::ZuTrigger& goal) {
    if (phase != Phase::Asking)
        return false;
    if (IsAskedFor(goal))
        return true;
    ClickWrongItem(goal);
    return false;
}

void DetectiveGameWindow::ClickWrongItem(scenes::ZuTrigger& goal) {
    const auto hide = [this] {
        wrongGoalID = 0;
        m_WrongItemTip->Hide();
    };
    wrongTipTimer.Kill();
    if (std::exchange(wrongGoalID, goal.Id()) == goal.Id())
        return hide();
    m_WrongItemTip->Show(GameUtility::GetText("Story_NotYet"), &goal.GetNode(), goal.GetNode().Size().y / 2 + 30);
    wrongTipTimer = tween::Delay(play.get(), wrongTipSeconds, hide);
}

void DetectiveGameWindow::ClickGoalItemHandle(scenes::ZuTrigger& goal) {
    const Question& question = questions[curIndex];
    AddOnce(Info().foundClips, goal.Id());
    const auto isFound = [&](const scenes::ZuTrigger* other) { return other == &goal || other->found; };
    if (std::ranges::all_of(question.goals, isFound)) {
        CompleteQuestion(question);
        ending = Routines::I().Start(play.get(), ShowEnd(MoveAnim::flySeconds));
    }
    DetectiveManager::I().progress.WriteInfo();
    scene->SaveSoon();

    m_Dialog->HideTip();
    const Rect bounds = goal.GetNode().WorldBounds();
    const Action showFound = [this, &goal] {
        DetectiveManager::PlaySound(AudioName::Collect);
        m_Dialog->ShowFound(goal);
    };
    Celebration::Found({bounds.Center()});
    Celebration::Fly({.from = bounds.Center(),
                      .to = m_Dialog->SlotPosition(goal),
                      .owner = play.get(),
                      .onLanded = showFound,
                      .picture = goal.Img().sprite,
                      .pictureSize = bounds.Size() / Screen::worldPerUnit});
}

Answer DetectiveGameWindow::AnswerTo(const Question& question) const {
    Answer answer{.question = question.id, .endsStory = &question == &questions.back()};
    for (const scenes::ZuTrigger* goal : question.goals)
        answer.clips.push_back(goal->Id());
    return answer;
}

// Only the record: the caller writes it, and shows what follows.
void DetectiveGameWindow::CompleteQuestion(const Question& question) {
    DetectiveManager::I().progress.Complete(story, AnswerTo(question));
}

void DetectiveGameWindow::SkipCurQuestion() {
    if (phase != Phase::Asking)
        return;
    CompleteQuestion(questions[curIndex]);
    DetectiveManager::I().progress.WriteInfo();
    PlHelper::ProgreSkip(story, curIndex);
    for (scenes::ZuTrigger* goal : questions[curIndex].goals) {
        goal->found = true;
        m_Dialog->ShowFound(*goal);
    }
    RefreshProgress();
    ending = Routines::I().Start(play.get(), ShowEnd(0));
}

void DetectiveGameWindow::SkipCurLevel(int paidBy) {
    isPaused = false;
    if (phase == Phase::Loading || phase == Phase::Over)
        return;
    skipKind = paidBy;
    for (const Question& question : questions)
        CompleteQuestion(question);
    DetectiveManager::I().progress.WriteInfo();
    RefreshProgress();
    ending.Stop();
    ending = Routines::I().Start(play.get(), EndLevel());
}

Routine DetectiveGameWindow::ShowEnd(float delay) {
    phase = Phase::Answered;
    m_Cover->SetActive(true);
    co_await Seconds{delay + stampDelay};
    co_await m_Dialog->ShowComplete();
    if (const std::string text = GetTextStr(Concat("j-", questions[curIndex].id)); !text.empty()) {
        m_EndDesText->SetText(text);
        m_EndDialog->SetActive(true);
        co_await Seconds{descriptionSeconds};
        m_EndDialog->SetActive(false);
    }

    if (++curIndex == std::ssize(questions)) {
        RefreshProgress();
        co_await EndLevel();
        co_return;
    }
    phase = Phase::Asking;
    m_Cover->SetActive(false);
    ShowQuestion();
    CheckToturial();
}

Routine DetectiveGameWindow::EndLevel() {
    phase = Phase::Over;
    DetectiveManager::I().HideTutorialWindow();
    const char* flags = skipKind == SkipLevelContextData::paidByVideo     ? "skip_ad"
                        : skipKind == SkipLevelContextData::paidByBooster ? "skip_tools"
                        : Info().unlockTips.empty()                       ? "normal"
                                                                          : "tools";
    PlHelper::LvCompleted(flags, static_cast<int>(playedSeconds), story, curIndex - 1);
    m_EndDialog->SetActive(false);
    m_GameOverWindow->Show(questions, DetectiveManager::I().progress.Next(story) != nullptr);
    const bool hasGift = !Info().getReward;
    m_Cover->SetActive(hasGift);
    if (!hasGift)
        co_return;
    co_await Seconds{giftDelay};
    m_Cover->SetActive(false);
    m_GiftWindow->Show(story);
    // Its close button would show beside the gift.
    m_GameOverWindow->SetNodeActive(false);
    co_await WaitUntil([this] { return !m_GiftWindow->GetNode().IsActiveSelf(); });
    m_GameOverWindow->SetNodeActive(true);
}

void DetectiveGameWindow::CheckUseGlass() {
    if (phase != Phase::Asking)
        return;
    std::string key;
    for (const scenes::ZuTrigger* goal : questions[curIndex].goals)
        if (!goal->found)
            key = goal->GetSpriteName();
    const std::string hint = GetTextStr(key);
    if (hint.empty())
        return;

    const bool isFree = std::exchange(freeUseGlass, false) || BigMapMiddlewareUtil::HasInfiniteGlass();
    const bool isBought = std::ranges::count(Info().unlockTips, key) > 0;
    if (!isFree && !isBought && BigMapMiddlewareUtil::GetGlassNum() < 1)
        return DetectiveManager::ShowShop();
    if (AddOnce(Info().unlockTips, key)) {
        if (!isFree)
            DetectiveManager::ChangeGlassNum(-1, BoosterUse::inLevel);
        DetectiveManager::I().progress.WriteInfo();
    }
    RefreshPropNum();
    DetectiveManager::PlaySound(AudioName::GlassTool);
    m_Dialog->ShowTip(hint);
}

void DetectiveGameWindow::CheckToturial() {
    using enum DelTutorialStep;
    const bool isFirst = story.chapterID == 1 && story.levelID == 1;
    const std::pair<DelTutorialStep, bool> steps[] = {
        {Step2, isFirst},
        {Step3, isFirst && curIndex < 2},
        {Step4, isFirst && curIndex <= 2},
        {Step5, !isFirst && story.chapterID == 1 && story.assetName == "02"}};
    for (const auto& [step, fits] : steps)
        if (fits && DetectiveManager::HasTutorial(step))
            return DetectiveManager::I().ShowTutorialWindow().Show(step, *this);
}

} // namespace vistrel::stories
