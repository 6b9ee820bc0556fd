#include "finding/views/SpriteClip.h"

#include "engine/ui/Image.h"

namespace vistrel {

void SpriteClip::Wake() {
    image = GetNode().Get<Image>();
    centerTf = Child("Center");
    raycastRect = Child("raycast");
    clickImg = Child<Image>("raycast");
}

void SpriteClip::SetData(int clipId, int targetIndex, SpritePtr sprite, Vec2 site, Vec2 srcRectSize, Vec2 scaling,
                         bool alphaMode) {
    id = clipId;
    index = targetIndex;
    targetSpriteName = sprite->name;

    Node& node = GetNode();
    const Vec2 size = sprite->Size() * scaling;
    node.name = targetSpriteName;
    node.SetSize(size);
    node.SetPosition(site * scaling + (size - srcRectSize) * Vec2{0.5f, -0.5f});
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

} // namespace vistrel
