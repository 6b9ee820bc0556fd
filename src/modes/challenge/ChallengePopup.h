#pragma once

#include "shell/ads/VideoOffer.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel::challenge {

// A popup of these modes. A glow with the field name "lighthole" breathes behind it while it is at rest.
class ChallengePopup : public UIPopupWindow {
public:
    void HideWindow(Action onComplete) override;
    void OnDisable() override;

protected:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void OnEntered() override;

    // Until it has gone, the back key and offers wait.
    void HoldPopups();
    // Bursts the template's "Confetti".
    void Celebrate() const;
    // Reports that the button is on show, and makes it grey when no video is ready.
    static void ShowOffer(const VideoOffer& video, const Button& button);
    // A second tap asks for no second video.
    void Ask(const VideoOffer& video, VideoReward reward = {});
};

// The offers of these modes. What all of them have in common need not be in the event.
VideoOffer ChallengeVideo(int video, std::string adId, AdjustHelper::ADEvent_Old event);

} // namespace vistrel::challenge
