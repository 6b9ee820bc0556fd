#pragma once

#include "engine/motion/Tween.h"
#include "modes/challenge/endless/RectangleArrangeNew.h"
#include "modes/level/views/ItemBase.h"

namespace vistrel {
struct SpawnItemConfig;
}

namespace vistrel::challenge {

// One picture on the endless board.
class SpawnItem : public ItemBase {
public:
    // In use, and known to the table of things.
    bool IsValid() const { return !inActive && spawnItemConfig; }
    // None unless it is valid.
    std::span<const int> Tags() const;
    bool HasTag(int tag) const { return std::ranges::count(Tags(), tag) > 0; }
    // With its centre as the position, as a replacement needs it.
    const SpawnItemData& Placement() const { return spawnItemData; }

    // For a picture from the packer.
    void SetSpriteClipInfo(const SpawnItemData& data);
    // It shrinks, and grows again as the new picture; its tags change at once. `special`: it is from the packer.
    void SetNewSpriteClipInfo(const SpawnItemData& data, bool special);
    // Both take it out of use: at once, or shrinking.
    void Initialize();
    void Hide();

    void ScaleAnimation(float duration);
    void StartShake();
    void StopShake();

private:
    void Adopt(const SpawnItemData& data, bool isCorner);
    void ShowPicture();
    void Retire();

    SpawnItemData spawnItemData;
    const SpawnItemConfig* spawnItemConfig = nullptr;
    bool inActive = true;
    Tween t;
    Tween tweener;
    Tween stoptweener;
};

} // namespace vistrel::challenge
