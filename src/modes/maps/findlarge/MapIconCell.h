#pragma once

#include "engine/motion/Tween.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

// A kind of target in the bar, a target of the mini-map, or the magnifier's button.
class MapIconCell : public UIBase1 {
public:
    enum class CellType { Icon, MiniIcon, SpItem };

    static MapIconCell& Create(CellType type, Node& parent);

    void SetIcon(SpritePtr icon, int localID);
    void Refresh(int needCount, int nowCount);
    // Of the magnifier's button.
    void Refresh();
    void ScaleAni();
    void SetMiniFound(bool found) { SetChildActive("sp_bg_finish", found); }
    // While the mark is there, a tap on the icon uses a magnifier.
    void ShowAd(bool flag) { SetChildActive("sp_ad", flag); }

    int LocalID = 0;

private:
    void SetType(CellType type);

    Tween m_seq;
};

} // namespace vistrel::maps
