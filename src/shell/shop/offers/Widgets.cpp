#include "shell/shop/offers/Widgets.h"

#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel {
namespace {

constexpr float scaleSeconds = 0.2f;

} // namespace

void TakeoutADTip::Show() {
    if (std::exchange(active, true))
        return;
    SetNodeActive(true);
    GetNode().SetScale(0);
    motion = tween::Sequence(this)
                 .Append(tween::Scale(GetNode(), 1, scaleSeconds))
                 .Wait(showTime - scaleSeconds)
                 .OnComplete([this] { Hide(false); });
}

void TakeoutADTip::Hide(bool force) {
    motion.Kill();
    if (!force) {
        motion = tween::Scale(GetNode(), 0, scaleSeconds).OnComplete([this] { Hide(true); });
    } else if (std::exchange(active, false)) {
        SetNodeActive(false);
    }
}

void ShopGuideBtn::Wake() {
    Selected = Child<Graphic>("Selected");
    GetNode().GetOrAdd<Button>().onClick.Add(this, [this] { BtnOnClick(); });
    UnSelect();
}

void ShopGuideBtn::BtnOnClick() {
    if (!GameCenterController::I().CanClickBtn() || isSelected)
        return;
    SetSelected(true);
    Invoke(clickAction);
}

void ShopGuideBtn::SetSelected(bool value) {
    isSelected = value;
    Selected->color = value ? Color::White() : Color::Clear();
}

} // namespace vistrel
