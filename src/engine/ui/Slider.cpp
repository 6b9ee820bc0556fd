#include "engine/ui/Slider.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

namespace vistrel {

void Slider::Wake() {
    if (Graphic* track = GetNode().Get<Graphic>())
        track->takesTaps |= interactable;
    SetValue(value);
}

void Slider::SetValue(float newValue) {
    value = Clamp01(newValue);
    if (Node* fill = GetNode().Find("Fill"))
        fill->SetAnchors({0, fill->AnchorMin().y}, {value, fill->AnchorMax().y});
    if (Node* handle = GetNode().Find("Handle"))
        handle->SetAnchors({value, handle->AnchorMin().y}, {value, handle->AnchorMax().y});
}

void Slider::OnDrag(const PointerEvent& event) {
    const Rect track = GetNode().LocalRect();
    if (!interactable || !CanvasGroup::IsInteractable(GetNode()) || track.Size().x <= 0)
        return;
    const float old = value;
    SetValue((GetNode().ToLocal(event.world).x - track.min.x) / track.Size().x);
    if (value != old)
        onChanged.Emit(value);
}

} // namespace vistrel
