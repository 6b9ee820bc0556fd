#include "shell/hub/MessageManager.h"

#include "core/base/Debuger.h"
#include "core/base/HostText.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/PlReportHelper.h"
#include "engine/data/Record.h"
#include "engine/draw/Screen.h"
#include "host/MessageFlow.h"
#include "host/Schedulers.h"
#include "host/VexelAgent.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/ads/HostAds.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/Gifts.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

template <class F> void Describe(F& f, IncentiveVideoButtons& r) {
    f("NextLevel", r.NextLevel);
    f("ReturnMenu", r.ReturnMenu);
    f("ReturnMuseum", r.ReturnMuseum);
    f("Restart", r.Restart);
    f("Leave", r.Leave);
}

namespace {

constexpr int askedAtStart[] = {
    SystemDefine::UnlockPet,
    SystemDefine::OldPlayerRequire,
    SystemDefine::HideMoreGame,
    SystemDefine::HideTimeOutCertificationBtn,
    SystemDefine::HideCertificationCloseBtn,
    SystemDefine::VexelDebugLog,
    SystemDefine::GetSelfADHeight,
    SystemDefine::GetAppChannel,
};

// The messages whose state is only kept in the preference store.
struct StoredState {
    int key;
    const char* preference;
    bool isSwitch = false; // anything but 1 is kept as 0
};

constexpr StoredState storedStates[] = {
    {SystemDefine::Weekcard_Free_Show, SystemDefine::WEEKCARD_FREE_SHOW_KEY, true},
    {SystemDefine::ShowWechatBtn, KeyValueUtils::COMMUNITY_WECHET_SHOW, true},
    {SystemDefine::HideMoreGame, KeyValueUtils::HIDE_MORE_GAME},
    {SystemDefine::HideTimeOutCertificationBtn, KeyValueUtils::HIDE_TIMEOUT_CERTIFICATIONBTN},
    {SystemDefine::HideCertificationCloseBtn, KeyValueUtils::HIDE_CERTIFICATION_CLOSEBTN},
    {SystemDefine::ShowComment, SystemDefine::ShowCommentKey},
    {SystemDefine::GetSelfADHeight, MessageManager::SelfADHeightKey},
};

// The messages that windows wait for.
constexpr int awaitedKeys[] = {SystemDefine::CloseCommentVice, SystemDefine::ListenNativeKey};

void OnConversionCode(const Message& msg) {
    if (msg.State == 1)
        GrantConversionCodeReward(HostText(msg));
}

void OnSettingState(const Message& msg) {
    if (HostText(msg).empty())
        return;
    if (const auto state = ParseRecord<SettingState>(HostText(msg)))
        GameCenterController::I().settingState = *state;
    else
        Log::Error("The host's setting state is unreadable: ", HostText(msg));
}

// An old player never becomes a new one again.
void OnPlayerType(const Message& msg) {
    if (!SystemDefine::IsOldPlayer() && (msg.State == 0 || msg.State == 1))
        KeyValueUtils::SetInt(SystemDefine::Player_Type, msg.State + 1);
}

// A host may repeat at each start what was bought. A card that has run out is held until the host confirms its end.
void OnWeekCard(const Message&) {
    if (!WeekCard::bought.IsHeld())
        WeekCard::bought.Start();
}

struct Handler {
    int key;
    void (*handle)(const Message& msg);
};

// clang-format off
constexpr Handler handlers[] = {
    {SystemDefine::ConversionCode,        OnConversionCode},
    {SystemDefine::UnlockPet,             [](const Message& m) { MessageManager::SetUnlockPetCondition(HostText(m)); }},
    {SystemDefine::IncentiveVideoButtons, [](const Message& m) { MessageManager::SetIncentiveVideoButtons(HostText(m)); }},
    {SystemDefine::ReceivePause,          [](const Message&) { UICenterMasterManager::I().PauseGame(); }},
    {SystemDefine::ReturnSwitch,          [](const Message& m) { GameCenterController::I().returnSwitchIndex = m.State; }},
    {SystemDefine::GetSettingState,       OnSettingState},
    {SystemDefine::OldPlayerRequire,      OnPlayerType},
    {SystemDefine::Weekcard_ReBuy,        OnWeekCard},
    {SystemDefine::VexelDebugLog,         [](const Message& m) { Debuger::I().EnableLog = m.State == 1; }},
    {SystemDefine::GetAppChannel,         [](const Message& m) { BlockAdManager::I().SetChannel(std::string(HostText(m))); }},
    {SystemDefine::RequireNotifyData,     [](const Message&) { NotifyHelper::SendNotifyData(); }},
    {SystemDefine::GetUserId,             [](const Message& m) { GameCenterController::I().UserId = HostText(m); }},
    {SystemDefine::GoogleDownloadState,   [](const Message& m) { PlReportHelper::ChangeGoogleDownloadState(m.State); }},
    {SystemDefine::SdkxInitOver,          [](const Message&) { GameCenterController::I().SdkXInitOver = true; }},
    {SystemDefine::SpecialGift,           [](const Message& m) { GrantSpecialGift(HostText(m)); }},
};
// clang-format on

void GiveFirstRunGifts() {
    if (!KeyValueUtils::HasKey(PlayerDataHelper::NEW_START_GAME_TIME))
        PlayerDataHelper::SetFirstInGameDay();
    if (!KeyValueUtils::HasKey(SystemDefine::NEW_GAMER_SCANNER)) {
        KeyValueUtils::SetInt(SystemDefine::NEW_GAMER_SCANNER, 1);
        PropsHelper::ChangeProp_Scanner(1);
    }
}

void PostTestAdList(std::string tag, std::string_view nameFormat) {
    constexpr int entries = 5;
    MsgAd list{.tag = std::move(tag)};
    for (int number = 1; number <= entries; ++number)
        list.adList.push_back({.position = 2 * number, .name = Format(nameFormat, number)});
    MessageFlow::SendMessage(SystemDefine::ADListCode, 0, list.ToText());
}

} // namespace

void MessageManager::Initialize() {
    Debuger::I().EnableLog = false; // until the host has answered

    const auto listen = [this](int key) { MessageFlow::Register(key, this, Schedulers::MainFramelet()); };
    std::ranges::for_each(handlers, listen, &Handler::key);
    std::ranges::for_each(storedStates, listen, &StoredState::key);
    std::ranges::for_each(awaitedKeys, listen);

    for (const int key : askedAtStart)
        VexelAgent::SendMessage(key, 0);
    GiveFirstRunGifts();
}

void MessageManager::OnMessageReceived(const Message& msg) {
    for (const Handler& handler : handlers)
        if (handler.key == msg.Key)
            return handler.handle(msg);
    for (const StoredState& stored : storedStates)
        if (stored.key == msg.Key)
            return KeyValueUtils::SetInt(stored.preference, stored.isSwitch ? msg.State == 1 : msg.State);

    if (msg.Key == SystemDefine::ListenNativeKey) {
        if (!HostText(msg).empty())
            Invoke(nativeKeyCall, std::string(HostText(msg)));
    } else if (const auto awaited = messageActions.find(msg.Key); awaited != messageActions.end()) {
        Invoke(awaited->second);
    }
}

void MessageManager::RegistMessageAction(int onlyTag, Owner owner, Action action) {
    messageActions[onlyTag] = WhileAlive(std::move(owner), std::move(action));
}

void MessageManager::RegisterNativeKeyAction(Owner owner, std::function<void(const std::string&)> action) {
    nativeKeyCall = WhileAlive(std::move(owner), std::move(action));
}

void MessageManager::SetIncentiveVideoButtons(std::string_view text) {
    if (text.empty())
        return;
    if (ParseRecord<IncentiveVideoButtons>(text))
        KeyValueUtils::SetString(IncentiveVideoButtonsFlag, text);
    else
        Log::Error("The host's switches of the video buttons are unreadable: ", text);
}

void MessageManager::SetUnlockPetCondition(std::string_view value) {
    if (!value.empty())
        KeyValueUtils::SetString(UnlockPetConditionFlag, value);
}

IncentiveVideoButtons MessageManager::GetIncentiveVideoButtons() {
    return ParseRecord<IncentiveVideoButtons>(KeyValueUtils::GetString(IncentiveVideoButtonsFlag))
        .value_or(IncentiveVideoButtons{});
}

void MessageManager::GetFindHideADTestList() {
    PostTestAdList(SystemDefine::adlist_findhide, "findhide_ad{0}");
}

// Spares: nothing in the game calls these.
void MessageManager::DeregisterMessageAction(int onlyTag) {
    messageActions.erase(onlyTag);
}

void MessageManager::SetSelfADHeight(int height) {
    KeyValueUtils::SetInt(SelfADHeightKey, height);
}

float MessageManager::GetSelfADHeight() {
    return SystemDefine::RealHeight() / Screen::I().pixelSize.y * KeyValueUtils::GetInt(SelfADHeightKey);
}

void MessageManager::GetDifferentFreeTestList() {
    PostTestAdList(SystemDefine::adlist_different_free, "different_free{0}");
}

void MessageManager::GetDifferentADTestList() {
    PostTestAdList(SystemDefine::adlist_different_ad, "different_ad{0}");
}

} // namespace vistrel
