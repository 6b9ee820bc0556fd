#pragma once

#include "engine/text/TextStyle.h"
#include "engine/ui/Graphic.h"

namespace vistrel {

class TextLayout;

// A text in any script, in logical order, set in its node's rectangle. Everything may be changed at any time, also
// before it wakes; it is laid out again only when something did change. The style's fields stand directly in a
// template:
//
//     "Label": {"text": "Play", "size": 56, "color": "white", "shadow": {"color": "#00000040"}}
class Label : public Graphic {
public:
    Label();
    ~Label();

    TextStyle style;
    TextShadow shadow;
    TextOutline outline;

    const std::string& Text() const { return m_text; }
    void SetText(std::string text) { m_text = std::move(text); }

    // At the full size: the width without wrapping, and the height at the present width.
    float PreferredWidth();
    float PreferredHeight();
    Vec2 PreferredSize() override { return {PreferredWidth(), PreferredHeight()}; }

    // Whether some of the text gave way to an ellipsis.
    bool IsTruncated();
    const TextLayout& Layout();

    void Draw(DrawList& list) override;

    template <class F> friend void Describe(F& f, Label& r) {
        Describe(f, static_cast<Graphic&>(r));
        Describe(f, r.style);
        f("text", r.m_text);
        f("shadow", r.shadow);
        f("outline", r.outline);
    }

private:
    // On a mirrored node, left and right change places.
    TextStyle ShownStyle() const;

    std::string m_text;
    struct Typeset;
    std::unique_ptr<Typeset> typeset;
};

} // namespace vistrel
