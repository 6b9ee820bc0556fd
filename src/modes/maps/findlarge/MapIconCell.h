#pragma once

#include "engine/motion/Tween.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

// A kind of target in the bar, a target of the mini-map, or a booster's button.
class MapIconCell : public UIBase1 {
public:
    enum class CellType { Icon, MiniIcon, SpItem };

    // The maps offer only the magnifier: a scanner's button shows its count, and a tap on it does nothing.
    enum class Booster { Magnifier = 1, Scanner };

    static MapIconCell& Create(CellType type, Node& parent, Booster index = Booster::Magnifier);

    void SetIcon(SpritePtr icon, int localID);
    void Refresh(int needCount, int nowCount);
    // Of a booster's button.
    void Refresh();
    void ScaleAni();
    void SetMiniFound(bool found) { SetChildActive("sp_bg_finish", found); }
    // While the mark is there, a tap on the icon uses a magnifier.
    void ShowAd(bool flag) { SetChildActive("sp_ad", flag); }

    int LocalID = 0;

private:
    void SetType(CellType type);

    Booster SpIndex = Booster::Magnifier;
    Tween m_seq;
};

} // namespace vistrel::maps
