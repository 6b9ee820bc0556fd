#include "modes/maps/findlarge/MapIconCell.h"

#include "engine/ui/Image.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {

MapIconCell& MapIconCell::Create(CellType type, Node& parent, Booster index) {
    MapIconCell& cell = *CommonUtils::Instantiate("MapIconCell", parent).Get<MapIconCell>();
    cell.Init();
    cell.SpIndex = index;
    cell.SetType(type);
    return cell;
}

void MapIconCell::SetType(CellType type) {
    const bool isBooster = type == CellType::SpItem;
    SetChildActive("icon", !isBooster);
    SetChildActive("sp_bg1", !isBooster);
    SetChildActive("sp_bg2", isBooster);
    SetChildActive("sp_count", type == CellType::Icon);
    SetChildActive("icon_sp1", SpIndex == Booster::Magnifier);
    SetChildActive("icon_sp2", SpIndex == Booster::Scanner);
    const auto onTap = [this, isBooster] {
        if (isBooster ? SpIndex != Booster::Magnifier : !Require("sp_ad").IsActiveSelf())
            return;
        ShowAd(false);
        MapManager::I().SP_FindOne(false);
    };
    RegButtonEvent(isBooster ? "sp_bg2" : "sp_bg1", onTap, false);
}

void MapIconCell::SetIcon(SpritePtr icon, int localID) {
    LocalID = localID;
    SetSprite("icon", icon);
    Require<Image>("icon").SetEnabled(icon != nullptr);
}

void MapIconCell::Refresh(int needCount, int nowCount) {
    SetText("LB_Count", Concat(nowCount, "/", needCount));
    SetChildActive("sp_count", nowCount < needCount);
    SetChildActive("sp_finish", nowCount >= needCount);
}

void MapIconCell::Refresh() {
    const bool isMagnifier = SpIndex == Booster::Magnifier;
    const int count = isMagnifier ? BigMapMiddlewareUtil::GetGlassNum() : BigMapMiddlewareUtil::GetScannerNum();
    const bool isUnlimited = isMagnifier && BigMapMiddlewareUtil::HasInfiniteGlass();
    SetText("lb_itemCount", Concat(count));
    SetChildActive("lb_itemCount", count > 0 && !isUnlimited);
    SetChildActive("img_add", count <= 0 && !isUnlimited);
    SetChildActive("img_unlimit", isUnlimited);
}

void MapIconCell::ScaleAni() {
    AppStart::I().PlayEffectAudio(SoundEffectDef::Eff_Bubble);
    m_seq.Kill();
    m_seq = tween::Sequence(this)
                .Append(tween::Scale(GetNode(), UI_IconScale, UI_IconScaleDuration))
                .Append(tween::Scale(GetNode(), 1, UI_IconScaleDuration).SetEase(UI_ScaleEase));
}

} // namespace vistrel::maps
