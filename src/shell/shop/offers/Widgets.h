#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

class Graphic;

// Spares: nothing in the game uses these.

// A bubble that says what ad removal is, for three seconds.
class TakeoutADTip : public Component {
public:
    static constexpr float showTime = 3;

    // While the bubble is up, this does nothing.
    void Show();
    void Hide(bool force);

    void OnDisable() override { Hide(true); }

private:
    Tween motion;
    bool active = false;
};

// A tab that runs its action when it becomes the selected one. Its child "Selected" marks it.
class ShopGuideBtn : public Component {
public:
    void BtnOnClick();
    void UnSelect() { SetSelected(false); }
    void RegistClickAction(Action action) { clickAction = std::move(action); }

    void Wake() override;

private:
    void SetSelected(bool value);

    Graphic* Selected = nullptr;
    Action clickAction;
    bool isSelected = false;
};

} // namespace vistrel
