#include "modes/level/views/SpriteClip.h"

#include "engine/ui/Image.h"

namespace vistrel {

void SpriteClip::Wake() {
    image = GetNode().Get<Image>();
    centerTf = Child("Center");
    raycastRect = Child("raycast");
    clickImg = Child<Image>("raycast");
    if (image->sprite)
        targetSpriteName = image->sprite->name;
}

void SpriteClip::SetData(int clipId, int targetIndex, SpritePtr sprite, Vec2 site, Vec2 srcRectSize, Vec2 scaling,
                         bool alphaMode) {
    Show();
    id = clipId;
    index = targetIndex;
    targetSpriteName = sprite->name;

    GetNode().name = targetSpriteName;
    PlaceAtSite(sprite->Size(), site, srcRectSize, scaling);
    FitTapArea(minLength);

    image->sprite = std::move(sprite);
    image->color = alphaMode ? Color::Clear() : Color::White();
    UnComplete();
}

void SpriteClip::FitTapArea(float minSide) {
    const Vec2 size = GetNode().Size();
    raycastRect->SetSize({std::max(size.x, minSide), std::max(size.y, minSide)});
}

const SpritePtr& SpriteClip::GetSprite() const {
    return image->sprite;
}

void SpriteClip::SetCompleted(bool value) {
    completed = value;
    clickImg->takesTaps = !value;
}

// Spares: nothing in the game calls these.
void SpriteClip::Initialize() {
    Complete();
    SetNodeActive(false);
}

} // namespace vistrel
