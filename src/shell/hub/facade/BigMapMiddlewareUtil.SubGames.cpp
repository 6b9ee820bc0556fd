#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "core/base/SystemDefine.h"
#include "core/content/AddressUtils.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/TableADHelper.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/hub/WindowRoles.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

// The part of the maps' facade that depends on which game runs.

namespace vistrel {
namespace {

struct SubGame {
    SubGameType type;
    PlAreaID area;
    ReddotType redDot;
    std::string_view adScene;
};

// The first also stands in for the mini map and the replay, where ads and reports need an area.
constexpr SubGame subGames[] = {
    {SubGameType::FindLarge, PlAreaID::FindLarge, ReddotType::BigMap, "bigmap"},
    {SubGameType::BlackWhite, PlAreaID::BlackWhite, ReddotType::BlackWhite, "blackwhite"},
    {SubGameType::AI, PlAreaID::AIFind, ReddotType::AIFind, "cleanroom"},
    {SubGameType::Detective, PlAreaID::Del2, ReddotType::Del2, defaultAdScene},
};

constexpr const char* infiniteGlassProducts[] = {SystemDefine::sku_infinite_glass, SystemDefine::sku_infinite_glass_b,
                                                 SystemDefine::sku_infinite_glass_only};

struct State : Single<State> {
    SubGameType gameType = SubGameType::FindLarge;
    std::optional<std::string> sceneID;
    int pos = 0;
    bool unlockAllLevel = false;
    IMapApplication* maps = nullptr;
    Owner mapsOwner = Owner::None();
};

const SubGame& BookedAs(SubGameType type) {
    const SubGame* found = std::ranges::find(subGames, type, &SubGame::type);
    return found == std::end(subGames) ? subGames[0] : *found;
}

// Null for the mini map, which has no area.
const SubGame* Enterable(SubGameType type) {
    if (type == SubGameType::MiniMap)
        return nullptr;
    if (BookedAs(type).type != type)
        throw std::out_of_range("gameType");
    return &BookedAs(type);
}

bool IsMap(SubGameType type) {
    return type == SubGameType::FindLarge || type == SubGameType::BlackWhite || type == SubGameType::AI;
}

IMapApplication* Maps() {
    return State::I().mapsOwner.IsAlive() ? State::I().maps : nullptr;
}

ISubGameMenu* Menu() {
    return UICenterMasterManager::I().GetGameWindowScript<ISubGameMenu>(WindowID_Menu);
}

void ReportContent(PlAreaID area) {
    PlReportHelper::PublicContentReport(area, State::I().sceneID, State::I().pos);
}

// An empty action stays empty: a pause window without a restart action greys that button.
Action Owned(Owner owner, Action action) {
    return action ? Action(WhileAlive(std::move(owner), std::move(action))) : Action();
}

void ShowInterstitial(TableADHelper::Exit exit, std::string_view scene, Action continuation = {}) {
    TableADHelper::ShowAdIns(TableADHelper::GetADID(exit),
                             TableADHelper::GetScenID(BigMapMiddlewareUtil::GetCurAreaID()), scene,
                             std::move(continuation));
}

} // namespace

void BigMapMiddlewareUtil::EnterGame(SubGameType gameType) {
    ISubGameMenu* menu = Menu();
    if (menu)
        menu->ChangeVisiable(false);
    State::I().gameType = gameType;
    const SubGame* game = Enterable(gameType);
    if (!game)
        return;
    if (menu)
        menu->EnterSubGame(game->area);
    ReddotEvent::Trigger(game->redDot, false);
    UnlockModeUtils::CheckOtherModeBtnReport(true, gameType);
    UnlockModeUtils::ChangeOtherModeBtnReport(UnlockModeUtils::reportDone, gameType);
}

void BigMapMiddlewareUtil::EnterLevel(SubGameType gameType, std::string sceneID, int pos) {
    if (const SubGame* game = Enterable(gameType))
        PlReportHelper::PublicContentReport(game->area, sceneID, pos);
    State::I().sceneID = std::move(sceneID);
    State::I().pos = pos;
}

void BigMapMiddlewareUtil::ExitGame(SubGameType gameType) {
    ISubGameMenu* menu = Menu();
    if (menu)
        menu->ChangeVisiable(true);
    if (const SubGame* game = Enterable(gameType); game && menu)
        menu->ExitSubGame(game->area);
    PurchaseManager::I().UnRegisterPurchaseAction(SystemDefine::SkuTakeoutad());
    for (const char* id : infiniteGlassProducts)
        PurchaseManager::I().UnRegisterPurchaseAction(id);
}

void BigMapMiddlewareUtil::RegistInfiniteGlassPurchaseAction(Owner owner, Action action) {
    for (const char* id : infiniteGlassProducts)
        PurchaseManager::I().RegisterPurchaseAction(id, owner, action);
}

SubGameType BigMapMiddlewareUtil::CurGameType() {
    return State::I().gameType;
}

PlAreaID BigMapMiddlewareUtil::GetCurAreaID() {
    return BookedAs(CurGameType()).area;
}

// The maps

void BigMapMiddlewareUtil::SetMapApplication(Owner owner, IMapApplication& application) {
    State::I().maps = &application;
    State::I().mapsOwner = std::move(owner);
}

void BigMapMiddlewareUtil::ShowLevelList(std::function<void(Node&)> completeAction, SubGameType gameType) {
    if (Maps() && IsMap(gameType))
        Maps()->ShowLevelList(gameType, std::move(completeAction));
}

void BigMapMiddlewareUtil::ReleaseLevelList(SubGameType gameType, bool releaseRes) {
    if (Maps() && IsMap(gameType))
        Maps()->ReleaseLevelList(gameType, releaseRes);
}

void BigMapMiddlewareUtil::ReleaseAll() {
    if (!Maps())
        return;
    if (ISubGameMenu* menu = Menu())
        menu->ReleaseSubGameList();
    std::exchange(State::I().maps, nullptr)->ReleaseAll();
    AddressUtils::I().ReleaseTarType(AddressType::BigMap);
    GameCenterController::ForceClearUnUseAsset();
}

void BigMapMiddlewareUtil::OnExitApp() {
    if (Maps())
        Maps()->AppExitTrackEvent();
}

bool BigMapMiddlewareUtil::IsUnlockAllLevel() {
    return State::I().unlockAllLevel;
}

void BigMapMiddlewareUtil::SetUnlockAllLevel(bool unlock) {
    State::I().unlockAllLevel = unlock;
}

// Ads

int BigMapMiddlewareUtil::GetAutoInterstitialCd(SubGameType gameType) {
    return AdManager::I().GetInsAutoCd(BookedAs(IsMap(gameType) ? gameType : SubGameType::FindLarge).adScene);
}

void BigMapMiddlewareUtil::ShowAd(AdType type, Owner owner, std::function<void(AdResult)> callback,
                                  std::string_view adID, int magnifiers) {
    const std::string_view scene = BookedAs(CurGameType()).adScene;
    const Action complete = WhileAlive(owner, [callback] { Invoke(callback, AdResult::COMPLETE); });
    if (type == AdType::BANNER)
        AdManager::I().ShowBanner("", scene);
    else if (type == AdType::VIDEO)
        VideoOffer{
            .video = AdDefine::AD_BigMap, .adId = std::string(adID), .contexts = {Concat(magnifiers)}, .scene = scene}
            .Ask({.pay = complete, .owner = std::move(owner)});
    else if (type == AdType::INTERSTITIAL && GameCenterController::I().CanSendAD())
        ShowInterstitial(TableADHelper::NextStage, scene, complete);
    else if (type == AdType::INTERSTITIAL)
        complete();
}

// Windows

void BigMapMiddlewareUtil::PauseBtnOnClick(Owner owner, Action restartAction, Action closeAction,
                                           Action continueAction) {
    const Action back = [close = Owned(owner, std::move(closeAction))] {
        Invoke(close);
        if (Maps() && CurGameType() != SubGameType::Detective)
            Maps()->ShowMapListLayer();
        ShowInterstitial(TableADHelper::StageList, defaultAdScene);
    };
    UICenterMasterManager::I().ShowWindow(WindowID_Pause,
                                          PauseContextData{.closeCallback = Owned(owner, std::move(continueAction)),
                                                           .restartCallback = Owned(owner, std::move(restartAction)),
                                                           .backCallback = back});
}

bool BigMapMiddlewareUtil::ShopBtnOnClick(PlAreaID areaId, Owner owner, Action closeAction) {
    if (!GameCenterController::I().CanClickBtn())
        return false;
    const Action onClose = [close = Owned(std::move(owner), std::move(closeAction))] {
        Invoke(close);
        ReportContent(GetCurAreaID());
    };
    const int area = static_cast<int>(areaId);
    GameCenterController::I().ShowShopWindow(
        {ShopContextData{.CloseCallback = onClose, .GameType = area, .area_id = area}});
    ReportContent(areaId);
    return true;
}

} // namespace vistrel
