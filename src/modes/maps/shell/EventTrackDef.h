#pragma once

#include "core/base/PlAreaID.h"
#include "core/base/SubGameType.h"

#include <optional>
#include <string>

namespace vistrel::maps {

// The reports of the map modes, and the clocks behind them, which are kept in the preferences.
struct EventTrackDef {
    using MapID = const std::string&;

    static void TrackStart(MapID mapid, int leveid, SubGameType gType);
    static void TrackReplay(MapID mapid, int leveid, SubGameType gType);
    static void TrackFailed(MapID mapid, int leveid, SubGameType gType);
    static void TrackBWCount(int tier);
    // `score` is for the AI maps: the stars of the play.
    static void TrackMapComplete(MapID mapid, int leveid, SubGameType gType, int score = 0);
    static void TrackMapPass(MapID mapid, int leveid, SubGameType gType);
    static void TrackWaveComplete(MapID mapid, int leveid, int waveIndex, SubGameType gType);
    static void TrackMapExit(MapID mapid, int leveid, SubGameType gType);
    static void TrackGetSp(int num, std::string_view from);
    // `res`: 0 magnifier, 1 scanner, 2 timer.
    static void TrackGetFreeSp(int num, std::string_view from, int res);
    static void TrackUseSp(MapID mapid, int leveid, int waveIndex, SubGameType gType);
    static void TrackEnterBtnClick(bool isUseKeyToUnlock);
    // An exit for each mode that is in a map.
    static void AppExitTrackEvent();

    static void OnAIReplay(MapID mapid);
    // The booster of such a `res`.
    static std::optional<int> PropOfReward(int res);
    static PlAreaID GetAreaID(SubGameType gType);
    static std::string GetMapLevelKey(MapID mapid, int leveid, SubGameType gType);
    static std::string GetMapAnalyticsKey(MapID mapid, int leveid, SubGameType gType);

    // In seconds.
    static int GetCurTimestamp();
    static void RecordStartTime(MapID mapid, int leveid, SubGameType gType);
    // Since the start; but for the AI maps, added to the last measurement.
    static int RecordTime(MapID mapid, int leveid, SubGameType gType);
    // Since the mode's last step.
    static int RecordStepTime(MapID mapid, int leveid, SubGameType gType);
};

} // namespace vistrel::maps
