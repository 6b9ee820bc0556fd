#include "modes/challenge/ChallengePopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/shop/Payment.h"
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

bool VideoOffer::Show(Button& button) const {
    const bool isReady = Payment::OfferVideo(adId);
    AdjustHelper::SendADEvent(Event("buttonShow"));
    if (!isReady)
        button.GetNode().Get<Image>()->SetSprite("ui/button_grey");
    return isReady;
}

void VideoOffer::Ask() const {
    if (AdManager::I().IsShowingAd())
        return;
    const std::string click = Event("onButtonClick");
    AdjustHelper::SendADEvent(click);
    Payment::AskForVideo(video, adId, {click}, [this] { AdjustHelper::SendADEvent(Event("noads")); });
}

std::string VideoOffer::Event(std::string_view result) const {
    const AdjustHelper::ADEvent_Old event{.stage_type = stageType,
                                          .stage = stage,
                                          .type = 1,
                                          .type_sub = typeSub,
                                          .channel = 4,
                                          .reward_type = rewardType};
    return event.WithResult(result);
}

} // namespace vistrel::challenge
