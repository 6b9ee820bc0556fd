#pragma once

#include "engine/motion/Tween.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

class MapData;
class MapList;
struct MapConfig;

// One map of the list: its picture, its progress, and the button that enters or unlocks it.
class MapCell : public UIBase1 {
public:
    enum class MapState { Unlock, Unlocking, Lock, NeedLastMapUnlock, NotEnoughKey, AllFinish };

    static int GetNeedKeyNum(std::string_view mapID);

    void SetData(MapList& owner, MapData& map, std::string lastMapID);
    // The list lets go of its pictures while a map needs the memory.
    void HoldPicture(bool hold);
    const MapConfig& Map() const;
    void Refresh();
    void ShowHandTip(bool flag) { SetChildActive("Hand", flag && CurState == MapState::Unlock); }

    // `Lock` is a map that can be unlocked now.
    MapState CurState = MapState::NeedLastMapUnlock;

private:
    bool IsUnlock() const;
    void SetState(MapState state);
    void OnClick();
    void UnlockMap();
    void UnlockAnimate();

    MapList* list = nullptr;
    MapData* Data = nullptr;
    std::string LastMapID; // of the map before it
    Tween m_scaleTween;
    bool IsPlayUnlockAnimate = false;
};

// The find-large maps in the menu. Each is bought with keys, once the one before it has been.
class MapList : public UIBase1 {
public:
    void Init() override;
    void Show(bool flag) override;
    void Refresh_MapList();
    // As the clouds close, the locked maps take on their colours.
    void HideGray();
    // The key flies from the counter to a lock.
    void ShowUnlockAnimate(const Node& lock, Action onArrival);

private:
    void ShowKeyNumLayer();
    // With the setting "developer.tools": a way into any level, and keys for nothing.
    void AddDeveloperControls();
    void ChooseTestMap(const MapConfig& map);

    std::vector<MapCell*> CellInsList;
    const MapConfig* testMap = nullptr;
    int m_testLevelID = 1;
};

} // namespace vistrel::maps
