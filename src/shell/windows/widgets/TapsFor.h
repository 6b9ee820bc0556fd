#pragma once

#include "engine/ui/Button.h"

#include <string>
#include <vector>

namespace vistrel {

// On a card or a picture that has its button below it. Most people tap what they see, so that counts as a tap on the
// first of these buttons that shows, and it dips under the finger.
class TapsFor : public Component, public PressHandler, public ClickHandler {
public:
    std::vector<std::string> buttons;

    void Wake() override;
    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    void OnClick(const PointerEvent& event) override;
    bool ForgivesStraying() const override { return true; }

    template <class F> friend void Describe(F& f, TapsFor& r) { f("buttons", r.buttons); }

private:
    Button* Shown() const;

    Ref<Button> pressed;
};

} // namespace vistrel
