#include "modes/challenge/endless/StartTipsWindow.h"

#include "core/audio/AudioManager.h"
#include "core/config/EndlessTables.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"

namespace vistrel::challenge {
namespace {

constexpr float upperBadgeY = 57;
constexpr float readSeconds = 2;
constexpr float quickSeconds = 0.2f;

} // namespace

std::string GameTask::GetTaskName() const {
    const std::string name = EndlessTables::I().GetSpriteName(key);
    return name.empty() ? "Unkown" : name;
}

std::string GameTask::GetTaskCountStr() const {
    return Finished() ? "" : Format("{0}x{1}", Concat("<color=ink>", GetTaskName(), "</color>"), count);
}

void StartTipsWindow::Wake() {
    for (int i = 0; i < 2; ++i) {
        taskBadges[i] = Child(Concat("TaskImg_", i + 1));
        countdownBadges[i] = Child(Concat("CountdownImg_", i + 1));
    }
    Hide();
}

void StartTipsWindow::Show(std::string levelStr, GameTask task1, GameTask task2, Timing timing, Action onComplete) {
    Hide();
    Child<Label>("levelText")->SetText(std::move(levelStr));
    for (const auto& [badge, task] : {std::pair{taskBadges[0], task1}, {taskBadges[1], task2}}) {
        badge->SetActive(task.Exists());
        badge->Child<Label>("Text")->SetText(task.GetTaskCountStr());
    }
    taskBadges[0]->SetY(task2.Exists() ? upperBadgeY : 0);
    cor = StartRoutine(Run(timing, std::move(onComplete)));
}

void StartTipsWindow::Hide(bool immediate) {
    cor.Stop();
    tween::KillAll(GetNode());
    if (immediate)
        GetNode().SetScale(0);
    else
        tween::Scale(GetNode(), 0, quickSeconds);
    for (Node* badge : countdownBadges)
        badge->SetActive(false);
}

Routine StartTipsWindow::Run(Timing timing, Action onComplete) {
    const Tween growing = tween::Scale(GetNode(), 1, timing.startTime).SetDelay(timing.delaytime);
    co_await growing;
    if (timing.needCountDown)
        co_await CountDown();
    else
        co_await Seconds{readSeconds};
    tween::Scale(GetNode(), 0, quickSeconds);
    Invoke(onComplete);
}

Routine StartTipsWindow::CountDown() {
    co_await Seconds{1};
    for (int number = 3; number > 0; --number) {
        AudioManager::I().PlaySound(AudioName::Countdown);
        Pop(*countdownBadges[1 - number % 2], number);
        co_await Seconds{1};
    }
    AudioManager::I().PlaySound(AudioName::CountdownLast);
    countdownBadges[0]->SetActive(false);
}

void StartTipsWindow::Pop(Node& badge, int number) {
    CanvasGroup& group = *badge.Get<CanvasGroup>();
    tween::KillAll(badge);
    badge.SetActive(true);
    badge.MoveToFront();
    badge.SetScale(2);
    badge.Child<Label>("Text")->SetText(Concat(number));
    group.alpha = 0;
    tween::Scale(badge, 1, quickSeconds);
    tween::Fade(group, 1, quickSeconds);
    tween::Fade(group, 0, quickSeconds).SetDelay(1 - quickSeconds);
}

} // namespace vistrel::challenge
