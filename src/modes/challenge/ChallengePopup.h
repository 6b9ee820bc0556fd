#pragma once

#include "core/reports/AdjustHelper.h"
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
};

// A button that offers a rewarded video, as the reports of both formats know it.
struct VideoOffer {
    int video = 0;
    std::string_view adId;
    int stageType = 0;
    int rewardType = 0;
    int typeSub = 3;
    int stage = 0;

    // Reports that the button is on show, and makes it grey when no video is ready. False in that case.
    bool Show(Button& button) const;
    void Ask() const;

private:
    std::string Event(std::string_view result) const;
};

} // namespace vistrel::challenge
