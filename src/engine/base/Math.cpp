#include "engine/base/Math.h"

#include "engine/base/Palette.h"

#include <charconv>
#include <cstdio>

namespace vistrel {
namespace {

struct NamedColor {
    std::string_view name;
    std::string_view hex;
};

constexpr NamedColor namedColors[] = {
    {"white", "#FFFFFF"}, {"black", "#000000"},  {"clear", "#00000000"}, {"red", "#FF0000"},  {"green", "#008000"},
    {"blue", "#0000FF"},  {"yellow", "#FFFF00"}, {"orange", "#FFA500"},  {"grey", "#808080"},
};

} // namespace

float WrapDegrees(float degrees) {
    const float wrapped = degrees - 360 * std::floor(degrees / 360);
    return wrapped < 360 ? wrapped : 0;
}

float DeltaDegrees(float from, float to) {
    const float delta = WrapDegrees(to - from);
    return delta > 180 ? delta - 360 : delta;
}

Rect Rect::Intersection(const Rect& other) const {
    return {{std::max(min.x, other.min.x), std::max(min.y, other.min.y)},
            {std::min(max.x, other.max.x), std::min(max.y, other.max.y)}};
}

std::optional<Color> Color::Parse(std::string_view text) {
    if (!text.starts_with('#')) {
        if (const std::optional<Color> own = Palette::Find(text))
            return own;
        const auto* named = std::ranges::find(namedColors, text, &NamedColor::name);
        return named == std::end(namedColors) ? std::nullopt : Parse(named->hex);
    }
    text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 6 && text.size() != 8)
        return std::nullopt;

    const size_t digits = text.size() == 3 ? 1 : 2;
    float channels[4] = {1, 1, 1, 1};
    for (size_t i = 0; i * digits < text.size(); ++i) {
        const char* first = text.data() + i * digits;
        unsigned value = 0;
        if (std::from_chars(first, first + digits, value, 16).ptr != first + digits)
            return std::nullopt;
        channels[i] = value / (digits == 1 ? 15.f : 255.f);
    }
    return Color{channels[0], channels[1], channels[2], channels[3]};
}

std::string Color::Hex() const {
    const auto byte = [](float channel) { return static_cast<uint8_t>(std::lround(Clamp01(channel) * 255)); };
    char text[10];
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", byte(r), byte(g), byte(b), byte(a));
    return text;
}

Affine Affine::Inverse() const {
    const float determinant = Determinant();
    if (determinant == 0)
        return {{}, {}, {}};
    Affine inverse{Vec2{yAxis.y, -xAxis.y} / determinant, Vec2{-yAxis.x, xAxis.x} / determinant, {}};
    inverse.origin = -inverse.Vector(origin);
    return inverse;
}

Rect Affine::Bounds(const Rect& rect) const {
    const Vec2 size = rect.Size();
    return Rect::Around(Point(rect.Center()), {std::abs(xAxis.x * size.x) + std::abs(yAxis.x * size.y),
                                               std::abs(xAxis.y * size.x) + std::abs(yAxis.y * size.y)});
}

} // namespace vistrel
