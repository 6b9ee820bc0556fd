#pragma once

#include "engine/base/Ref.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// The codes of the rewarded videos: what the player is watching for.
struct AdDefine {
    static constexpr int AD_DecodeTrigger = 1102;
    static constexpr int AD_ShopGlass = 10001;
    static constexpr int AD_ShopTimer = 10002;
    static constexpr int AD_CheckIn = 10003;
    static constexpr int AD_Package = 10004;
    static constexpr int AD_Comeback = 10005;
    static constexpr int AD_UnlockHideLevel = 10006;
    static constexpr int AD_UnlockObjLevel = 10007;
    static constexpr int AD_UnlockDecodeLevel = 10008;
    static constexpr int AD_UnlockDifferentLevel = 10009;
    static constexpr int AD_AcquireFreeLevel_FindHide = 10010;
    static constexpr int AD_AcquireFreeLevel_Decode = 10011;
    static constexpr int AD_NextLevel_Decode = 10012;
    static constexpr int AD_PvpFail_Different = 10013;
    static constexpr int AD_LimitTimeFailGetGlass = 10015;
    static constexpr int AD_WeekCard = 10016;
    static constexpr int AD_Scanner = 10017;
    static constexpr int MuseumOfflineIncentiveVideo = 10021;
    static constexpr int AD_MuseumReduceTime = 10023;
    static constexpr int AD_MuseumUnlockFloor = 10024;
    static constexpr int AD_MuseumUnlockTable = 10025;
    static constexpr int AD_MuseumUnlockNewTableFrame = 10032;
    static constexpr int AD_MuseumTaskDouble = 10033;
    static constexpr int AD_AcquireFreeLevel_FixGame = 10034;
    static constexpr int AD_TurnTable = 10035;
    static constexpr int AD_TimedOffer = 10036;
    static constexpr int AD_ReduceTime = 10037;
    static constexpr int AD_UnlockLevel_GlassWindow = 10047;
    static constexpr int AD_PvpSkipWait = 10050;
    static constexpr int AD_BigMap = 10052;
};

// The scene of every ad outside the maps. Pacing is set for each scene.
constexpr std::string_view defaultAdScene = "_default";

// A request for a rewarded video, which comes back with the host's answer. The first context is usually an
// AdjustHelper::GetADEventMsg.
struct IncentiveVideoMessage {
    int VideoName = 0;
    std::vector<std::string> Contexts;

    // None, and logged, when the text is not such a message.
    static std::optional<IncentiveVideoMessage> Parse(std::string_view text);
    // Empty when there are not that many.
    std::string Context(size_t index) const { return index < Contexts.size() ? Contexts[index] : ""; }
};

template <class F> void Describe(F& f, IncentiveVideoMessage& r) {
    f("VideoName", r.VideoName);
    f("Contexts", r.Contexts);
}

// What follows when a requested video is granted: once, however late, and also when whoever asked has gone.
struct VideoReward {
    // Takes the place of the video's row in VideoPayouts. A restart forgets it, and then that row pays.
    Action pay;
    // Shows what has been paid. Wrap it in WhileAlive.
    Action show;
    // When it has gone, so has `pay`.
    Owner owner = Owner::None();
};

} // namespace vistrel
