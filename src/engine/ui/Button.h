#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Pointer.h"
#include "engine/motion/Tween.h"

namespace vistrel {

// Makes its node answer taps: the graphic on it takes them, and the node dips under the finger.
class Button : public Component, public PressHandler, public ClickHandler {
public:
    struct Any; // see AnyButton.h
    Signal<> onClick;
    bool interactable = true;
    float pressedScale = 0.9f; // 1: no bounce
    bool silent = false;
    bool answersBack = false;      // the back key presses it
    bool takesQuickClicks = false; // for an arrow that turns pages, and whatever else answers each click

    // As if tapped.
    void Click();
    // Also asks the groups above it.
    bool IsUsable() const;

    void Wake() override;
    void OnDisable() override;
    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    bool ForgivesStraying() const override { return true; }
    bool TakesQuickClicks() const override { return takesQuickClicks; }
    void OnClick(const PointerEvent& event) override;

    template <class F> friend void Describe(F& f, Button& r) {
        f("interactable", r.interactable);
        f("pressedScale", r.pressedScale);
        f("silent", r.silent);
        f("answersBack", r.answersBack);
        f("takesQuickClicks", r.takesQuickClicks);
    }

private:
    Tween BounceTo(float factor, float seconds);

    Tween bounce;
    float dip = 1; // the share of the node's scale that is the bounce's
};

// A button that flips between on and off, and shows its children "On" and "Off" accordingly.
class Toggle : public Button {
public:
    Signal<bool> onChanged;

    bool IsOn() const { return on; }
    // Tells no listener.
    void SetOn(bool value);

    void Wake() override;

    template <class F> friend void Describe(F& f, Toggle& r) {
        Describe(f, static_cast<Button&>(r));
        f("on", r.on);
    }

private:
    bool on = false;
};

} // namespace vistrel
