#include "modes/level/views/GlassToolShowingItem.h"

#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/widgets/HollowOutImage.h"

namespace vistrel {

GlassToolShowingItem& GlassToolShowingItem::Fetch() {
    return UICenterMasterManager::I().GlassToolItem().GetOrAdd<GlassToolShowingItem>();
}

void GlassToolShowingItem::Hide() {
    if (Node* node = UICenterMasterManager::I().FindGlassToolItem()) {
        node->SetActive(false);
        node->Destroy();
    }
}

void GlassToolShowingItem::Wake() {
    hollowImg = Child<HollowOutImage>("hollowImg");
    m_Lens = Child("lens");
}

void GlassToolShowingItem::Show(Vec2 targetPos, float startRadius, float endRadius, float duration, Node& targetRect) {
    m_Target = nullptr;
    hollowImg->SetTarget(targetPos, startRadius, endRadius, duration, &targetRect);
    CanvasGroup& group = GetNode().GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    tween::Fade(group, 1, duration);
    LateUpdate();
}

void GlassToolShowingItem::ShowAndFollow(float radius, Node& targetRect) {
    constexpr float startFactor = 4;
    constexpr float seconds = 0.3f;
    Show(targetRect.WorldPosition() / Screen::worldPerUnit, radius * startFactor, radius, seconds, targetRect);
    m_Target = targetRect;
    hollowImg->Follow(&targetRect);
}

void GlassToolShowingItem::ShowWithin(Node& window, Node& targetRect, float pictureScale) {
    GetNode().SetParent(window);
    ShowAndFollow(targetRect.Size().Length() / 2 * pictureScale, targetRect);
}

void GlassToolShowingItem::LateUpdate() {
    if (m_Target)
        hollowImg->origin = GetNode().ToLocal(m_Target->WorldPosition());
    m_Lens->SetPosition(hollowImg->origin);
    m_Lens->SetScale(2 * hollowImg->radius / m_Lens->Size().x);
}

} // namespace vistrel
