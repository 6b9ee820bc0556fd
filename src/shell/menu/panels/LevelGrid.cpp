#include "shell/menu/panels/LevelGrid.h"

#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel {
namespace {

constexpr float columnPitch = 500; // roughly
constexpr float previewAspect = 512.f / 448;
constexpr float captionHeight = 186;
constexpr float edgeAlpha = 0.35f;
constexpr float edgeFadeLength = 60;

} // namespace

void LevelGrid::Wake() {
    scrollRect = Child<ScrollView>("Viewport");
    layout = Child<GridLayout>("Viewport/FreeLayout");
    m_Edge = Child<Graphic>("Edge");
    m_TopBtn = Child("topBtn");
    m_BottomBtn = Child("bottomBtn");
    Child<Button>("topBtn")->onClick.Add(this, [this] { MoveToTop(); });
    Child<Button>("bottomBtn")->onClick.Add(this, [this] { Invoke(onBottomButton); });
    scrollRect->onDragBegin.Add(this, [this] { scroll.Kill(); });
}

void LevelGrid::Update() {
    if (GetNode().Size().x != fittedWidth)
        RecalculateContentLength();
    const float scrolled = Cells().Position().y;
    m_Edge->SetAlpha(edgeAlpha * std::clamp(scrolled / edgeFadeLength, 0.f, 1.f));
    if (scrolled < 1)
        m_TopBtn->SetActive(false);
}

Node& LevelGrid::Cells() const {
    return *Child("Viewport/FreeLayout");
}

void LevelGrid::RecalculateContentLength() {
    fittedWidth = GetNode().Size().x;
    layout->columns = std::max(2, static_cast<int>(std::lround(fittedWidth / columnPitch)));
    const float gaps = layout->padding.left + layout->padding.right + layout->spacing.x * (layout->columns - 1);
    const float width = std::floor((fittedWidth - gaps) / layout->columns);
    layout->cellSize = {width, std::round(width / previewAspect) + captionHeight};
    Layouts::RebuildNow(Cells());
}

void LevelGrid::MoveTo(const Node& card, bool offerTop) {
    const float depth = Cells().LocalRect().max.y - Cells().ToLocal(card.WorldBounds().Center()).y;
    ScrollTo(depth - scrollRect->Viewport().Size().y / 2, offerTop ? m_TopBtn : nullptr);
}

void LevelGrid::MoveToTop() {
    ScrollTo(0, m_BottomBtn);
}

void LevelGrid::InitMoveBtn() {
    scroll.Kill();
    scrollRect->StopMovement();
    m_TopBtn->SetActive(false);
    m_BottomBtn->SetActive(false);
}

void LevelGrid::ScrollTo(float y, Node* thenShow) {
    if (scrollRect->IsDragging())
        return;
    InitMoveBtn();
    scroll = tween::MoveY(Cells(), scrollRect->Clamped({0, y}).y, BaseMenuRect::moveSeconds)
                 .SetEase(Ease::InOutSine)
                 .OnComplete([thenShow] {
                     if (thenShow)
                         thenShow->SetActive(true);
                 });
}

} // namespace vistrel
