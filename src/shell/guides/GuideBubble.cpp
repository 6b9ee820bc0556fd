#include "shell/guides/GuideBubble.h"

#include "engine/text/TextLayout.h"
#include "engine/ui/Label.h"

namespace vistrel {
namespace {

constexpr float maxTextWidth = 780;
constexpr float screenMargin = 36;
constexpr float pointerMargin = 76; // clear of the rounded corners
constexpr float popSeconds = 0.3f;

} // namespace

void GuideBubble::Wake() {
    m_Text = Child<Label>("Text");
    m_PointerUp = Child("PointerUp");
    m_PointerDown = Child("PointerDown");
}

void GuideBubble::Show(std::string text, Node* subject, float gap) {
    Node& node = GetNode();
    node.SetActive(true);
    pointedAt = subject;
    distance = gap;

    const Vec2 padding = -m_Text->GetNode().SizeDelta();
    m_Text->SetText(std::move(text));
    node.SetWidth(std::min(std::ceil(m_Text->PreferredWidth()) + 1, maxTextWidth) + padding.x);
    node.SetHeight(std::ceil(m_Text->PreferredHeight()) + padding.y);
    node.SetWidth(std::ceil(m_Text->Layout().Bounds().Size().x) + 1 + padding.x); // wrapped lines are shorter
    LateUpdate();

    tween::KillAll(node);
    node.SetScale(0.6f);
    tween::Scale(node, 1, popSeconds).SetEase(Ease::OutBack);
}

void GuideBubble::LateUpdate() {
    Node& node = GetNode();
    const Vec2 room = node.Parent()->Size() / 2;
    const Vec2 half = node.Size() / 2;
    const Vec2 subject = pointedAt ? node.Parent()->ToLocal(pointedAt->WorldBounds().Center()) : Vec2{};
    const bool above = subject.y + distance + 2 * half.y < room.y * ceiling;
    m_PointerDown->SetActive(pointedAt && above);
    m_PointerUp->SetActive(pointedAt && !above);
    if (!pointedAt)
        return node.SetPosition({0, room.y / 2});

    const auto within = [](float x, float reach) { return std::clamp(x, -std::max(0.f, reach), std::max(0.f, reach)); };
    const float x = within(subject.x, room.x - half.x - screenMargin);
    node.SetPosition({x, subject.y + (above ? 1 : -1) * (distance + half.y)});
    for (Node* pointer : {m_PointerUp, m_PointerDown})
        pointer->SetX(within(subject.x - x, half.x - pointerMargin));
}

} // namespace vistrel
