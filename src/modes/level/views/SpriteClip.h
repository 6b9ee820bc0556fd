#pragma once

#include "engine/draw/Sprite.h"
#include "modes/level/views/ItemBase.h"

namespace vistrel {

class Image;

// One thing to be found in a picture. Its node is named after its sprite; its child "raycast" takes the taps.
class SpriteClip : public ItemBase {
public:
    static constexpr float minLength = 100; // of a tap area's sides
    static constexpr std::string_view tapAreaTag = "SpriteClip";

    int id = 0;    // its place among all clips of the level, from 1: what saves hold
    int index = 0; // its place among the targets, from 1
    bool completed = true;
    std::string targetSpriteName;

    // Places and shows it, open. In alpha mode it is unseen.
    void SetData(int clipId, int targetIndex, SpritePtr sprite, Vec2 site, Vec2 srcRectSize, Vec2 scaling = {1, 1},
                 bool alphaMode = false);
    // For a picture whose pixels are not design units.
    void FitTapArea(float minSide);
    const SpritePtr& GetSprite() const;
    void Show() { SetNodeActive(true); }
    // It stays in view, but takes no more taps.
    void Complete() { SetCompleted(true); }
    void UnComplete() { SetCompleted(false); }

    void Wake() override;

    // Spares: nothing in the game calls these.

    // Out of play and out of sight.
    void Initialize();

private:
    void SetCompleted(bool value);

    Image* image = nullptr;
    Image* clickImg = nullptr;
};

} // namespace vistrel
