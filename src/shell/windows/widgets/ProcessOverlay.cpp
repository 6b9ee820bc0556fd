#include "shell/windows/widgets/ProcessOverlay.h"

#include "engine/base/Strings.h"
#include "engine/ui/Image.h"

namespace vistrel {
namespace {

constexpr float fillSeconds = 0.35f;
constexpr float popScale = 1.9f;
constexpr float popSeconds = 0.45f;

} // namespace

void ProcessOverlay::Wake() {
    m_Fill = Child<Image>("Fill");
    for (int i = 0; i < markCount; ++i) {
        marks[i].m_Node = Child(Concat("Star", i + 1));
        marks[i].m_Lit = marks[i].m_Node->Child("Lit");
    }
}

void ProcessOverlay::Init(int needed, int remain1, int remain2, int remain3) {
    neededFinds = std::max(needed, 0);
    const int finds[markCount] = {std::max(needed - remain1, 1), needed - remain2, needed - remain3};
    for (int i = 0; i < markCount; ++i) {
        const float share = neededFinds > 0 ? Clamp01(static_cast<float>(finds[i]) / neededFinds) : 1;
        marks[i].finds = finds[i];
        marks[i].m_Node->SetAnchors({share, 0.5f}, {share, 0.5f});
        marks[i].m_Lit->SetActive(false);
    }
    filling.Kill();
    m_Fill->fillAmount = 0;
}

void ProcessOverlay::RefreshShowing(int found) {
    if (neededFinds == 0)
        return;
    filling.Kill();
    filling = tween::Fill(*m_Fill, Clamp01(static_cast<float>(found) / neededFinds), fillSeconds);
    for (const StarMark& mark : marks) {
        const bool passed = found > 0 && found >= mark.finds;
        if (passed && !mark.m_Lit->IsActiveSelf()) {
            mark.m_Lit->SetScale(popScale);
            tween::Scale(*mark.m_Lit, 1, popSeconds).SetEase(Ease::OutBounce);
        }
        mark.m_Lit->SetActive(passed);
    }
}

int ProcessOverlay::LitMarks() const {
    return static_cast<int>(
        std::ranges::count_if(marks, [](const StarMark& mark) { return mark.m_Lit->IsActiveSelf(); }));
}

} // namespace vistrel
