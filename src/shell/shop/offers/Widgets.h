#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

class Graphic;

// A bubble that says what ad removal is, for three seconds.
class TakeoutADTip : public Component {
public:
    static constexpr float showTime = 3;

    void Hide(bool force);

    void OnDisable() override { Hide(true); }

private:
    Tween motion;
    bool active = false;

public:
    // Spares: nothing in the game calls these.

    // While the bubble is up, this does nothing.
    void Show();
};

// A tab that runs its action when it becomes the selected one. Its child "Selected" marks it.
class ShopGuideBtn : public Component {
public:
    void BtnOnClick();
    void UnSelect() { SetSelected(false); }

    void Wake() override;

private:
    void SetSelected(bool value);

    Graphic* Selected = nullptr;
    Action clickAction;
    bool isSelected = false;

public:
    // Spares: nothing in the game calls these.
    void RegistClickAction(Action action) { clickAction = std::move(action); }
};

} // namespace vistrel
