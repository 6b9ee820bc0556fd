#pragma once

#include "modes/maps/cats/BWMap.h"
#include "modes/maps/search/SearchModule.h"

namespace vistrel::maps {

class BWMapUI;

// The black-and-white maps: a large line drawing each, with up to a hundred cats that a tap colours in for good.
class MapModule : public SearchModule {
public:
    MapModule();

    // Makes it if need be. Throws while the application does not exist.
    static MapModule& I();

    std::vector<MapConfig> Dic_BWConfigs; // the first of each id
    std::optional<BWMapSave> SavedJsonData;
    Ref<BWMap> MapGo;

    void LoadAllConfig(Action call) override;
    // Every configured map has one.
    BWMapJson& GetSaveData(const std::string& mapid) { return *SavedJsonData->GetSaveData(mapid); }
    // Whether any map at all is unfinished.
    bool HasNextLevel() const;

    // Throws for an id that is not configured.
    void BW_LoadMap(const std::string& mapid);
    // The first unfinished one after the open map, or else back to the list.
    void EnterNextMap();
    void BackToList() override;
    // Once all are found there is no prompt, but the pause all the same, until an ad has closed.
    bool ShowAdsLayer() override { return (IsReady() && IsAllFound()) || SearchModule::ShowAdsLayer(); }
    const std::string& MapID() const { return Config->ID; }
    // How far the search has come, as reports count it: 1, 2 or 3.
    static int GetBWCount(int findCount) { return findCount <= 50 ? 1 : findCount <= 90 ? 2 : 3; }

    int FindCount() const override { return SavedMap ? SavedMap->FindCount : 0; }
    int TotalCount() const override { return SavedMap ? SavedMap->TotalCount : 0; }
    std::vector<Vec2> OpenTargets() const override;
    std::optional<ReportedLevel> GetReportedLevel() const override;
    // Never those of the finish, which can be reached with a step still open.
    bool AreButtonsLocked() const override;

    // A wide window must not see past the map's sides.
    float ZoomMax() const override { return std::min(19.f, FillingSize()); }
    void SetCameraSize(float size) override { SearchModule::SetCameraSize(cameraSize = size); }
    float GetBottomHeight() const override;

private:
    BWMapUI& UI();
    std::string MapIndex() const { return ReplaceAll(MapID(), "bw", ""); }
    void OnEnterMap() override;
    void OnUpdate() override;
    void OnTouchEnd(const EventArg& arg) override;
    void OnPinch(const EventArg& arg) override;
    void FindTar(BWTar& tar);
    Node* NextTarget() override;
    void PointAt(Node& outline) override;

    const MapConfig* Config = nullptr;
    BWMapJson* SavedMap = nullptr;
    float cameraSize = 12; // stays from one map to the next, while other modes use the camera
};

} // namespace vistrel::maps
