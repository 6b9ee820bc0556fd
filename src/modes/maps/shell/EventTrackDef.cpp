#include "modes/maps/shell/EventTrackDef.h"

#include "core/base/KeyValueUtils.h"
#include "core/config/ConfigurationManager.h"
#include "engine/base/Time.h"
#include "modes/maps/shell/MapModuleBase.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;
using enum SubGameType;

constexpr const char* EVENTKEY_MAP_START = "progre_start";
constexpr const char* EVENTKEY_MAP_COMPLETE = "progre_completed";
constexpr const char* EVENTKEY_WAVE_COMPLETE = "progre_step_completed";
constexpr const char* EVENTKEY_MAP_EXIT = "progre_exit";
constexpr const char* EVENTKEY_GET_SP = "res_get";
constexpr const char* EVENTKEY_USE_SP = "res_use";
constexpr const char* EVENTKEY_BWMAP_COUNT = "counting";
constexpr const char* EVENTKEY_BTN_CLICK = "button_click";
constexpr const char* EVENTKEY_MAP_PASS = "progre_pass";
constexpr const char* EVENTKEY_MAP_FAIL = "progre_failed";
constexpr const char* EVENTKEY_MAP_REPLAY = "progre_replay";

struct StepClocks : Single<StepClocks> {
    std::map<SubGameType, int> lastStep;
};

// A level's numbers in the preferences.
class Stored {
public:
    Stored(const std::string& mapid, int leveid, SubGameType gType)
        : key(EventTrackDef::GetMapLevelKey(mapid, leveid, gType)) {}

    int Get(std::string_view suffix) const { return KeyValueUtils::GetInt(Concat(key, suffix)); }
    void Set(std::string_view suffix, int value) const { KeyValueUtils::SetInt(Concat(key, suffix), value); }
    const char* Flags(const char* withMagnifier) const { return Get("_useSp") == 1 ? withMagnifier : "normal"; }

private:
    std::string key;
};

void Send(std::string_view event, Json::Members parameters) {
    Facade::TrackEvent(EventEndPoint::PL, event, std::move(parameters));
}

// The AI maps have no step id.
void SendWithStep(std::string_view event, Json::Members parameters, const std::string& mapid, int leveid,
                  SubGameType gType) {
    if (gType != AI)
        parameters.emplace_back("step_id", EventTrackDef::GetMapAnalyticsKey(mapid, leveid, gType));
    Send(event, std::move(parameters));
}

int StepOrder(int leveid, int waveIndex, SubGameType gType) {
    return gType == FindLarge ? waveIndex : gType == BlackWhite ? leveid : 0;
}

} // namespace

void EventTrackDef::TrackStart(MapID mapid, int leveid, SubGameType gType) {
    RecordStartTime(mapid, leveid, gType);
    if (gType != AI_Replay)
        SendWithStep(EVENTKEY_MAP_START, {}, mapid, leveid, gType);
}

void EventTrackDef::TrackReplay(MapID mapid, int leveid, SubGameType gType) {
    Send(EVENTKEY_MAP_REPLAY, {{"time_cost", Stored(mapid, leveid, gType).Get("_replayTimes")}});
}

void EventTrackDef::TrackFailed(MapID mapid, int leveid, SubGameType gType) {
    Send(EVENTKEY_MAP_FAIL, {{"time_cost", RecordTime(mapid, leveid, gType)}});
}

void EventTrackDef::TrackBWCount(int tier) {
    Send(EVENTKEY_BWMAP_COUNT, {{"target_key", "pass_score"}, {"target_id", tier}});
}

void EventTrackDef::TrackMapComplete(MapID mapid, int leveid, SubGameType gType, int score) {
    Json::Members parameters{{"flags", Stored(mapid, leveid, gType).Flags("tools")},
                             {"time_cost", RecordTime(mapid, leveid, gType)}};
    if (gType == AI)
        parameters.insert(parameters.end(), {{"score", score}, {"stars", ConfigurationManager::I().GetStarCount()}});
    Send(EVENTKEY_MAP_COMPLETE, std::move(parameters));
}

void EventTrackDef::TrackMapPass(MapID mapid, int leveid, SubGameType gType) {
    Send(EVENTKEY_MAP_PASS, {{"flags", Stored(mapid, leveid, gType).Flags("skip")}});
}

void EventTrackDef::TrackWaveComplete(MapID mapid, int leveid, int waveIndex, SubGameType gType) {
    Send(EVENTKEY_WAVE_COMPLETE, {{"flags", Stored(mapid, leveid, gType).Flags("tools")},
                                  {"step_order", StepOrder(leveid, waveIndex, gType)},
                                  {"time_cost", RecordStepTime(mapid, leveid, gType)},
                                  {"step_id", GetMapAnalyticsKey(mapid, leveid, gType)}});
}

void EventTrackDef::TrackMapExit(MapID mapid, int leveid, SubGameType gType) {
    SendWithStep(EVENTKEY_MAP_EXIT, {{"time_cost", RecordTime(mapid, leveid, gType)}}, mapid, leveid, gType);
}

void EventTrackDef::TrackGetSp(int num, std::string_view from) {
    Send(EVENTKEY_GET_SP, {{"res_id", Concat(Facade::GetGlassPropID)},
                           {"res_evt_key", std::string(from)},
                           {"amount", num},
                           {"res_evt_id", "ad"}});
}

void EventTrackDef::TrackGetFreeSp(int num, std::string_view from, int res) {
    const std::optional<int> prop = PropOfReward(res);
    Send(EVENTKEY_GET_SP, {{"res_id", prop ? Concat(*prop) : ""}, {"res_evt_key", std::string(from)}, {"amount", num}});
}

void EventTrackDef::TrackUseSp(MapID mapid, int leveid, int waveIndex, SubGameType gType) {
    Stored(mapid, leveid, gType).Set("_useSp", 1);
    Json::Members parameters{{"res_id", Concat(Facade::GetGlassPropID)},
                             {"res_evt_key", "in_level_prop"},
                             {"amount", 1},
                             {"step_order", StepOrder(leveid, waveIndex, gType)}};
    if (gType == FindLarge || gType == MiniMap || gType == BlackWhite)
        parameters.emplace_back("step_id", GetMapAnalyticsKey(mapid, leveid, gType));
    Send(EVENTKEY_USE_SP, std::move(parameters));
}

void EventTrackDef::TrackEnterBtnClick(bool isUseKeyToUnlock) {
    Send(EVENTKEY_BTN_CLICK, {{"button_id", isUseKeyToUnlock ? "unlock_notplay" : "unlock_findlarge_play"}});
}

void EventTrackDef::AppExitTrackEvent() {
    for (const SubGameType type : {FindLarge, BlackWhite, AI})
        if (const MapModuleBase* mode = AppStart::FindMapModule(type); mode && mode->GetIsInMap())
            if (const auto level = mode->GetReportedLevel())
                TrackMapExit(level->mapid, level->level, type);
}

void EventTrackDef::OnAIReplay(MapID mapid) {
    const Stored stored(mapid, 0, AI_Replay);
    stored.Set("_replayTimes", stored.Get("_replayTimes") + 1);
}

std::optional<int> EventTrackDef::PropOfReward(int res) {
    constexpr int props[] = {Facade::GetGlassPropID, Facade::ScannerPropID, Facade::TimerPropID};
    return res >= 0 && res < std::ssize(props) ? std::optional(props[res]) : std::nullopt;
}

PlAreaID EventTrackDef::GetAreaID(SubGameType gType) {
    constexpr PlAreaID areas[] = {PlAreaID::FindLarge, PlAreaID::FindLargeMid, PlAreaID::BlackWhite, PlAreaID::AIFind};
    return gType <= AI ? areas[static_cast<int>(gType)] : PlAreaID::Non;
}

// All tiers of a black-and-white map share one key.
std::string EventTrackDef::GetMapLevelKey(MapID mapid, int leveid, SubGameType gType) {
    constexpr const char* suffixes[] = {"", "_mini", "_bw", "_ai", "_aireplay", "Detective"};
    return Format("bigmap_Level__{0}_{1}{2}", mapid, gType == BlackWhite ? 1 : leveid,
                  suffixes[static_cast<int>(gType)]);
}

std::string EventTrackDef::GetMapAnalyticsKey(MapID mapid, int leveid, SubGameType gType) {
    return Format(gType == BlackWhite ? "findcat_level_{0}_{1}" : "bigmap_Level__{0}_{1}", mapid, leveid);
}

int EventTrackDef::GetCurTimestamp() {
    return static_cast<int>(Clock::I().UtcMillis() / 1000);
}

void EventTrackDef::RecordStartTime(MapID mapid, int leveid, SubGameType gType) {
    Stored(mapid, leveid, gType).Set("_starTime", GetCurTimestamp());
}

int EventTrackDef::RecordTime(MapID mapid, int leveid, SubGameType gType) {
    const Stored stored(mapid, leveid, gType);
    const int now = GetCurTimestamp();
    if (stored.Get("_starTime") == 0)
        stored.Set("_starTime", now);
    const int earlier = gType == AI || gType == AI_Replay ? 0 : stored.Get("_deltaTime1");
    const int time = static_cast<int>(int64_t{now} - stored.Get("_starTime") + earlier);
    stored.Set("_deltaTime1", time);
    stored.Set("_pauseTime", now);
    return time;
}

int EventTrackDef::RecordStepTime(MapID mapid, int leveid, SubGameType gType) {
    const Stored stored(mapid, leveid, gType);
    const int now = GetCurTimestamp();
    int from = gType == FindLarge || gType == BlackWhite ? std::exchange(StepClocks::I().lastStep[gType], now) : 0;
    if (from == 0)
        from = stored.Get("_starTime");
    const int time = static_cast<int>(int64_t{now} + stored.Get("_deltaTime_step") - from);
    stored.Set("_deltaTime_step", 0);
    return time;
}

} // namespace vistrel::maps
