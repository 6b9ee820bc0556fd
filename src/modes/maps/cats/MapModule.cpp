#include "modes/maps/cats/MapModule.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "engine/base/Random.h"
#include "modes/maps/cats/BWMapUI.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/EventTrackDef.h"
#include "modes/maps/shell/SPLimitAD.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {
namespace {

using enum SubGameType;

constexpr const char* catEff[] = {SoundEffectDef::Eff_Cat, SoundEffectDef::Eff_Cat1, SoundEffectDef::Eff_Cat2};
constexpr int reportedCounts[] = {50, 90, 100};
constexpr Vec2 startPoint{0, 15};
constexpr int flightStars = 20;
constexpr float hintZoom = 8;
constexpr float hintFlightSeconds = 0.7f;
constexpr float hintPulseSeconds = 0.7f;

SearchModule::Look CatsLook() {
    return {"cats/BWMapList",
            "cats/BWMapUI",
            "FindCat_Guide_5",
            {{.GuideKey = "BWPinch", .GType = GuideType::Pinch, .Des = "Bm_guide3", .TipsPos = {0, 300}},
             {.GuideKey = "BWTouch",
              .GType = GuideType::Touch,
              .Des = "FindCat_Guide_1",
              .TipsPos = {0, -586},
              .HandPosChildName = "btn_sp",
              .CallFuncName = "PressSp_FindOne"}}};
}

} // namespace

MapModule::MapModule() : SearchModule(BlackWhite, CatsLook()) {
    BGSizeX = BGSizeY = 40;
    ZoomMin = 6;
}

MapModule& MapModule::I() {
    return static_cast<MapModule&>(*AppStart::I().GetMapModule(BlackWhite));
}

BWMapUI& MapModule::UI() {
    return static_cast<BWMapUI&>(LoadMapUI());
}

void MapModule::LoadAllConfig(Action call) {
    if (!SavedJsonData) {
        AllMapConfig all = AllMapConfig::Load(MapConst::BWConfigRoot);
        SavedJsonData.emplace(all);
        for (MapConfig& map : all.AllMaps)
            if (!FindRow(Dic_BWConfigs, &MapConfig::ID, map.ID))
                Dic_BWConfigs.push_back(std::move(map));
    }
    Invoke(call);
}

bool MapModule::HasNextLevel() const {
    return !std::ranges::all_of((*SavedJsonData)->MapList, &BWMapJson::IsComplete);
}

// Into a map and out

void MapModule::BW_LoadMap(const std::string& mapid) {
    const MapConfig* map = FindRow(Dic_BWConfigs, &MapConfig::ID, mapid);
    if (!map)
        throw std::runtime_error(Concat("there is no black-and-white map \"", mapid, "\""));
    Config = map;
    SavedMap = &GetSaveData(mapid);
    BeginEntry(mapid);
}

void MapModule::OnEnterMap() {
    scene = package->Instantiate(*Config, *Root);
    MapGo = scene->Add<BWMap>();
    MapGo->LoadMap(*Config, *SavedMap);
    SetCameraSize(WithinZoom(cameraSize));
    CameraPosLimit(startPoint, false);

    AdsManager::I().SetCurLevel(MapID(), 0);
    UI().Refresh(false);
    UI().Offer().CheckInterval(true);
    BigMapMiddlewareUtil::EnterLevel(BlackWhite, MapID(), ParseInt(MapIndex()).value_or(0));
    EventTrackDef::TrackStart(MapIndex(), GetBWCount(FindCount()), BlackWhite);
}

void MapModule::EnterNextMap() {
    for (const MapConfig& map : Dic_BWConfigs)
        if (&map > Config && !GetSaveData(map.ID).IsComplete())
            return BW_LoadMap(map.ID);
    BackToList();
}

void MapModule::BackToList() {
    if (MapGo)
        EventTrackDef::TrackBWCount(GetBWCount(FindCount()));
    SearchModule::BackToList();
}

std::optional<MapModuleBase::ReportedLevel> MapModule::GetReportedLevel() const {
    if (!MapGo)
        return {};
    return ReportedLevel{MapIndex(), GetBWCount(FindCount())};
}

// Play

bool MapModule::AreButtonsLocked() const {
    return SearchModule::AreButtonsLocked() && !IsAllFound();
}

float MapModule::GetBottomHeight() const {
    constexpr float barHeight = 150;
    return AdsManager::I().BannerSize + barHeight;
}

// Unpaused, this mode takes two steps a frame: its camera follows the finger faster, and its offers come sooner.
void MapModule::OnUpdate() {
    SearchModule::OnUpdate();
    const bool isPaused = AppStart::I().PauseGame;
    if (!isPaused && ToPoint && !m_isCameraAnimation)
        CameraPosLimit(*ToPoint, true);
    if (MapGo && !CurGuide)
        for (int steps = isPaused ? 1 : 2; steps > 0; --steps)
            UI().Offer().Step();
}

void MapModule::OnPinch(const EventArg& arg) {
    FinishGuide(GuideType::Pinch);
    SearchModule::OnPinch(arg);
}

// The end of a drag counts as a tap too: a miss costs nothing here.
void MapModule::OnTouchEnd(const EventArg& arg) {
    if (!MapGo)
        return;
    const Vec2 world = MainCamera->ToWorld(arg.pos);
    BWTar* tar = MapGo->TarAt(world);
    PlayStarAni(world, tar != nullptr, MapLayer::Default, "wanjiadianji");
    if (!tar)
        return AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_Blank);

    FindTar(*tar);
    AppStart::I().PlayEffectAudio(catEff[Random::Range(0, static_cast<int>(std::size(catEff)))]);
    BounceIcon(*tar->ShowObj, tar->ShowObj->Scale());
    ShowStarMove(arg.pos, UI().Require("pr_icon"), flightStars, [this] {
        UI().ScaleAni();
        UI().Refresh(true);
    });
}

void MapModule::FindTar(BWTar& tar) {
    SavedMap->Find(tar.TarObj->name)->IsFound = true;
    SavedMap->Init();
    SavedJsonData->Write();
    tar.SetFound(true);

    const int tier = GetBWCount(FindCount());
    if (std::ranges::count(reportedCounts, FindCount()) > 0)
        EventTrackDef::TrackWaveComplete(MapIndex(), tier, 0, BlackWhite);
    if (IsAllFound()) {
        EventTrackDef::TrackMapComplete(MapIndex(), tier, BlackWhite);
        EventTrackDef::TrackMapPass(MapIndex(), tier, BlackWhite);
    }
}

std::vector<Vec2> MapModule::OpenTargets() const {
    std::vector<Vec2> open;
    for (const BWTar& tar : MapGo->Dic_Tars)
        if (!tar.isFound && tar.TarObj->IsActive())
            open.push_back(tar.TarObj->WorldPosition());
    return open;
}

Node* MapModule::NextTarget() {
    const BWTar* tar = FindRow(MapGo->Dic_Tars, [](const BWTar& each) { return !each.isFound && !each.IsShowHint; });
    return tar ? tar->TarObj : nullptr;
}

void MapModule::PointAt(Node& outline) {
    BWTar* tar = FindRow(MapGo->Dic_Tars, &BWTar::TarObj, &outline);
    tar->IsShowHint = true;
    tar->SetSeen(true);
    // With the magnifier that pays for it, not at the end of the flight.
    KeyValueUtils::SetInt(BWMap::RevealedKey(MapID(), *tar), 1);
    MainCameraZoomTo(WithinZoom(hintZoom), hintFlightSeconds, tar->ShowObj->WorldPosition(), [tar] {
        if (tar->isFound)
            return;
        tar->Hint = AddHint(*tar->ShowObj);
        tween::Scale(*tar->Hint, 0.8f, hintPulseSeconds).SetLoops(Forever, LoopType::Yoyo);
    });
}

} // namespace vistrel::maps
