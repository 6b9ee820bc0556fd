#include "modes/level/picture/TargetTip.h"

#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "modes/level/views/EntryBar.h"
#include "modes/level/views/ShowingItem.h"

namespace vistrel {
namespace {

constexpr float seconds = 0.2f;
constexpr float edgeMargin = 6;

} // namespace

void TargetTip::Wake() {
    m_TipWindowBtn = Field("m_TipWindowBtn");
    m_Boosters = Field<CanvasGroup>("boosters");
    m_Next = Field("btn_next");
    m_Bar = Field<EntryBar>("bar");
}

void TargetTip::ShowTipWindow(ShowingItem& entry) {
    targetItem = entry;
    m_TipWindowBtn->SetActive(true);
    m_TipWindowBtn->SetScale(0);
    Animate(true);
}

void TargetTip::CloseTipWindow() {
    if (!std::exchange(targetItem, nullptr))
        return;
    Animate(false);
    tipWindowSeq.OnComplete([this] { m_TipWindowBtn->SetActive(false); });
}

// The buttons in the corners make way for it.
void TargetTip::Animate(bool open) {
    m_Boosters->blocksTaps = !open;
    tipWindowSeq.Kill();
    tipWindowSeq =
        tween::Sequence(this)
            .Append(tween::Scale(*m_TipWindowBtn, open ? 1 : 0, seconds).SetEase(open ? Ease::OutBack : Ease::InQuad))
            .Join(tween::Fade(*m_Boosters, open ? 0 : 1, seconds));
    if (!open)
        tipWindowSeq.Join(tween::Scale(*m_Next, 1, seconds));
}

// It stays over its entry, or in a column below it, and goes when that scrolls out of view.
void TargetTip::LateUpdate() {
    if (!targetItem)
        return;
    const Node& room = *m_TipWindowBtn->Parent();
    const Node& entry = targetItem->GetNode();
    const float x = room.ToLocal(targetItem->GetCenterWorldPosition()).x;
    const float reach = (room.Size().x - m_TipWindowBtn->Size().x) / 2 - edgeMargin;
    m_TipWindowBtn->SetX(std::clamp(x, -reach, reach));
    if (Screen::I().IsWide())
        m_TipWindowBtn->SetY(room.ToLocal(entry.WorldBounds().min).y);
    // In a column, Next makes way too. Its alpha shows whether it is held back.
    m_Next->SetScale(Screen::I().IsWide() ? m_Boosters->alpha : 1);
    if (targetItem->completed || !m_Bar->IsInView(*targetItem))
        CloseTipWindow();
}

} // namespace vistrel
