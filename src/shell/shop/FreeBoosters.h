#pragma once

#include "core/base/PlAreaID.h"
#include "engine/scene/Component.h"
#include "shell/ads/VideoOffer.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {

// The shop's strip of boosters for videos. It only asks: the ad manager pays, whether or not the shop is still open.
// It sits on the window, so that it watches for a video whichever page is open.
class FreeBoosters : public Component, public MMEventListener<PropChangeEvent> {
public:
    float pollSeconds = 1; // between two questions whether a video has become ready

    // `event` is what its older reports are made from.
    void Show(PlAreaID area, AdjustHelper::ADEvent_Old event);

    void Wake() override;
    void Update() override;
    void OnMMEvent(const PropChangeEvent& event) override;

private:
    void LeaveOutScanner() const;
    void RefreshButtons() const;
    void RefreshScannerBtnText() const;
    void ReportOffers() const;

    void FreePropsScannerBtnOnClick();
    VideoOffer MagnifierVideo() const;
    VideoOffer TimerVideo() const;
    VideoOffer Video(int videoName, std::string adID, int rewardType) const;
    void Ask(const VideoOffer& video) const;

    Node* m_GlassBtn = nullptr;
    Node* m_TimerBtn = nullptr;
    Node* m_ScannerBtn = nullptr;
    AdjustHelper::ADEvent_Old adEvent;
    std::string GlassADID;
    bool hasAD = false;
    float timer = 0;
};

} // namespace vistrel
