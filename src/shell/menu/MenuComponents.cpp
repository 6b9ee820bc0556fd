#include "shell/menu/MenuComponents.h"

#include "engine/scene/Templates.h"
#include "modes/finding/objects/FindObjItem.h"
#include "modes/finding/objects/FindObjRect.h"
#include "modes/level/lists/ADItem.h"
#include "shell/menu/bars/FestivalLevelList.h"
#include "shell/menu/bars/MenuBottomBar.h"
#include "shell/menu/bars/MenuLeftItemList.h"
#include "shell/menu/bars/MenuTopContent.h"
#include "shell/menu/bars/ViceTopMenu.h"
#include "shell/menu/panels/LevelGrid.h"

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
