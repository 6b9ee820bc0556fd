#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "shell/ads/TimedOffers.h"
#include "shell/ads/VideoOffer.h"

namespace vistrel {

class Image;
class Label;

// The timed offer of a level: a badge that slides in for a few seconds and gives boosters for a video. Level windows
// use the template part "Parts/LimitTimeAD" and call Tick while they offer.
class LimitTimeAD : public Component {
public:
    enum Type { Magnifiers = 1, Scanners = 2, StoreChannel = 3 };

    // For a new play. `stopOffering` tells the window that there is no video to be had.
    void Init(int type, Owner window, Action stopOffering = {});

    // One frame of a window's offering: advances its timer and shows an offer that is due. False once no more can come.
    bool Tick(float& timer, std::string_view levelContext, const AdjustHelper::ADEvent_Old& adEvent);

    // The time of play at which the next offer is due.
    float ADIntervalTime() const;
    void AddShowTime(int count) { shownCount += count; }
    bool CanShow() const;

    void Show(std::string_view levelContext, const AdjustHelper::ADEvent_Old& adEvent, Action onClick, int count);
    void Hide();
    // The one further offer that some stores ask for: shown in the channels of the setting "ads.forcedOfferChannels".
    void ForceShowReward(int type);

    // For the video of such an offer, also when the level has been left.
    static void Pay(const IncentiveVideoMessage& video);

    bool canCountDown = true; // not while an offer shows
    bool showedHuawei = false;

    void Wake() override;
    void OnDisable() override { Hide(); }

    // Spares: nothing in the game calls these.

    // 0 when this player gets no offer at that time.
    int GetGlassNum(float seconds) const;
    int GetScannerNum(float seconds) const;

private:
    struct Offer {
        std::string levelContext;
        AdjustHelper::ADEvent_Old adEvent;
        Action onClick;
        int count = 0;
    };

    int RewardCount(int ofType, float seconds) const;
    VideoOffer Video() const;
    void SlideIn();
    void OnClick();

    Node* m_badge = nullptr;
    Image* m_icon = nullptr;
    Image* m_timeLeft = nullptr;
    Label* m_count = nullptr;

    int rewardType = Magnifiers;
    int shownCount = 0;
    bool foundNoVideo = false;
    Action onNoVideo;
    Offer offer;
    Tween stay;
};

} // namespace vistrel
