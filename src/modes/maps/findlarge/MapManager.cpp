#include "modes/maps/findlarge/MapManager.h"

#include "engine/ui/SpriteEffects.h"
#include "modes/maps/findlarge/MapList.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/findlarge/MapUI.h"
#include "modes/maps/findlarge/MiniMap.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/GuideUI.h"
#include "modes/maps/shell/SoundEffectDef.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::maps {
namespace {

constexpr float usualZoom = 12;
constexpr float farthestZoom = 19;
constexpr Vec2 cameraStart{0, 15};
constexpr Vec2 MiniMapPosDelta{0, 4};

} // namespace

MapManager::MapManager() : MapModuleBase(SubGameType::FindLarge) {
    BGSizeX = MapLevelData::mapSize.x;
    BGSizeY = MapLevelData::mapSize.y;
    ZoomMin = 6;
    ZoomDefault = usualZoom;
}

MapManager* MapManager::Instance() {
    return static_cast<MapManager*>(AppStart::FindMapModule(SubGameType::FindLarge));
}

// The list

void MapManager::LoadAllConfig(Action call) {
    // The cells of a list that stands point into what was loaded.
    if (!List) {
        AllMapConfig config = AllMapConfig::Load();
        if (!MapSaveManager::I().LoadSave(config))
            GameUtility::ShowTip(GameUtility::GetText("Bm_saveDamaged"));
        CurMapData = nullptr;
        CurLevelData = nullptr;
        Dic_AllMapConfig.clear();
        for (MapConfig& map : config.AllMaps)
            if (!GetMap(map.ID))
                Dic_AllMapConfig.emplace_back(std::move(map));
    }
    Invoke(call);
}

MapData* MapManager::GetMap(std::string_view mapID) {
    const auto found = std::ranges::find_if(Dic_AllMapConfig, [&](const MapData& map) { return map.Data.ID == mapID; });
    return found == Dic_AllMapConfig.end() ? nullptr : &*found;
}

void MapManager::LoadListUI(AppStart::ListAction completeAction) {
    if (!List) {
        List = CommonUtils::Instantiate("MapList", *AppStart::I().LevelListRoot).Get<MapList>();
        List->Init();
        RegUI(UIType::List, *List);
    }
    List->Show(true);
    Invoke(completeAction, List->GetNode());
}

void MapManager::ReleaseMapList(bool releaseRes) {
    if (GetIsInMap())
        ShowMapListLayer();
    MapModuleBase::ReleaseMapList(releaseRes);
    List = nullptr;
    Hud = nullptr;
}

void MapManager::RefreshText() {
    if (List)
        List->Refresh_MapList();
}

// Into a level

void MapManager::InitMainUI() {
    if (!Hud) {
        Hud = CommonUtils::Instantiate("MapUI", *AppStart::I().RealUIRoot).Get<MapUI>();
        Hud->Init();
        RegUI(UIType::Game, *Hud);
    }
    if (!Guide) {
        Guide = CommonUtils::Instantiate("GuideUI", *UIRoot).Get<GuideUI>();
        Guide->Init();
        Guide->Show(false);
        MiniMask = CommonUtils::Instantiate("MiniMask", *Root);
        MiniMask->SetLayers(MapLayer::MiniGame);
        MiniMapCamera = &MiniMask->Add<Camera>();
        MiniMapCamera->layerMask = 1 << MapLayer::MiniGame;
    }
    Hud->SetNodeActive(true);
}

void MapManager::ResetCamera(bool isInGame, bool isUITop) {
    MapModuleBase::ResetCamera(isInGame, isUITop);
    if (!isUITop) {
        CommonUtils::ClearTack();
        CommonUtils::RegisterCamera(AniCamera, true);
        CommonUtils::RegisterCamera(nullptr, true);
    }
    CommonUtils::RegisterCamera(MiniMapCamera, true);
}

void MapManager::LoadMap(const std::string& mapID, int levelID) {
    MapData* map = GetMap(mapID);
    if (!map)
        return;
    levelToLoad = levelID;
    InitMainUI();
    if (List)
        List->HideGray();
    // Until the map has taken the menu's place, the key would ask whether to leave the game.
    PopupGate& backKey = GameCenterController::I().CanPopWindow;
    backKey.Hold(Hud.Get());
    Hud->yun->Show([this, map, &backKey] {
        backKey.Release(Hud.Get());
        EnterMap(*map);
    });
}

void MapManager::EnterMap(MapData& map) {
    DespawnAll();
    if (std::exchange(CurMapData, &map) != &map)
        package.reset();
    BeginPlay();
    AppStart::I().ResumeBgm();
    AdsManager::I().ShowBanner();
    Hud->ShowBackBtn(true);
    LoadMapRes(map.Data.ID, map.Data.ID);
}

void MapManager::RealLoadAction(const std::string& mapID) {
    if (package)
        return LoadMapLevel();
    MapPackage::Load(Entry(), mapID, [this, mapID](MapPackagePtr loaded) {
        package = std::move(loaded);
        if (package)
            LoadMapLevel();
        else
            LoadActionFailed(mapID);
    });
}

void MapManager::LoadActionFailed(const std::string&) {
    ShowMapListLayer();
    GameUtility::ShowTip(GameUtility::GetText("LoadFail"));
}

void MapManager::LoadMapLevel() {
    const MapConfig& map = CurMapData->Data;
    CurLevelData = levelToLoad == currentLevel ? CurMapData->GetCurLevelConfig() : CurMapData->GetLevel(levelToLoad);
    if (!CurLevelData)
        return LoadActionFailed(map.ID);

    const int level = CurLevelData->Data->Level;
    AppStart::I().PlayBgmAudio(SoundEffectDef::Music_BGM);
    AdsManager::I().SetCurLevel(map.ID, level);
    BigMapMiddlewareUtil::EnterLevel(gameType, map.ID, ParseInt(map.ID).value_or(0));
    EventTrackDef::TrackStart(map.ID, level, gameType);

    MapGo = package->Instantiate(map, *Root);
    flights = Root->AddChild("Flights");
    ZoomDefault = WithinZoom(usualZoom);
    SetCameraSize(ZoomDefault);
    AddDecor();
    AddCharacters();
    InitMiniMap();
    CurLevelData->CheckShowTar();
    SetTarClickSize();

    Hud->ShowGameLayer();
    Hud->yun->Hide();
    CameraPosLimit(cameraStart, false);
    GuideManager::I().InitGuideList(GuideManager::FindLargeSteps());
    ShowNextGuide();
    CheckLevelFinish();
}

void MapManager::AddDecor() {
    // All of map 4 but its background lies a little lower, and further left.
    if (CurMapData->Data.ID == "4") {
        constexpr Vec2 shift{0.09f, 0.359f};
        MapGo->SetPosition(-shift);
        Node& background = *MapGo->Child(CurMapData->Data.BGChildName);
        background.SetPosition(background.Position() + shift);
    }
    for (const TargetDataPtr& decor : CurLevelData->Data->NormalObjList)
        if (!MapGo->Find(decor->Name))
            SpawnTar(*decor).Box->SetEnabled(false);
}

void MapManager::AddCharacters() {
    for (const SpineData& data : CurLevelData->Data->SpineObjList)
        AddSpine(data, false);
    for (const MapConfig::MapLevel& earlier : CurMapData->Data.MapLevels)
        for (const SpineData& data : earlier.SpineObjList)
            if (earlier.Level < CurLevelData->Data->Level && data.SpLevel != SpineData::SpineLevel::None)
                AddSpine(data, true);
}

void MapManager::AddSpine(const SpineData& data, bool isFromOtherLevel) {
    using enum SpineObject::Past;
    const bool isFound = data.TargetData && MapSaveManager::I().IsFound(*data.TargetData);
    SpineObject& group = SpineObject::Create(data, *package, *MapGo,
                                             isFromOtherLevel ? FromOtherLevel
                                             : isFound        ? Found
                                                              : Waiting);
    if (!data.MovePoints.empty())
        group.GetNode().Add<SortByFoot>();
    SpineObjectList.push_back(&group);
}

TargetObject& MapManager::SpawnTar(const TargetData& data) {
    TargetObject& tar = TargetObject::Create(data, *MapGo);
    package->Dress(*tar.Image, data.ResName);
    SetTarSize(tar, data.Scale);
    tar.SetParam();
    return tar;
}

void MapManager::InitMiniMap() {
    MiniMapData* data = CurLevelData->Data->MiniMapData();
    if (!data || data->PrefabPath.empty())
        return;
    Node& scene = package->Instantiate(*data, *Root);
    scene.SetPosition(Vec2{data->RootPos.x, data->RootPos.y} + MiniMapPosDelta);
    MiniMapGo = scene.Add<MiniMap>();
    MiniMapGo->Init(*data, package, CurLevelData->Dic_MiniTarData, *MiniMapCamera);
    MiniMapGo->onCollect = [this](Node& target, const TargetData& record) { FindTarget_Mini(target, record); };
    scene.SetActive(false);
    Hud->InitMiniTar(MiniMapGo->GoalTarList);

    if (Node* entrance = MapGo->Find(data->EnterChildName); entrance && !CurLevelData->IsMiniAllFound()) {
        MiniEnter = entrance->GetOrAdd<BoxCollider>();
        entrance->Add<LightSweep>().speed = -0.5f;
    }
}

bool MapManager::LoadNextLevel() {
    const MapLevelData* next = CurMapData ? CurMapData->GetCurLevelConfig() : nullptr;
    if (next)
        LoadMap(next->MapID, next->Data->Level);
    return next != nullptr;
}

// Out of it

void MapManager::DespawnAll() {
    if (!MapGo)
        return;
    ShowMiniMap(false);
    HideGuide();
    StopCamera();
    touchBeginPixel.reset();
    SpineObjectList.clear();
    if (MiniMapGo)
        MiniMapGo->GetNode().DestroyNow();
    flights->DestroyNow();
    MapGo->DestroyNow();
    MiniMapGo = nullptr;
    MiniEnter = nullptr;
    FingerTip = nullptr;
    MapGo = nullptr;
    CurLevelData->OnClear();
    Hud->Clear();
}

void MapManager::ShowMapListLayer() {
    if (!GetIsInMap())
        return;
    DespawnAll();
    package.reset();
    EndPlay();
    ShowUI(UIType::List);
}

// During play

std::optional<MapModuleBase::ReportedLevel> MapManager::GetReportedLevel() const {
    if (!MapGo)
        return {};
    return ReportedLevel{CurLevelData->MapID, CurLevelData->Data->Level};
}

void MapManager::OnUpdate() {
    if (!MapGo)
        return;
    MapModuleBase::OnUpdate();
    for (SpineObject* group : SpineObjectList)
        if (guideTarget != &group->GetNode())
            group->OnUpdate();
    StepGuide();
}

void MapManager::OnOneSecondUpdate() {
    if (MapGo)
        MapModuleBase::OnOneSecondUpdate();
}

void MapManager::OnSPItemChange() {
    if (Hud)
        Hud->SPItemsRefresh();
}

bool MapManager::ShowAdsLayer() {
    if (!MapGo || CurLevelData->CheckIsAllFound())
        return false;
    Hud->ShowAdsLayer();
    return true;
}

void MapManager::RefreshBottom() {
    if (Hud)
        Hud->SetBtmPos();
}

void MapManager::GetSpAni() {
    if (MapGo)
        Hud->GetSpAni();
}

bool MapManager::AreButtonsLocked() const {
    return MapGo && !Hud->IsShowSubUI() && MapModuleBase::AreButtonsLocked();
}

// A wide window must not see past the map's sides.
float MapManager::ZoomMax() const {
    return std::min(FillingSize(), farthestZoom);
}

void MapManager::OnResized() {
    ZoomDefault = WithinZoom(usualZoom);
    MapModuleBase::OnResized();
}

float MapManager::GetBottomHeight() const {
    constexpr float overlap = 20; // the bar's rounded corners must not show what lies below the map
    return Hud ? Hud->BottomHeight() - overlap : 0;
}

} // namespace vistrel::maps
