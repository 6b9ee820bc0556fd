#pragma once

#include "core/reports/AdjustHelper.h"
#include "shell/ads/IncentiveVideo.h"

namespace vistrel {

// A button that gives something for a rewarded video. This is how every window offers one:
//
//     const VideoOffer video{.video = AdDefine::AD_WeekCard, .adId = "week_card"};
//     video.ReportShown();                                              // the button comes on show
//     video.Ask({.show = WhileAlive(this, [this] { RefreshText(); })}); // it is pressed
//
// What the video pays is said in one place, and paid whether or not the window is still there. Where the contexts or a
// save tell enough, that is a row in VideoPayouts, which pays after a restart, too. Otherwise it is the reward's `pay`.
// The room's Register….cpp adds the row:
//
//     VideoPayouts::I().Add(AdDefine::AD_WeekCard, [](const IncentiveVideoMessage&) { WeekCard::free.Start(); });
//
// A video that has neither is played and pays nothing, without an error.
struct VideoOffer {
    int video = 0; // its code
    // The button's name in reports; none for one without reports of that kind.
    std::optional<std::string> adId;
    // For buttons that also have reports of the older format.
    std::optional<AdjustHelper::ADEvent_Old> event;
    // What the host and the row in VideoPayouts are told with the request, behind the button's name and event. What the
    // video is watched for stands last.
    std::vector<std::string> contexts;
    std::string layer = "0";  // goes with the name
    bool namesRefusal = true; // false: a refusal is reported in the older format alone
    bool tellsEvent = true;   // false: the event is reported, but the request goes without it
    std::string_view scene = defaultAdScene;

    // False when no video is ready.
    bool ReportShown() const;
    // False for a refusal, of which the player is told.
    bool Ask(VideoReward reward = {}) const;

    // The two halves of ReportShown, for windows that send one alone or between other things.
    bool ReportReady() const;
    void ReportEvent(std::string_view result) const;

private:
    void ReportState(int state) const;
};

} // namespace vistrel
