#pragma once

#include "modes/maps/findlarge/MapData.h"
#include "modes/maps/objects/SpineObject.h"
#include "modes/maps/shell/MapModuleBase.h"

#include <list>

namespace vistrel::maps {

class GuideUI;
class MapList;
class MapUI;
class MiniMap;
class MiniSpGuide;

// The controller of the find-large maps. MapManager.cpp leads into a level and out again, MapManager.Taps.cpp turns
// touches into finds, and MapManager.Hints.cpp has the magnifier and the lessons.
class MapManager : public MapModuleBase {
public:
    static constexpr int currentLevel = -1;

    MapManager();

    // Null until the mode's list has been asked for, and after the application's release.
    static MapManager* Instance();
    // Throws when Instance() is null.
    static MapManager& I() { return *Ref(Instance()); }

    // The list, and the way into a level and out

    void LoadAllConfig(Action call) override;
    void LoadListUI(AppStart::ListAction completeAction) override;
    void ReleaseMapList(bool releaseRes) override;
    // Null when there is none.
    MapData* GetMap(std::string_view mapID);
    // Closes the clouds, loads the map and builds the level. What fails leads back to the list, with a message.
    void LoadMap(const std::string& mapID, int levelID = currentLevel);
    // False when the map is finished.
    bool LoadNextLevel();
    void ShowMapListLayer() override;
    std::optional<ReportedLevel> GetReportedLevel() const override;
    // A level has been built.
    bool IsInLevel() const { return static_cast<bool>(MapGo); }

    // Placed, but neither shown nor hidden.
    TargetObject& SpawnTar(const TargetData& data);
    const MapPackage& Package() const { return *package; }

    // Play

    // What a tap at that point of the map would mean: of the hit boxes there, the one whose middle is nearest.
    BoxCollider* HitAt(Vec2 world) const;
    void OnFindTarObj(TargetObject& tar);
    // An object of the mini-map has been collected.
    void FindTarget_Mini(Node& target, const TargetData& data);
    void ShowMiniMap(bool show);
    bool IsMiniMapShow() const;
    // Spends a magnifier, unless it is free or there is nothing new to point at. Without one, the shop opens.
    void SP_FindOne(bool isFree);
    void OnUIFold() { ToPoint = CameraPos(); }

    void ResetCamera(bool isInGame, bool isUITop = false) override;
    bool ShowAdsLayer() override;
    void RefreshBottom() override;
    void GetSpAni() override;
    bool AreButtonsLocked() const override;
    float ZoomMax() const override;
    float GetBottomHeight() const override;

    bool IsTest = false; // for developers: a magnifier finds its target at once

    std::list<MapData> Dic_AllMapConfig;
    MapData* CurMapData = nullptr;
    MapLevelData* CurLevelData = nullptr;

    Ref<MapUI> Hud;
    Ref<MapList> List;
    Ref<GuideUI> Guide;
    Camera* MiniMapCamera = nullptr;

    // Of the level in play; all go with its scene.
    Ref<Node> MapGo;
    Ref<MiniMap> MiniMapGo;
    Ref<BoxCollider> MiniEnter;
    std::vector<SpineObject*> SpineObjectList;

private:
    void OnUpdate() override;
    void OnOneSecondUpdate() override;
    void OnResized() override;
    void OnSPItemChange() override;
    void RefreshText() override;
    void RealLoadAction(const std::string& mapID) override;
    void LoadActionFailed(const std::string& mapID) override;

    void InitMainUI();
    void EnterMap(MapData& map);
    void LoadMapLevel();
    void AddDecor();
    void AddCharacters();
    void AddSpine(const SpineData& data, bool isFromOtherLevel);
    void InitMiniMap();
    void DespawnAll();

    void InputEvent_(const EventArg& arg) override;
    void OnTouchBegin(const EventArg& arg) override;
    void OnTouchMove(const EventArg& arg) override;
    void OnTouchEnd(const EventArg& arg) override;
    void OnTouchLost(const EventArg& arg) override;
    void OnPinchBegin(const EventArg& arg) override;
    void OnPinch(const EventArg& arg) override;
    void OnPinchEnd() override;
    bool MayPinch() const;
    void Tap(Vec2 world);
    void CheckClick(Node& hit);
    void AnswerInVain(Vec2 world);
    void HideAllTip();
    void SetTarClickSize();
    void SetTarSize(TargetObject& tar, Vec2 factor) const;
    void CountFind(const TargetData& data);
    void CheckLevelFinish();
    // Lifts a find over the interface and brings it to its kind's icon. `land` gives the tween of its last stretch.
    void Fly(Node& find, const Camera& from, float riseUnits, int localID, std::function<Tween(Vec2 icon)> land,
             Action onLanded);

    // The wave of what it has marked, 0 for all but plain targets; none when there is nothing to mark.
    std::optional<int> HintOnMap();
    SpineObject* GetAvailableSpine(bool closedOnly) const;
    bool IsEntranceOpen() const { return MiniEnter && MiniEnter->IsEnabled(); }
    void ShowEntranceFinger();
    void StepGuide();
    void ShowNextGuide();
    void HideGuide();
    // False when there is nothing to point at.
    bool ShowGuide();
    // Design units of the screen for a unit of the map.
    float UnitsPerWorld() const;
    void PointAt(Node& target, float seconds, Vec2 delta, float hole);
    void FinishGuide(GuideType type);

    MapPackagePtr package;
    int levelToLoad = currentLevel;
    Ref<Node> MiniMask; // it carries the mini-map's camera
    Ref<Node> flights;  // what is on its way to the bar
    Ref<MiniSpGuide> FingerTip;
    Ref<Node> BoomObj;

    float m_guideTimer = 0;
    Ref<Node> guideTarget;
    bool UseMiniTipOutside = false; // the finger was shown at the entrance: the next opening gives a free hint
};

} // namespace vistrel::maps
