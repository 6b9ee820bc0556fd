#include "modes/level/lists/ChapterItemData.h"

#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"

namespace vistrel {

void ChapterItemData::ChangeInfo(bool isUnlocked, bool hasNewLevel) {
    unlock = isUnlocked;
    newLevel = hasNewLevel;
    if (!config.free)
        LoadSprite();
}

void ChapterItemData::LoadSprite() {
    if (texture || config.levels.empty())
        return;
    const std::string_view group = ResourcesUtils::GroupType_FindHide;
    const std::string name = ResourcesUtils::GetLevelShowingCompletelyName(config.levels.front().showingImgName, group);
    TextureManager::I().GetTextrueNoPool(this, name, group, [this](TexturePtr loaded) {
        texture = std::move(loaded);
        Invoke(std::exchange(spriteCompleteCallBack, {}));
    });
}

void ChapterItemData::RegisterSpriteAction(Owner owner, Action action) {
    spriteCompleteCallBack = WhileAlive(std::move(owner), std::move(action));
}

} // namespace vistrel
