#include "modes/level/lists/TimedLevelCard.h"

#include "core/base/ClockText.h"
#include "engine/base/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/ads/VideoOffer.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

void TimedLevelCard::Wake() {
    LevelCard::Wake();
    acquireRoot = Child("acquire");
    countDown = Field<Label>("acquireText");
    acquireButton = Child<Image>("acquire/acquireBtn");
    acquireButtonText = Child<Label>("acquire/acquireBtn/Row/Text");
    acquireVideoIcon = Child("acquire/acquireBtn/Row/Icon");
    acquireRedDot = Child("acquire/acquireBtn/redImg");
    Child<Button>("acquire/acquireBtn")->onClick.Add(this, [this] { OnAcquireButtonClick(); });
}

void TimedLevelCard::RefreshDisplay() {
    LevelCard::RefreshDisplay();
    const LevelItemData& data = Data();
    const bool isWaiting = data.m_Free && !data.m_Unlock;
    playButton->interactable = !isWaiting;
    SetGrey(!data.m_Unlock);
    starsTf->SetActive(data.m_Unlock && data.m_PassLevel);
    lockImg->SetActive(!data.m_Unlock && !data.m_Free && !data.m_AdUnlock);

    const bool isReady = isWaiting && IsReady();
    acquireRoot->SetActive(isWaiting && (isReady || data.OnCountdown));
    // While two others wait to be taken, the third stays at 0, and only a video gives it.
    countDown->SetText(isReady ? GameUtility::GetText("DailyFree") : CountdownText(std::max(0, queue.remainTime())));
    acquireButton->SetSprite(isReady ? "ui/button_small_orange" : "ui/button_small_green");
    acquireButtonText->SetText(GameUtility::GetText(isReady ? "Acquirepkg" : "GetitNow"));
    acquireVideoIcon->SetActive(!isReady);
    acquireRedDot->SetActive(isReady);
}

bool TimedLevelCard::IsReady() const {
    return Data().GetAcquireState() == AcquireState::TimeComplete;
}

void TimedLevelCard::Update() {
    if (Data().OnCountdown && Time::UnscaledNow() >= nextTickTime)
        Tick();
}

void TimedLevelCard::Tick() {
    nextTickTime = Time::UnscaledNow() + 1;
    const int seconds = queue.remainTime();
    countDown->SetText(CountdownText(std::max(0, seconds)));
    if (seconds < 1 && queue.calculate())
        Invoke(onChanged);
}

void TimedLevelCard::OnAcquireButtonClick() {
    LevelItemData level = Data();
    if (level.OnCountdown)
        return AcquireEarly();
    if (!level.m_Free || !IsReady())
        return;
    level.UnlockAndSave();
    Acquire(level.m_AssetName);
    Invoke(onChanged);
}

std::function<bool()> TimedLevelCard::EndOfWait() const {
    if (!Data().OnCountdown)
        return {};
    return [level = LevelItemData(Data())] { return level.GetAcquireState() != AcquireState::InTiming; };
}

void TimedLevelCard::AskForEarlyVideo(int chapterID) const {
    const AdjustHelper::ADEvent_Old event{.stage_type = queue.stageType,
                                          .stage = Data().m_LevelID,
                                          .stage_sub = chapterID,
                                          .type = 1,
                                          .type_sub = 1,
                                          .channel = 4,
                                          .reward_type = 8};
    VideoOffer{
        .video = queue.earlyVideo, .adId = queue.earlyAdId, .event = event, .contexts = {Concat(Data().m_LevelID)}}
        .Ask();
}

} // namespace vistrel
