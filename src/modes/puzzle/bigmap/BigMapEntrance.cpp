#include "modes/puzzle/bigmap/BigMapEntrance.h"

#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Settings.h"
#include "engine/ui/Button.h"
#include "modes/level/lists/LevelList.h"
#include "modes/puzzle/bigmap/BigMapProgress.h"

namespace vistrel {

void BigMapEntrance::Wake() {
    SetNodeActive(Settings::I()["modes.openDoors"].AsBool());
    GetNode().Get<Button>()->onClick.Add(this, [] {
        const std::vector<LevelItemData> maps =
            ReadLevels(LevelStore::I().bigMapConfig, ResourcesUtils::GroupType_BigMap);
        const auto next = std::ranges::find_if(maps, [](const LevelItemData& map) {
            return map.m_Unlock && !BigMapProgress::IsSearchedOut(map.m_AssetName);
        });
        if (!maps.empty())
            (next == maps.end() ? maps.front() : *next).EnterGame();
    });
}

} // namespace vistrel
