#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

class CanvasGroup;
class EntryBar;
class ShowingItem;

// The bubble at an entry of the target bar that offers the magnifier for that very target. It sits on the
// window's root.
class TargetTip : public Component {
public:
    void ShowTipWindow(ShowingItem& entry);
    void CloseTipWindow();
    // Null while it is closed.
    ShowingItem* Entry() const { return targetItem.Get(); }

    void Wake() override;
    void LateUpdate() override;

private:
    void Animate(bool open);

    Node* m_TipWindowBtn = nullptr;
    CanvasGroup* m_Boosters = nullptr;
    Node* m_Next = nullptr;
    EntryBar* m_Bar = nullptr;
    Ref<ShowingItem> targetItem;
    Tween tipWindowSeq;
};

} // namespace vistrel
