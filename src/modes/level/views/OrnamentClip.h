#pragma once

#include "engine/draw/Sprite.h"
#include "modes/level/views/ItemBase.h"

namespace vistrel {

class Image;

// A decoration in a picture: placed like a target, but never tapped.
class OrnamentClip : public ItemBase {
public:
    int id = 0;
    bool used = false;

    void SetData(int clipId, SpritePtr sprite, Vec2 site, Vec2 srcRectSize, Vec2 scaling = {1, 1});
    void Hide();

    void Wake() override;

private:
    Image* image = nullptr;
};

} // namespace vistrel
