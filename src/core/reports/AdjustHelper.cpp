/*
 * Builds the game's analytics reports and hands them on. Attribution events look up a token in the
 * settings by occasion and post it through SendMessage; those meant to go out once leave a mark in
 * the key-value store first. Other reports are turned into JSON or plain text and go to
 * ReportSink, or pass as separate values to PlReportHelper. The ToCustomString overloads flatten
 * lists into text.
 */
#include "core/reports/AdjustHelper.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/reports/PlReportHelper.h"
#include "core/reports/ReportSink.h"
#include "engine/data/Record.h"
#include "engine/data/Settings.h"

namespace vistrel {

// The quoted names become the keys of the JSON that ToJsonText writes, so a member can be renamed
// without changing the report as long as its string stays.
template <class F> void Describe(F& f, AdjustHelper::ADEvent_Old& r) {
    f("stage_type", r.stage_type);
    f("stage", r.stage);
    f("stage_sub", r.stage_sub);
    f("type", r.type);
    f("type_sub", r.type_sub);
    f("channel", r.channel);
    f("channel_sub", r.channel_sub);
    f("reward_type", r.reward_type);
    f("reward_num", r.reward_num);
    f("reward_num_sub", r.reward_num_sub);
    f("result", r.result);
}

template <class F> void Describe(F& f, AdjustHelper::PurchaseEvent& r) {
    f("order_id", r.order_id);
    f("stage_type", r.stage_type);
    f("stage", r.stage);
    f("stage_sub", r.stage_sub);
    f("channel", r.channel);
    f("currency_ype", r.currency_ype);
    f("pay_amount", r.pay_amount);
    f("price", r.price);
    f("product_id", r.product_id);
    f("product_num", r.product_num);
    f("num_before", r.num_before);
}

template <class F> void Describe(F& f, AdjustHelper::StageEvent_Old& r) {
    f("stage_type", r.stage_type);
    f("stage", r.stage);
    f("stage_sub", r.stage_sub);
    f("play_time", r.play_time);
    f("energy_num", r.energy_num);
    f("keep_tool", r.keep_tool);
    f("use_tool", r.use_tool);
    f("steps_design", r.steps_design);
    f("steps_time", r.steps_time);
    f("score", r.score);
    f("result", r.result);
}

template <class F> void Describe(F& f, AdjustHelper::GalleryControlEvent& r) {
    f("control", r.control);
    f("layer", r.layer);
    f("control_sub", r.control_sub);
    f("control_type", r.control_type);
    f("change_before", r.change_before);
    f("change_after", r.change_after);
    f("cost_type", r.cost_type);
    f("cost_num", r.cost_num);
}

namespace {

constexpr std::string_view museumCoinResId = "4";

// Lives in memory only. It starts at -1, which no real total equals, so the first call of each run
// reports the stars even when there are none.
struct ReportedStars : Single<ReportedStars> {
    int total = -1;
};

// The occasion is a path below "attribution": "decodeFinished.7" reads
// "attribution.decodeFinished.7". The result may be a single token or, as for "stars", a table of
// them.
const Json& Tokens(std::string_view occasion) {
    return Settings::I()[Concat("attribution.", occasion)];
}

// The mark belongs to the token, not to the occasion. Two occasions that share a token send it
// once between them, and a token replaced in the settings counts as unsent.
std::string SentKey(std::string_view token) {
    return Concat("adsk", token);
}

// An empty token leaves no mark, so an occasion that is given its token later can still be sent.
void SendOnce(const std::string& token) {
    if (token.empty() || AdjustHelper::HasAdjustReportKey(token))
        return;
    // Marked before it is sent: a token goes out at most once, and a send that fails is not
    // repeated.
    AdjustHelper::WriteAdjustReport(token);
    AdjustHelper::SendMessage(token);
}

// For an occasion whose tokens are listed by the number that earns them.
void SendReached(std::string_view occasion, int number) {
    // Goes through all thresholds, so a jump past several sends each of them. With entries for 10,
    // 50 and 100, a total of 60 sends the first two, less those already marked. Keys that are not
    // numbers are skipped.
    for (const auto& [threshold, token] : Tokens(occasion).Entries())
        if (const std::optional<int> needed = ParseInt(threshold); needed && number >= *needed)
            SendOnce(token.AsString());
}

template <class T, class F> std::string JoinEach(const std::vector<T>& list, F toText) {
    std::vector<std::string> texts;
    for (const T& item : list)
        texts.push_back(toText(item));
    return Join(texts, ",");
}

} // namespace

std::string AdjustHelper::ADEvent_Old::ToText() const {
    return ToJsonText(*this);
}

// Works on a copy, so one event can be kept and reported with different results in turn.
std::string AdjustHelper::ADEvent_Old::WithResult(std::string_view newResult) const {
    ADEvent_Old event = *this;
    event.result = newResult;
    return event.ToText();
}

std::string AdjustHelper::PurchaseEvent::ToText() const {
    return ToJsonText(*this);
}

void AdjustHelper::SendMessage(std::string_view token) {
    if (token.empty())
        return;
    Debuger::Log("Attribution event sent"); // the token is a setting, and stays out of the log
    ReportSink::PostText(SystemDefine::AdjustCode, 0, token);
}

// Only the presence of the key counts; the 1 stored with it is never read here.
bool AdjustHelper::HasAdjustReportKey(std::string_view token) {
    return KeyValueUtils::HasKey(SentKey(token));
}

void AdjustHelper::WriteAdjustReport(std::string_view token) {
    KeyValueUtils::SetInt(SentKey(token), 1);
}

// Checks and leaves no mark, so it sends each time it is called, unlike SendOccasionOnce.
void AdjustHelper::SendOccasion(std::string_view occasion) {
    SendMessage(Tokens(occasion).AsString());
}

void AdjustHelper::SendOccasionOnce(std::string_view occasion) {
    SendOnce(Tokens(occasion).AsString());
}

void AdjustHelper::SendStarReport() {
    const int total = ConfigurationManager::I().GetStarCount();
    // exchange stores the new total and returns the old one, so an unchanged total is not reported
    // twice in a row. A rise from 12 to 13 is reported, and so is a fall.
    if (std::exchange(ReportedStars::I().total, total) != total)
        PlReportHelper::SendKeyValueMessage("stars", Concat(total), 0, "int");
    // Runs even when the total is unchanged; the stored marks keep milestones from repeating
    // across runs.
    SendReached("stars", total);
}

// Matches the exact level, unlike the star thresholds: finishing level 7 does not make up for a
// missed level 6.
void AdjustHelper::SendFinishDecodeLevelReport(int level) {
    SendOccasionOnce(Concat("decodeFinished.", level));
}

std::string AdjustHelper::GetADEventMsg(std::string_view id, std::string_view layer) {
    return Json::Object({{"id", id}, {"layer", layer}}).Dump();
}

void AdjustHelper::SendADEventNew(std::string_view id, int state, std::string_view layer) {
    ReportSink::PostText(SystemDefine::DEPTHREPORT_AD, state, GetADEventMsg(id, layer));
}

// Takes text that is already serialized, such as that of ADEvent_Old::ToText or WithResult; empty
// text means there is nothing to report.
void AdjustHelper::SendADEvent(std::string_view text) {
    if (!text.empty())
        ReportSink::PostLegacy("ad", text);
}

void AdjustHelper::SendStageEvent(const StageEvent_Old& event) {
    ReportSink::PostLegacy("stage", ToJsonText(event));
}

void AdjustHelper::SendGalleryControlEvent(const GalleryControlEvent& event) {
    ReportSink::PostLegacy("gallery_control", ToJsonText(event));
}

void AdjustHelper::SendPageOpenEvent(std::string_view name, int state) {
    ReportSink::PostText(SystemDefine::DEPTHREPORT_PAGE_OPEN, state, name);
}

void AdjustHelper::SendPageClosedEvent(std::string_view name, int state) {
    ReportSink::PostText(SystemDefine::DEPTHREPORT_PAGE_CLOSED, state, name);
}

void AdjustHelper::SendPurchaseMsg(std::string_view productId, double price, Text priceCode, Text orderId, int result) {
    const Json report = Json::Object({{"product_id", productId},
                                      {"price", price},
                                      {"price_code", ToJson(priceCode)},
                                      {"order_id", ToJson(orderId)},
                                      {"result", result}});
    ReportSink::PostText(SystemDefine::DEPTHREPORT_PUCHASE, 0, report.Dump());
}

// The JSON built here is only logged. What goes out is the PropReport call, which carries neither
// res_value_keep nor position. Resource "4" is logged and then left out; the comparison is on
// text, so the id must be written exactly so.
void AdjustHelper::SendPropsDepthReport(int type, std::string_view resId, std::string_view resValue,
                                        std::string_view resValueKeep, std::string_view key, std::string_view keySub,
                                        int64_t position) {
    const Json report = Json::Object({{"type", type},
                                      {"res_id", resId},
                                      {"res_value", resValue},
                                      {"res_value_keep", resValueKeep},
                                      {"key", key},
                                      {"key_sub", keySub},
                                      {"position", position}});
    Debuger::Log("PropsDepthReport ", report.Dump());
    // An amount of money, such as "1.5K", is no number; its report still goes out.
    if (resId != museumCoinResId)
        PlReportHelper::PropReport(type, ParseInt(resId).value_or(0), key, ParseInt64(resValue).value_or(0), keySub);
}

void AdjustHelper::SendMuseumDepthReport(std::string_view key, std::string_view layer, std::string_view targetId,
                                         std::string_view targetSubId, int valueBefore, int valueAfter,
                                         std::string_view useTools, std::string_view gainTools) {
    const Json report = Json::Object({{"key", key},
                                      {"layer", layer},
                                      {"target_id", targetId},
                                      {"target_sub_id", targetSubId},
                                      {"value_before", valueBefore},
                                      {"value_after", valueAfter},
                                      {"use_tools", useTools},
                                      {"gain_tools", gainTools}});
    // Serialized once, so the log shows the very text that is posted.
    const std::string text = report.Dump();
    Debuger::Log("深度打点-美术馆： msg:", text);
    ReportSink::PostText(SystemDefine::DEPTHREPORT_MUSEUM, 0, text);
}

// Goes through PlReportHelper under one fixed event name, with the button's key as its value, and
// not through the JSON report above.
void AdjustHelper::SendMuseumBtnDepthReport(std::string_view key) {
    PlReportHelper::MuseumReport("art_btnclick", key);
}

// Order and duplicates are kept: {3, 1, 3} becomes "3,1,3".
std::string AdjustHelper::ToCustomString(const std::vector<int>& list) {
    return JoinEach(list, [](int number) { return Concat(number); });
}

// Pairs of id and quantity: 5 of prop 2 and 1 of prop 7 become "2:5,7:1".
std::string AdjustHelper::ToCustomString(const std::vector<PropClip>& list) {
    return JoinEach(list, [](const PropClip& clip) { return Concat(clip.PropID, ":", clip.PropQuantity); });
}

// The same layout as for props, with the step's Index before the colon and its Time after it.
std::string AdjustHelper::ToCustomString(const std::vector<Step>& list) {
    return JoinEach(list, [](const Step& step) { return Concat(step.Index, ":", step.Time); });
}

} // namespace vistrel
