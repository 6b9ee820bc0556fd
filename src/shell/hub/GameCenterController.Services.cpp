#include "shell/hub/GameCenterController.h"
#include "core/base/Debuger.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/LevelStore.h"
#include "core/config/PlayerStore.h"
#include "core/content/TexturePool.h"
#include "core/time/PersistentDate.h"
#include "engine/base/Random.h"
#include "engine/data/Settings.h"
#include "engine/scene/Templates.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"
#include "host/text/I18n.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/hub/WindowRoles.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace vistrel {
namespace {

struct NativeADData : INativeDataWriter {
    NativeADData(std::string id, int px, int sceneID) : nativeADID(std::move(id)), px(px), huaweiSceneID(sceneID) {}

    void Writer(NativeDataWriter& writer) const override {
        writer.WriteString(nativeADID);
        writer.WriteString(std::to_string(px));
        writer.Write(huaweiSceneID);
    }

    std::string nativeADID;
    int px;
    int32_t huaweiSceneID;
};

struct NativeAdPlace {
    const char* name; // also the preference key of its cool-down
    NativeADOnlineParam NativeADOnlineParams::* param;
    int hostScene;
};

// By NativeADType.
constexpr NativeAdPlace nativeAdPlaces[] = {
    {"SucessWindow", &NativeADOnlineParams::sucessWindow, 32},
    {"GoalWindow", &NativeADOnlineParams::goalWindow, 33},
    {"DelWindow", &NativeADOnlineParams::delWindow, 34},
};

bool Draw(int percent) {
    return percent > 0 && (percent >= 100 || Random::Range(1, 101) <= percent);
}

IAdLockedList* ActiveList(WindowID id) {
    UIWindowBase* window = UICenterMasterManager::I().GetGameWindow(id);
    return window && window->GetNode().IsActive() ? dynamic_cast<IAdLockedList*>(window) : nullptr;
}

} // namespace

void GameCenterController::ChangeLanguaue(SystemLanguageExtend language) {
    PlayerStore::I().props.language = language.Code();
    PlayerStore::I().WriteProps();
    I18n::I().SetCurrentLanguageExtend(language);
    BigMapMiddlewareUtil::RefreshText();
}

// Shop and ads

void GameCenterController::ShowShopWindow(const ShowWindowData& data) {
    UICenterMasterManager::I().ShowWindow(WindowID_Shop2Window, data);
}

void GameCenterController::UnlockAllADLevel() {
    IAdLockedList* list = ActiveList(WindowID_Chapter);
    if (!list)
        list = ActiveList(WindowID_Menu);
    if (list)
        Guard("a list of levels", [&] { list->UnlockAllADLevel(); });
    else
        Debuger::Log("menu页面不存在");
    LevelStore::I().UnlockAllADLevelInfo();
}

int GameCenterController::GetStarCount() const {
    return ConfigurationManager::I().GetStarCount();
}

bool GameCenterController::CanSendAD() const {
    return !PurchaseManager::HasTakeOutAd();
}

std::string GameCenterController::NativeADID_1() {
    return Settings::I()["nativeAds.first"].AsString();
}

std::string GameCenterController::NativeADID_2() {
    return Settings::I()["nativeAds.second"].AsString();
}

void GameCenterController::ShowNativeAd(const std::string& id, int sceneID, int px) {
    Debuger::LogC(Format("显示原生广告id:{0} 场景编号:{1} 空白高度:{2}", id, sceneID, px), 3);
    VexelAgent::CallNative(SystemDefine::ShowNativeAD, NativeADData(id, px, sceneID));
}

void GameCenterController::HideNativeAd(const std::string& id) {
    Debuger::LogC("隐藏原生广告id:" + id, 3);
    VexelAgent::CallNative(SystemDefine::HideNativeAD, StringNativeData(id));
}

// Changes of the boosters

void GameCenterController::AddPropChangeListener(PlAreaID areaID, int id, Owner owner, Action action) {
    areaPropListeners[areaID][id].Add(std::move(owner), std::move(action));
}

void GameCenterController::RemovePropChangeListener(PlAreaID areaID) {
    // Emptied and not erased: a listener may leave while the areas are being walked.
    for (auto& [id, listeners] : areaPropListeners[areaID])
        listeners.Clear();
}

void GameCenterController::AddPropChangeListener(Owner owner, Action action) {
    RemovePropChangeListener(owner);
    AddPropChangeListener(PlAreaID::Non, anyProp, std::move(owner), std::move(action));
}

void GameCenterController::RemovePropChangeListener(const Owner& owner) {
    areaPropListeners[PlAreaID::Non][anyProp].Remove(owner);
}

void GameCenterController::OnMMEvent(const PropChangeEvent& event) {
    const auto tellAreas = [this](int id) {
        for (auto& [area, listeners] : areaPropListeners)
            listeners[id].Emit();
    };
    const BoosterKind* booster = FindRow(boosterKinds, &BoosterKind::changeEvent, event.EventType);
    if (!booster)
        return tellAreas(anyProp);
    if (booster->id == PropID::Scanner)
        tellAreas(PropID::Glass);
    tellAreas(booster->id);
}

// Pop-ups

Node& GameCenterController::Popup(std::string_view name) {
    if (Node* made = FindPopupNode(name))
        return *made;
    Node& node = Templates::I().Instantiate(Concat("UIPrefab/", name), UICenterMasterManager::I().UITopWidowRoot());
    popups[std::string(name)] = node;
    return node;
}

Node* GameCenterController::FindPopupNode(std::string_view name) const {
    const auto found = popups.find(name);
    Node* node = found == popups.end() ? nullptr : found->second.Get();
    return node && !node->IsDoomed() ? node : nullptr;
}

// Memory

void GameCenterController::ReleaseOtherMode(PlAreaID areaID) {
    using enum PlAreaID;
    if (areaID != Detective && areaID != FindLarge && areaID != BlackWhite && areaID != AIFind)
        BigMapMiddlewareUtil::ReleaseAll();
}

void GameCenterController::ForceGC() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

// All other assets go by themselves with their last user.
void GameCenterController::ForceClearUnUseAsset() {
    TexturePool::CheckPool();
}

// Spares: nothing in the game calls these.
bool GameCenterController::ShowTypeNativeAd(NativeADType type, int px) {
    const NativeAdPlace& place = nativeAdPlaces[static_cast<int>(type)];
    const NativeADOnlineParam& param = OnlineParaManager::I().nativeADparams.*place.param;
    if (!param.valid || !Draw(param.probability) || !CanShowNativeAD(place.name, param.cd))
        return false;
    ShowNativeAd(NativeADID_2(), place.hostScene, param.cover ? px : 0);
    return true;
}

bool GameCenterController::CanShowNativeAD(std::string_view key, int cd) {
    if (PersistentDate::GetCurrentTimestamp() - cd < PersistentDate::LoadPastTimestamp(key))
        return false;
    PersistentDate::SaveTimestamp(key);
    return true;
}

} // namespace vistrel
