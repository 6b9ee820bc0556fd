#include "modes/puzzle/bigmap/BigMapEntrance.h"

#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Settings.h"
#include "engine/ui/Button.h"
#include "modes/level/lists/LevelList.h"

namespace vistrel {

void BigMapEntrance::Wake() {
    SetNodeActive(Settings::I()["modes.openDoors"].AsBool());
    GetNode().Get<Button>()->onClick.Add(this, [] {
        const std::vector<LevelItemData> maps =
            ReadLevels(LevelStore::I().bigMapConfig, ResourcesUtils::GroupType_BigMap);
        if (!maps.empty())
            maps.front().EnterGame();
    });
}

} // namespace vistrel
