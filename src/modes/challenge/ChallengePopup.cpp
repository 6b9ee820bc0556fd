#include "modes/challenge/ChallengePopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/effects/Confetti.h"

namespace vistrel::challenge {

void ChallengePopup::OnEntered() {
    constexpr float breathSeconds = 1;
    constexpr float faintAlpha = 0.2f;
    Node* lighthole = GetNode().FindField("lighthole");
    if (!lighthole)
        return;
    lighthole->SetActive(true);
    CanvasGroup& glow = lighthole->GetOrAdd<CanvasGroup>();
    glow.alpha = 0;
    tween::Fade(glow, 1, breathSeconds).OnComplete([&glow] {
        tween::Fade(glow, faintAlpha, breathSeconds).SetLoops(Forever, LoopType::Yoyo);
    });
}

void ChallengePopup::HideWindow(Action onComplete) {
    if (Node* lighthole = GetNode().FindField("lighthole"))
        lighthole->SetActive(false);
    UIPopupWindow::HideWindow(std::move(onComplete));
}

void ChallengePopup::HoldPopups() {
    GameCenterController::I().CanPopWindow.Hold(this);
}

void ChallengePopup::OnDisable() {
    if (GameCenterController* hub = GameCenterController::Find())
        hub->CanPopWindow.Release(this);
}

void ChallengePopup::Celebrate() const {
    m_ContainerRect->Child<Confetti>("Confetti")->Burst();
}

void ChallengePopup::ShowOffer(const VideoOffer& video, const Button& button) {
    if (!video.ReportReady())
        button.GetNode().Get<Image>()->SetSprite("ui/button_grey");
    video.ReportEvent("buttonShow");
}

void ChallengePopup::Ask(const VideoOffer& video, VideoReward reward) {
    WatchAD = true;
    if (!AdManager::I().IsShowingAd())
        video.Ask(std::move(reward));
}

VideoOffer ChallengeVideo(int video, std::string adId, AdjustHelper::ADEvent_Old event) {
    event.type = 1;
    event.channel = 4;
    return {.video = video, .adId = std::move(adId), .event = event};
}

} // namespace vistrel::challenge
