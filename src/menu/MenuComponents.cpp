#include "menu/MenuComponents.h"

#include "engine/scene/Templates.h"
#include "finding/lists/ADItem.h"
#include "finding/lists/FindObjItem.h"
#include "menu/bars/FestivalLevelList.h"
#include "menu/bars/MenuBottomBar.h"
#include "menu/bars/MenuLeftItemList.h"
#include "menu/bars/MenuTopContent.h"
#include "menu/bars/ViceTopMenu.h"
#include "menu/panels/FindObjRect.h"
#include "menu/panels/LevelGrid.h"

namespace vistrel {

void RegisterMenuComponents() {
    Templates& templates = Templates::I();
    templates.Register<ADItem>("ADItem");
    templates.Register<FestivalLevelList>("FestivalLevelList");
    templates.Register<FindObjItem>("FindObjItem");
    templates.Register<FindObjRect>("FindObjRect");
    templates.Register<LevelGrid>("LevelGrid");
    templates.Register<MenuBottomBar>("MenuBottomBar");
    templates.Register<MenuLeftItemList>("MenuLeftItemList");
    templates.Register<MenuTopContent>("MenuTopContent");
    templates.Register<ViceTopMenu>("ViceTopMenu");
}

} // namespace vistrel
