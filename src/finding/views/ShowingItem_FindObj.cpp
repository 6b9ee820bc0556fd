#include "finding/views/ShowingItem_FindObj.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/text/I18n.h"

namespace vistrel {
namespace {

constexpr Color completeColor{1, 0.8352941f, 0.3960784f, 1};
constexpr float completedGroundAlpha = 0.4f;
constexpr float completedAlpha = 0.55f;
constexpr float popScale = 1.3f;
constexpr float popSeconds = 0.45f;

} // namespace

Vec2 ShowingItem_FindObj::Zoom(Vec2 spriteSize) {
    const float longer = std::max({spriteSize.x, spriteSize.y, 1.f});
    return spriteSize * (std::clamp(longer, MinSize, MaxSize) / longer);
}

void ShowingItem_FindObj::Wake() {
    bgImg = GetNode().Get<Image>();
    image = Field<Image>("SpriteClip");
    centerTf = &image->GetNode();
    m_Name = Child<Label>("Name");
    m_Tick = Child("Tick");
    m_TipBtn = GetNode().Get<Button>();
    m_TipBtn->onClick.Add(this, [this] { onTap.Emit(); });
}

void ShowingItem_FindObj::LoadSprite(int clipId, SpritePtr sprite) {
    id = clipId;
    GetNode().name = sprite->name;
    SetNodeActive(true);
    centerTf->SetSize(Zoom(sprite->Size()));
    image->sprite = std::move(sprite);
    ShowCompleted(false);
    RefreshText();
}

// A level from the cloud may hold things that this version has no name for.
void ShowingItem_FindObj::RefreshText() {
    m_Name->SetText(I18n::I().GetTextOrNull("Obj_" + GetNode().name).value_or(""));
}

void ShowingItem_FindObj::Complete(bool animated) {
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

void ShowingItem_FindObj::Hide() {
    id = -1;
    ShowCompleted(true);
    image->sprite = nullptr;
    SetNodeActive(false);
}

void ShowingItem_FindObj::ShowCompleted(bool value) {
    popping.Complete();
    completed = value;
    m_TipBtn->interactable = !value;
    m_Tick->SetActive(value);
    bgImg->color = completeColor.WithAlpha(value ? completedGroundAlpha : 0);
    image->SetAlpha(value ? completedAlpha : 1);
    m_Name->SetAlpha(value ? completedAlpha : 1);
}

} // namespace vistrel
