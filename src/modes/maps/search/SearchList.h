#pragma once

#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

// The list of the AI or the black-and-white maps.
class SearchList : public UIBase1 {
public:
    void Show(bool flag) override;
    virtual void Refresh_MapList() = 0;

    // Spares: nothing in the game calls these.

    // A key flies to that point of the interface.
    void ShowUnlockAnimate(Vec2 world, Action done);
};

// A map in such a list. Its template builds on "maps/search/Cell".
class SearchListCell : public UIBase1 {
public:
    enum class MapState { Unlock, NeedLastMapUnlock, AllFinish, TBD };

    void Init() override;
    void SetState(MapState state);
    // By its name among the covers.
    void SetIcon(std::string_view cover);
    // The place of maps to come.
    void ShowTBD() { SetState(MapState::TBD); }
    // Only while it is unlocked.
    virtual void OnClick() = 0;

private:
    bool isOpen = false;
};

// How much of a bar is full; nothing when there is nothing to reach.
inline float ShareOf(int count, int total) {
    return total > 0 ? static_cast<float>(count) / total : 0;
}

} // namespace vistrel::maps
