#include "modes/maps/search/SearchList.h"

#include "engine/draw/Atlas.h"
#include "engine/motion/Tween.h"
#include "modes/maps/data/MapConfig.h"

namespace vistrel::maps {

void SearchList::Show(bool flag) {
    SetNodeActive(flag);
    if (flag)
        Refresh_MapList();
}

void SearchListCell::Init() {
    if (GetChild("sp_bg"))
        return;
    UIBase1::Init();
    const auto enter = [this] {
        if (isOpen)
            OnClick();
    };
    RegButtonEvent("sp_bg", enter, false);
}

void SearchListCell::SetState(MapState state) {
    const bool isLocked = state == MapState::NeedLastMapUnlock;
    const bool isMap = state != MapState::TBD;
    isOpen = isMap && !isLocked;
    SetChildActive("lock", isLocked);
    SetChildActive("mapicon_gray", isLocked);
    SetChildActive("progress_di", isOpen);
    SetChildActive("img_start", isOpen);
    SetChildActive("lb_levelName", isMap);
    SetChildActive("sp_bg", isMap);
    SetChildActive("sp_tbd", !isMap);
}

void SearchListCell::SetIcon(std::string_view cover) {
    const SpritePtr picture = Atlas::ReadPicture(Concat(MapConst::CoverRoot, cover));
    SetSprite("mapicon", picture);
    SetSprite("mapicon_gray", picture);
}

// Spares: nothing in the game calls these.
void SearchList::ShowUnlockAnimate(Vec2 world, Action done) {
    constexpr float flightSeconds = 0.6f;
    Node& key = Require("img_flyKey");
    key.SetActive(true);
    key.SetWorldPosition(Require("img_c2").WorldPosition());
    tween::MoveWorld(key, world, flightSeconds).OnComplete([&key, done] {
        key.SetActive(false);
        Invoke(done);
    });
}

} // namespace vistrel::maps
