#include "core/reports/PlReportHelper.h"

#include "core/audio/AudioManager.h"
#include "core/base/Counts.h"
#include "core/base/Debuger.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/LevelMode.h"
#include "core/reports/ReportSink.h"
#include "engine/data/Preferences.h"

namespace vistrel {

namespace {

// The word for a number that counts from 1; empty beyond the list.
std::string_view WordFor(int number, std::span<const std::string_view> words) {
    return number >= 1 && number <= std::ssize(words) ? words[number - 1] : "";
}

Json TextOrNull(std::string_view text) {
    return text.empty() ? Json() : Json(text);
}

void SendTime(std::string_view eventName, int seconds) {
    PlReportHelper::SendCommonMessage(eventName, {{"time_cost", seconds}});
}

std::string DownloadKeyPrefix(PlAreaID area) {
    return Concat("level_download_save_key_", GetAreaInfo(area).name, "_");
}

// The property is a sum of bits, one for each thing that has ever happened to the download.
void AddDownloadState(const std::string& onceKey, int bit) {
    if (!ReportSink::TakeFirstTime(onceKey))
        return;
    const int total = AddToCount("DownloadState_SaveKey", bit);
    PlReportHelper::SendKeyValueMessage("subpkg_status", Concat(total), 0, "int");
}

bool IsNamedArea(PlAreaID area) {
    return area != PlAreaID::Non && !GetAreaInfo(area).name.empty();
}

} // namespace

void PlReportHelper::SendCommonMessage(std::string_view eventName, Json::Members parameters) {
    parameters.emplace(parameters.begin(), "event_name", eventName);
    ReportSink::PostRecord(SystemDefine::PL_COMMON_KEY, parameters);
}

void PlReportHelper::SendKeyValueMessage(std::string_view key, std::string_view value, int state,
                                         std::string_view type) {
    Debuger::Log("PL埋点 用户属性 key:", key, " value:", value);
    ReportSink::PostUserProperty(state, key, value, type);
}

void PlReportHelper::PublicContentReport(PlAreaID area, std::optional<std::string> sceneId, int pos) {
    ReportSink::PostRecord(
        SystemDefine::PL_PUBLIC_PROPERTY,
        {{"area_id", static_cast<int>(area)}, {"scene_id", sceneId ? Json(*sceneId) : Json()}, {"pos", pos}});
    if (const std::string_view music = GetAreaInfo(area).music; !music.empty())
        AudioManager::I().PlayMusic(std::string(music), true);
}

PlAreaID PlReportHelper::GetAreaIDByModeType(int modeType, int gameType) {
    if (modeType == 0) {
        const LevelMode* mode = LevelModes::Find(&LevelMode::gameType, static_cast<GameType>(gameType));
        return mode ? mode->area : PlAreaID::Non;
    }
    const auto area = static_cast<PlAreaID>(modeType);
    return IsNamedArea(area) && area < PlAreaID::TurnTable ? area : PlAreaID::Non;
}

void PlReportHelper::LevelStartReport() {
    SendCommonMessage("progre_start");
}

void PlReportHelper::LevelCompleteReport(int flag, int seconds, int score) {
    constexpr std::string_view flags[] = {"normal", "tools", "skip_ad", "skip_tools"};
    SendCommonMessage("progre_completed", {{"flags", WordFor(flag, flags)},
                                           {"time_cost", seconds},
                                           {"score", score},
                                           {"stars", ConfigurationManager::I().GetStarCount()}});
}

void PlReportHelper::LevelFailedReport(int seconds) {
    SendTime("progre_failed", seconds);
}

void PlReportHelper::LevelExitReport(int seconds) {
    SendTime("progre_exit", seconds);
}

void PlReportHelper::LevelRestartReport(int seconds) {
    SendTime("progre_replay", seconds);
}

void PlReportHelper::LevelStepReport(int flag, std::string_view stepId, int order, int seconds) {
    Json::Members fields{{"flags", flag == Tools ? "tools" : "normal"}, {"step_id", stepId}, {"step_order", order}};
    if (seconds > 0)
        fields.emplace_back("time_cost", seconds);
    SendCommonMessage("progre_step_completed", std::move(fields));
}

void PlReportHelper::LevelStepFailedReport(std::string_view stepId, int order) {
    SendCommonMessage("progre_step_failed", {{"step_id", stepId}, {"step_order", order}});
}

void PlReportHelper::LevelPassedReport(int type, std::string_view key) {
    if (ReportSink::TakeFirstTime(Concat("LevelPassedReportKey", key)))
        SendCommonMessage("progre_pass", {{"flags", type == 2 ? "skip" : "normal"}});
}

void PlReportHelper::LevelDownloadReport(bool success, PlAreaID area, std::string_view assetName) {
    if (ReportSink::TakeFirstTime(Concat(DownloadKeyPrefix(area), StringExtension::Head(assetName))))
        SendCommonMessage("progre_load", {{"flags", success ? "success" : "failed"}});
}

void PlReportHelper::ResetLevelDownLoadReport() {
    using enum PlAreaID;
    for (const PlAreaID area : {Decode, FindHide, FindObject, FindDifferent, Hallows_2021, Christmas_2021})
        Preferences::I().DeleteByPrefix(DownloadKeyPrefix(area));
}

void PlReportHelper::ResGetReport(std::string_view resEvtKey, std::string_view resId, int amount,
                                  std::string_view resEvtId) {
    const bool isPackage = !resEvtId.empty();
    Json::Members fields{{"res_id", isPackage ? "礼包" : resId}, {"res_evt_key", resEvtKey}, {"amount", amount}};
    if (isPackage)
        fields.emplace_back("res_evt_id", resEvtId);
    SendCommonMessage("res_get", std::move(fields));
}

void PlReportHelper::ResUseReport(std::string_view resId, std::string_view resEvtKey, int amount,
                                  std::string_view stepId, int order) {
    Json::Members fields{{"res_id", resId}, {"res_evt_key", resEvtKey}, {"amount", amount}};
    if (!stepId.empty())
        fields.emplace_back("step_id", stepId);
    if (order != -1)
        fields.emplace_back("step_order", order);
    Debuger::Log("res_use ", Json::Object(fields).Dump());
    SendCommonMessage("res_use", std::move(fields));
}

void PlReportHelper::PropReport(int type, int resId, std::string_view key, int64_t value, std::string_view subKey) {
    SendCommonMessage(
        "prop", {{"type", type}, {"res_id", resId}, {"res_evt_key", key}, {"amount", value}, {"key_sub", subKey}});
}

void PlReportHelper::BtnClickReport(std::string_view id, int flags) {
    Json::Members fields{{"button_id", id}};
    if (flags >= 0)
        fields.emplace_back("flags", flags);
    SendCommonMessage("button_click", std::move(fields));
}

void PlReportHelper::WindowShowReport(std::string_view id) {
    SendCommonMessage("popup_window", {{"popup_id", id}});
}

void PlReportHelper::TipsFeedbackReport(std::string_view target, std::string_view language, std::string_view button) {
    SendCommonMessage("tip_feedback",
                      {{"target_id", target}, {"language", language}, {"button_id", TextOrNull(button)}});
}

void PlReportHelper::LoginReport(int progre, int adCount, std::string_view loginType, bool isLogin) {
    SendCommonMessage(
        "login", {{"progre", progre}, {"ad_count", adCount}, {"login_type", loginType}, {"is_login", isLogin ? 1 : 0}});
}

void PlReportHelper::MuseumReport(std::string_view eventName, std::string_view target, std::string_view flags) {
    SendCommonMessage(eventName, {{"target_id", target}, {"flags", TextOrNull(flags)}});
}

void PlReportHelper::ArtBtnClickReport(int step) {
    constexpr std::string_view buttons[] = {"01start",        "02unlock_build", "03unlock_show", "04unlock_picture",
                                            "05coin",         "06upgrade",      "07money",       "08unlock_frame",
                                            "09show_picture", "10mission_1"};
    if (const std::string_view button = WordFor(step, buttons); !button.empty())
        SendCommonMessage("art_btnclick", {{"button_id", button}});
}

void PlReportHelper::MuseumTimeCostReport(int seconds) {
    SendTime("museum_time", seconds);
}

void PlReportHelper::DownLoadCouting(int state) {
    constexpr std::string_view targets[] = {"subpackage_start", "subpackage_end", "subpackage_error"};
    if (const std::string_view target = WordFor(state, targets); !target.empty())
        SendCommonMessage("counting", {{"target_key", "subpackage"}, {"target_id", target}});
}

void PlReportHelper::ChangeFirebaseDownloadState(int state) {
    AddDownloadState(Concat("Fcmdl_SaveKey", state), state == 1 ? 16 : state == 0 ? 32 : 0);
}

void PlReportHelper::ChangeGoogleDownloadState(int state) {
    AddDownloadState(Concat("Gpdl_SaveKey", state), state == 1 ? 4 : state == 0 ? 8 : 0);
}

std::string PlReportHelper::GetGlassADIdByAreaID(PlAreaID area) {
    return IsNamedArea(area) ? Concat("magnitier_", GetAreaInfo(area).name) : "magnitier";
}

std::string PlReportHelper::GetThreeStarPackageADKey(PlAreaID area) {
    return Concat("star_", GetAreaInfo(IsNamedArea(area) ? area : PlAreaID::Decode).name);
}

} // namespace vistrel
