#pragma once

#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "modes/level/views/ItemBase.h"

namespace vistrel {

class Image;

// One entry of a target bar: the picture of a thing to find, ticked and faded once it is found.
class ShowingItem : public ItemBase {
public:
    static constexpr float MaxSize = 120;
    static constexpr float MinSize = 100;

    int id = -1; // of its clip; -1 while it is empty
    bool completed = true;

    // The size at which a sprite is shown: its longer side lies between the two bounds.
    static Vec2 Zoom(Vec2 spriteSize);

    // Its node takes the sprite's name.
    virtual void LoadSprite(int clipId, SpritePtr sprite);
    const SpritePtr& GetSprite() const;
    void Complete(bool animated);
    void Hide();

    // It is in no picture: in design units, from the middle of the screen.
    Vec2 GetCenterAnchorPosition() const override;
    void Wake() override;

protected:
    static constexpr Color completeColor{1, 0.8352941f, 0.3960784f, 1};
    static constexpr float completedAlpha = 0.55f;

    void ShowIcon(SpritePtr sprite);
    virtual void ShowCompleted(bool value);

private:
    Image* bgImg = nullptr;
    Image* image = nullptr;
    Node* m_Tick = nullptr;
    Tween popping;
};

} // namespace vistrel
