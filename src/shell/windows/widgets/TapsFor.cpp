#include "shell/windows/widgets/TapsFor.h"

#include "engine/ui/Graphic.h"

namespace vistrel {

void TapsFor::Wake() {
    if (Graphic* graphic = GetNode().Get<Graphic>())
        graphic->takesTaps = true;
}

Button* TapsFor::Shown() const {
    for (const std::string& name : buttons)
        if (Button* button = Child<Button>(name); button->IsUsable())
            return button;
    return nullptr;
}

void TapsFor::OnPress(const PointerEvent& event) {
    pressed = Shown();
    if (pressed)
        pressed->OnPress(event);
}

void TapsFor::OnRelease(const PointerEvent& event) {
    if (pressed)
        pressed->OnRelease(event);
}

void TapsFor::OnClick(const PointerEvent& event) {
    if (pressed && pressed.Get() == Shown())
        pressed->OnClick(event);
}

} // namespace vistrel
