#include "modes/level/views/OrnamentClip.h"

#include "engine/ui/Image.h"

namespace vistrel {

void OrnamentClip::Wake() {
    image = GetNode().Get<Image>();
    centerTf = Child("Center");
    Hide();
}

void OrnamentClip::SetData(int clipId, SpritePtr sprite, Vec2 site, Vec2 srcRectSize, Vec2 scaling) {
    id = clipId;
    used = true;
    PlaceAtSite(sprite->Size(), site, srcRectSize, scaling);
    image->sprite = std::move(sprite);
    SetNodeActive(true);
}

void OrnamentClip::Hide() {
    used = false;
    SetNodeActive(false);
}

} // namespace vistrel
