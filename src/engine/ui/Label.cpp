#include "engine/ui/Label.h"

#include "engine/text/TextPainter.h"

namespace vistrel {

Label::Label() : layout(std::make_unique<TextLayout>()), painter(std::make_unique<TextPainter>()) {
    color = defaultTextColor;
}

Label::~Label() = default;

TextStyle Label::ShownStyle() const {
    TextStyle shown = style;
    if (style.align != TextAlign::Center && GetNode().IsMirrored())
        shown.align = style.align == TextAlign::Right ? TextAlign::Left : TextAlign::Right;
    return shown;
}

float Label::PreferredWidth() {
    layout->SetText(m_text, ShownStyle());
    return layout->UnwrappedWidth();
}

float Label::PreferredHeight() {
    layout->SetText(m_text, ShownStyle());
    return layout->HeightAt(GetNode().Size().x);
}

bool Label::IsTruncated() {
    return Layout().IsTruncated();
}

const TextLayout& Label::Layout() {
    layout->SetText(m_text, ShownStyle());
    layout->Arrange(GetNode().Size());
    return *layout;
}

void Label::Draw(DrawList& list) {
    if (m_text.empty() || color.a <= 0)
        return;
    const Rect rect = GetNode().LocalRect();
    painter->Draw(list, Layout(), {{rect.min.x, rect.max.y}, color, shadow, outline});
}

} // namespace vistrel
