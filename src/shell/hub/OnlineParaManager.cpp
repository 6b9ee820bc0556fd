#include "shell/hub/OnlineParaManager.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/Events.h"
#include "core/base/HostText.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/StoredRecord.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "engine/base/Time.h"
#include "engine/data/SaveStore.h"
#include "host/MessageFlow.h"
#include "host/NativeRecords.h"
#include "host/Schedulers.h"
#include "host/VexelAgent.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/Under18Helper.h"

namespace vistrel {

template <class F> void Describe(F& f, IOSTestflightInfo& r) {
    f("id", r.id);
    f("showType", r.showType);
    f("switch_on", r.switch_on);
    f("offset", r.offset);
    f("hour", r.hour);
    f("url", r.url);
}

template <class F> void Describe(F& f, MuseumVideoParam& r) {
    f("vaild", r.vaild);
    f("startLevel", r.startLevel);
    f("levelInterval", r.levelInterval);
    f("showInterval", r.showInterval);
}

template <class F> void Describe(F& f, NativeADOnlineParam& r) {
    f("valid", r.valid);
    f("cd", r.cd);
    f("delay", r.delay);
    f("probability", r.probability);
    f("cover", r.cover);
}

template <class F> void Describe(F& f, NativeADOnlineParams& r) {
    f("sucessWindow", r.sucessWindow);
    f("goalWindow", r.goalWindow);
    f("delWindow", r.delWindow);
}

namespace {

constexpr int pollCount = 7;
constexpr float firstPollSeconds = 3;
constexpr float nextPollSeconds = 5;

constexpr const char* bannedListKey = "Under18BannedList";
constexpr const char* nativeAdKey = "NativeADOnlineParams"; // in the preference store too
constexpr const char* communityKey = "Community_number";
constexpr const char* glassOffersKey = "PriceDiscriminate_Glass";
constexpr const char* scannerOffersKey = "PriceDiscriminate_Scanner";
constexpr const char* museumVideoKey = "MuseumVideoParam";
constexpr const char* questionnaireKey = "Questionnaire_OnlinePara";
constexpr const char* testflightKey = "IOSTestflight_OnlinePara";
constexpr const char* turnTableKey = "TurnTable_OnlinePara";
constexpr const char* secondTurnTableKey = "TurnTable_OnlinePara2";

void LogUnreadable(std::string_view what) {
    Log::Error("Vexel:在线参数转换失败:", what);
}

// Keeps a record that could be read, and then tells of it.
template <class Target, class T> bool Take(Target& target, std::optional<T> record, const Action& onTaken = {}) {
    if (!record)
        return false;
    target = std::move(*record);
    Invoke(onTaken);
    return true;
}

} // namespace

void OnlineParaManager::Initialize() {
    MessageFlow::Register(SystemDefine::GetOnlineParameter, this, Schedulers::MainFramelet());
    pollsLeft = pollCount;
    sinceLastPoll = 0;
    GetNotifyDatga();
    GetSavedBannedList();

    nativeADparams = LoadRecord<NativeADOnlineParams>(nativeAdKey).value_or(NativeADOnlineParams{});
    SaveStore::I().Write(PathUtilsEx::SavedDir() + "NativeADOnlineParam", ToJson(nativeADparams));
}

void OnlineParaManager::GetNotifyDatga() {
    Debuger::LogC("消息推送: 在线参数:" + KeyValueUtils::GetString(NotifyParam::SaveKey), 2);
    if (Take(notifyParam, LoadRecord<std::vector<NotifyParam>>(NotifyParam::SaveKey)))
        return;
    notifyParam.clear();
    for (const char* eventID : {"1_1", "2_1", "2_2", "2_3", "2_4", "2_5", "2_6", "3_1"})
        notifyParam.push_back({.eventID = eventID});
    SaveRecord(NotifyParam::SaveKey, notifyParam);
}

// Asking

std::string OnlineParaManager::GetParam(const std::string& key) {
    const auto answer =
        VexelAgent::CallNativeReturn<StringNativeData>(SystemDefine::GetOnlineParameter, StringNativeData(key));
    const std::string value = answer ? answer->Data.value_or("") : "";
    Debuger::LogC(Concat("获取在线参数:key:", key, "  值:", value));
    return value;
}

void OnlineParaManager::Update() {
    if (pollsLeft == 0 || !GameCenterController::I().StartGameOver)
        return;
    const bool isFirst = pollsLeft == pollCount;
    sinceLastPoll += Time::Delta();
    if (sinceLastPoll <= (isFirst ? firstPollSeconds : nextPollSeconds))
        return;
    sinceLastPoll = 0;
    if (isFirst || CheckNeedOnlinePara()) {
        --pollsLeft;
        GetOnlinePara();
    } else {
        pollsLeft = 0;
    }
}

bool OnlineParaManager::CheckNeedOnlinePara() const {
    const auto hasRows = [](const std::optional<OfferTable>& table) { return table && !table->empty(); };
    return !hasRows(OfferTables::I().glassInfo) || !hasRows(OfferTables::I().scannerInfo) || !questionnaireInfo ||
           !turnTableInfo || !IsDelUnlockConditionKnown();
}

bool OnlineParaManager::IsDelUnlockConditionKnown() const {
    return ABTest_030::GetDelUnlockCondition() >= 0 || DelUnlockCondition >= 0;
}

void OnlineParaManager::GetOnlinePara() {
    const auto fetch = [this](const std::string& key) { Apply(key, GetParam(key)); };
    if (!OfferTables::I().glassInfo)
        fetch(glassOffersKey);
    if (!OfferTables::I().scannerInfo)
        fetch(scannerOffersKey);
    if (!questionnaireInfo) {
        fetch(questionnaireKey);
        if (!questionnaireInfo) // the host may offer the survey without this parameter
            Invoke(questionnaireAction);
    }
    if (!turnTableInfo)
        fetch(ABTest_009::GetTurnTableParamKey());
    if (!iosTestflightInfo)
        fetch(testflightKey);
    if (!IsDelUnlockConditionKnown())
        FetchDelUnlockCondition();
}

void OnlineParaManager::FetchDelUnlockCondition() {
    const std::string text = GetParam(ABTest_030::GetDelUnlockParamKey());
    if (text.empty())
        return;
    DelUnlockCondition = ParseInt(text).value_or(0);
    if (DelUnlockCondition > 0)
        ABTest_030::SaveDelUnlockCondition(DelUnlockCondition);
}

// Receiving

void OnlineParaManager::OnMessageReceived(const Message& msg) {
    if (msg.Key != SystemDefine::GetOnlineParameter)
        return;
    const std::optional<Json> pushed = Json::Parse(HostText(msg));
    if (!pushed || !pushed->IsObject())
        return LogUnreadable(HostText(msg));

    const std::string key = (*pushed)["key"].AsString();
    const std::string context = (*pushed)["context"].AsString();
    Debuger::LogC(Concat("获取在线参数:key:", key, "  content:", context));
    if (key == bannedListKey)
        getOnlineBannedList = false;
    Apply(key, context);
}

void OnlineParaManager::Apply(std::string_view key, const std::string& text) {
    if (!text.empty() && !Accept(key, text))
        LogUnreadable(Concat(key, " ", text));
}

bool OnlineParaManager::Accept(std::string_view key, const std::string& text) {
    if (key == bannedListKey)
        return AcceptBannedList(text);
    if (key == nativeAdKey)
        return Take(nativeADparams, ParseRecord<NativeADOnlineParams>(text),
                    [this] { SaveRecord(nativeAdKey, nativeADparams); });
    if (key == museumVideoKey)
        return Take(museumVideoParam, ParseRecord<MuseumVideoParam>(text),
                    [this] { SaveRecord(Concat(OnlineParamSaveHeader, museumVideoKey), *museumVideoParam); });
    if (key == glassOffersKey)
        return Take(OfferTables::I().glassInfo, ParseOfferTable(text),
                    [&] { Debuger::LogC("获取到了限时 放大镜 配置文件:" + text); });
    if (key == scannerOffersKey)
        return Take(OfferTables::I().scannerInfo, ParseOfferTable(text),
                    [&] { Debuger::LogC("获取到了限时 扫描仪 配置文件" + text); });
    if (key == questionnaireKey)
        return Take(questionnaireInfo, ParseRecord<QuestionnaireInfo>(text), questionnaireAction);
    if (key == testflightKey)
        return Take(iosTestflightInfo, ParseRecord<IOSTestflightInfo>(text), iosTestflightAction);
    if (key == turnTableKey || key == secondTurnTableKey) {
        Debuger::Log("转盘在线参数:", text);
        return Take(turnTableInfo, ParseRecord<TurnTableInfo>(text), turnTableAction);
    }
    if (key == communityKey)
        QQqun = text;
    return true;
}

bool OnlineParaManager::AcceptBannedList(const std::string& text) {
    Debuger::LogC("屏蔽关卡：在线参数2：" + text);
    const std::optional<BannedList> online = ParseRecord<BannedList>(text);
    if (!online)
        return Trim(text) == "null";
    if (bannedList && Under18Helper::IsSameBannedList(*bannedList, *online))
        return true;

    bannedList = online;
    SaveRecord(BannedList::SaveKey, *bannedList);
    LevelStore::I().CheckUnlockNextLevel_Decode(false);
    Invoke(bannedListAction);
    BannedListGetEvent::Trigger("banned");
    return true;
}

void OnlineParaManager::RegisterQuestionnaire(Owner owner, Action action) {
    questionnaireAction = WhileAlive(std::move(owner), std::move(action));
}

void OnlineParaManager::RegisterTurnTable(Owner owner, Action action) {
    turnTableAction = WhileAlive(std::move(owner), std::move(action));
}

void OnlineParaManager::RegisterIOSTestflight(Owner owner, Action action) {
    iosTestflightAction = WhileAlive(std::move(owner), std::move(action));
}

void OnlineParaManager::RegisterBannedListAction(Owner owner, Action action) {
    bannedListAction = WhileAlive(std::move(owner), std::move(action));
}

// What is kept

void OnlineParaManager::GetSavedBannedList() {
    Take(bannedList, LoadRecord<BannedList>(BannedList::SaveKey));
}

// Spares: nothing in the game calls these.
void OnlineParaManager::GetOnlineParamter(const std::string& key) {
    VexelAgent::SendMessage(SystemDefine::GetOnlineParameter, 0,
                            Json::Object({{"key", key}, {"context", nullptr}}).Dump());
}

void OnlineParaManager::InitDecodeIndexList() {
    decodeIndexList.clear();
    for (const DecodeChapterConfig& chapter : LevelStore::I().decodeConfig)
        for (const NormalLevelConfig& level : chapter.levels)
            decodeIndexList.push_back(StringExtension::Head(level.assetName));
}

void OnlineParaManager::SetDecodeIndesList(const std::vector<int>& bannedIDs) {
    for (const int id : bannedIDs)
        if (const auto found = std::ranges::find(decodeIndexList, std::to_string(id)); found != decodeIndexList.end())
            decodeIndexList.erase(found);
}

void OnlineParaManager::SaveOnlineParam(std::string_view key, std::string_view value) {
    KeyValueUtils::SetString(key, value);
}

std::string OnlineParaManager::GetLocalOnlineParam(std::string_view key) {
    return KeyValueUtils::GetString(key);
}

} // namespace vistrel
