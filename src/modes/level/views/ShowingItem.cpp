#include "modes/level/views/ShowingItem.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"

namespace vistrel {
namespace {

constexpr float completedGroundAlpha = 0.4f;
constexpr float popScale = 1.3f;
constexpr float popSeconds = 0.45f;

} // namespace

Vec2 ShowingItem::Zoom(Vec2 spriteSize) {
    const float longer = std::max({spriteSize.x, spriteSize.y, 1.f});
    return spriteSize * (std::clamp(longer, MinSize, MaxSize) / longer);
}

void ShowingItem::Wake() {
    bgImg = GetNode().Get<Image>();
    image = Field<Image>("SpriteClip");
    centerTf = &image->GetNode();
    m_Tick = Child("Tick");
}

void ShowingItem::LoadSprite(int clipId, SpritePtr sprite) {
    id = clipId;
    GetNode().name = sprite->name;
    SetNodeActive(true);
    ShowIcon(std::move(sprite));
    ShowCompleted(false);
}

void ShowingItem::ShowIcon(SpritePtr sprite) {
    centerTf->SetSize(sprite ? Zoom(sprite->Size()) : Vec2{});
    image->sprite = std::move(sprite);
}

Vec2 ShowingItem::GetCenterAnchorPosition() const {
    return GetCenterWorldPosition() / Screen::worldPerUnit;
}

const SpritePtr& ShowingItem::GetSprite() const {
    return image->sprite;
}

void ShowingItem::Complete(bool animated) {
    ShowCompleted(true);
    if (!animated)
        return;
    centerTf->SetScale(popScale);
    m_Tick->SetScale(0);
    image->SetAlpha(1);
    popping = tween::Sequence(this)
                  .Append(tween::Scale(*centerTf, 1, popSeconds).SetEase(Ease::OutBounce))
                  .Join(tween::Scale(*m_Tick, 1, popSeconds).SetEase(Ease::OutBack))
                  .Append(tween::Fade(*image, completedAlpha, popSeconds));
}

void ShowingItem::Hide() {
    id = -1;
    ShowCompleted(true);
    image->sprite = nullptr;
    SetNodeActive(false);
}

void ShowingItem::ShowCompleted(bool value) {
    popping.Complete();
    completed = value;
    m_Tick->SetActive(value);
    bgImg->color = completeColor.WithAlpha(value ? completedGroundAlpha : 0);
    image->SetAlpha(value ? completedAlpha : 1);
}

} // namespace vistrel
