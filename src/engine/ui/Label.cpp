#include "engine/ui/Label.h"

namespace vistrel {

float Label::PreferredWidth() {
    layout.SetText(m_text, style);
    return layout.UnwrappedWidth();
}

float Label::PreferredHeight() {
    layout.SetText(m_text, style);
    return layout.HeightAt(GetNode().Size().x);
}

const TextLayout& Label::Layout() {
    layout.SetText(m_text, style);
    layout.Arrange(GetNode().Size());
    return layout;
}

void Label::Draw(DrawList& list) {
    if (m_text.empty() || color.a <= 0)
        return;
    const Rect rect = GetNode().LocalRect();
    painter.Draw(list, Layout(), {{rect.min.x, rect.max.y}, color, shadow, outline});
}

} // namespace vistrel
