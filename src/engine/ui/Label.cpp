#include "engine/ui/Label.h"

#include "engine/text/TextPainter.h"

namespace vistrel {

struct Label::Typeset {
    TextLayout layout;
    TextPainter painter;
};

Label::Label() : typeset(std::make_unique<Typeset>()) {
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
    typeset->layout.SetText(m_text, ShownStyle());
    return typeset->layout.UnwrappedWidth();
}

float Label::PreferredHeight() {
    typeset->layout.SetText(m_text, ShownStyle());
    return typeset->layout.HeightAt(GetNode().Size().x);
}

bool Label::IsTruncated() {
    return Layout().IsTruncated();
}

const TextLayout& Label::Layout() {
    typeset->layout.SetText(m_text, ShownStyle());
    typeset->layout.Arrange(GetNode().Size());
    return typeset->layout;
}

void Label::Draw(DrawList& list) {
    if (m_text.empty() || color.a <= 0)
        return;
    const Rect rect = GetNode().LocalRect();
    typeset->painter.Draw(list, Layout(), {{rect.min.x, rect.max.y}, color, shadow, outline});
}

} // namespace vistrel
