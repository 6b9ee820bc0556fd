#pragma once

#include "engine/base/Math.h"

namespace vistrel {

class Json;

// In templates: "left", "center", "right", and "start" for the side on which the text's direction begins.
enum class TextAlign { Left, Center, Right, Start };
// "top", "middle", "bottom".
enum class TextVAlign { Top, Middle, Bottom };
// "auto" (by the text), "ltr", "rtl".
enum class TextDirection { Auto, LeftToRight, RightToLeft };

// All that decides where the letters of a text stand.
struct TextStyle {
    std::string font = "Main"; // under "Fonts/"; what it lacks comes from the other fonts
    float size = 40;
    TextAlign align = TextAlign::Center;
    TextVAlign valign = TextVAlign::Middle;
    TextDirection direction = TextDirection::Auto;
    bool wrap = false;
    // Shrinks down to minSize until it fits its box, and then ends in an ellipsis. Otherwise it may overflow.
    bool fit = true;
    float minSize = 0;     // 0: 60 % of the size
    float lineSpacing = 1; // times what the script needs
    bool richText = true;  // <color=#RRGGBB>, <color=name>, <size=N> and <b>; off for what players have typed

    bool operator==(const TextStyle&) const = default;
};

// Neither shadow nor outline shows until it has a colour, and neither takes room in a layout. Glyphs are painted one
// by one, so the shadow of outlined letters, which overlap, should be opaque.
struct TextShadow {
    Color color = Color::Clear();
    Vec2 offset{0, -3};
};

struct TextOutline {
    Color color = Color::Clear();
    float width = 3;
};

// The palette's "ink".
constexpr Color defaultTextColor{0x4A / 255.f, 0x2C / 255.f, 0x1A / 255.f, 1};

bool ReadJson(const Json& json, TextAlign& value);
bool ReadJson(const Json& json, TextVAlign& value);
bool ReadJson(const Json& json, TextDirection& value);

template <class F> void Describe(F& f, TextStyle& r) {
    f("font", r.font);
    f("size", r.size);
    f("align", r.align);
    f("valign", r.valign);
    f("direction", r.direction);
    f("wrap", r.wrap);
    f("fit", r.fit);
    f("minSize", r.minSize);
    f("lineSpacing", r.lineSpacing);
    f("richText", r.richText);
}

template <class F> void Describe(F& f, TextShadow& r) {
    f("color", r.color);
    f("offset", r.offset);
}

template <class F> void Describe(F& f, TextOutline& r) {
    f("color", r.color);
    f("width", r.width);
}

} // namespace vistrel
