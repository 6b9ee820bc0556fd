#pragma once

#include "core/config/LevelRecords.h"
#include "engine/base/Ref.h"
#include "engine/draw/Sprite.h"

namespace vistrel {

// What the list of find-hidden chapters knows of one, whether or not a card shows it just now.
class ChapterItemData : public Object {
public:
    explicit ChapterItemData(ChapterConfig chapter) : config(std::move(chapter)) {}

    // Also asks for the picture, unless the chapter is the free one. A card counts the stars itself.
    void ChangeInfo(bool isUnlocked, bool hasNewLevel);
    // The preview of the first level. Does nothing when it is there.
    void LoadSprite();
    // The action runs once.
    void RegisterSpriteAction(Owner owner, Action action);

    ChapterConfig config;
    bool unlock = false;
    bool newLevel = false;
    TexturePtr texture;

    // Spares: nothing in the game calls these.
    void UnRegisterSpriteAction() { spriteCompleteCallBack = {}; }

private:
    Action spriteCompleteCallBack;
};

} // namespace vistrel
