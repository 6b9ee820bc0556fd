#pragma once

#include "engine/base/Signal.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "finding/views/ItemBase.h"

namespace vistrel {

class Button;
class Image;
class Label;

// One entry of the target bar: the picture and the name of a thing to find, ticked and faded once it is found.
class ShowingItem_FindObj : public ItemBase {
public:
    static constexpr float MaxSize = 120;
    static constexpr float MinSize = 100;

    int id = -1; // of its clip; -1 while it is empty
    bool completed = true;
    // While it is open.
    Signal<> onTap;

    // The size at which a sprite is shown: its longer side lies between the two bounds.
    static Vec2 Zoom(Vec2 spriteSize);

    // Its node takes the sprite's name.
    void LoadSprite(int clipId, SpritePtr sprite);
    void Complete(bool animated);
    void Hide();
    void RefreshText();

    void Wake() override;

private:
    void ShowCompleted(bool value);

    Image* bgImg = nullptr;
    Image* image = nullptr;
    Label* m_Name = nullptr;
    Node* m_Tick = nullptr;
    Button* m_TipBtn = nullptr;
    Tween popping;
};

} // namespace vistrel
