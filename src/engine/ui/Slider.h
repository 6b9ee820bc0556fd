#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Pointer.h"

namespace vistrel {

// A value from 0 to 1 along the node's width. Its child "Fill" stretches up to the value and its child "Handle" sits
// on it; either may be missing.
class Slider : public Component, public PressHandler, public DragHandler {
public:
    Signal<float> onChanged;
    bool interactable = true;

    float Value() const { return value; }
    // Tells no listener.
    void SetValue(float newValue);

    void Wake() override;
    void OnPress(const PointerEvent& event) override { OnDrag(event); }
    void OnDrag(const PointerEvent& event) override;

    template <class F> friend void Describe(F& f, Slider& r) {
        f("interactable", r.interactable);
        f("value", r.value);
    }

private:
    float value = 0;
};

} // namespace vistrel
