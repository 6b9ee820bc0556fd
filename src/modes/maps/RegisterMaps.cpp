#include "modes/maps/RegisterMaps.h"

#include "engine/scene/Templates.h"
#include "modes/maps/ai/RegisterAIMaps.h"
#include "modes/maps/cats/RegisterCats.h"
#include "modes/maps/findlarge/RegisterFindLarge.h"
#include "modes/maps/search/MapLoading.h"
#include "modes/maps/shell/AppStart.h"
#include "modes/maps/shell/DropDown.h"
#include "modes/maps/shell/Effects.h"
#include "modes/maps/shell/GuideUI.h"
#include "modes/maps/shell/LoopScroll.h"
#include "modes/maps/shell/MapRects.h"
#include "modes/maps/shell/SPLimitAD.h"

namespace vistrel::maps {
namespace {

void RegisterShell() {
    Templates& templates = Templates::I();
    templates.Register<BigMapRect>("BigMapRect");
    templates.Register<FindCatRect>("FindCatRect");
    templates.Register<AIFindRect>("AIFindRect");
    templates.Register<AppStart>("Maps.AppStart");
    templates.Register<DropDown>("Maps.DropDown");
    templates.Register<GuideUI>("Maps.GuideUI");
    templates.Register<LoopScroll>("Maps.LoopScroll");
    templates.Register<MapLoading>("Maps.MapLoading");
    templates.Register<SPLimitAD>("Maps.SPLimitAD");
    templates.Register<StarMoveAnim>("Maps.StarMoveAnim");
}

} // namespace

void RegisterMaps() {
    RegisterShell();
    RegisterFindLarge();
    RegisterAIMaps();
    RegisterCats();
}

} // namespace vistrel::maps
