#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace vistrel {

constexpr float Pi = 3.14159265358979f;
constexpr float Radians(float degrees) {
    return degrees * (Pi / 180);
}
constexpr float Degrees(float radians) {
    return radians * (180 / Pi);
}
constexpr float Clamp01(float value) {
    return std::clamp(value, 0.f, 1.f);
}

// Not clamped, because eases overshoot. Exact at both ends.
template <class T> constexpr T Lerp(const T& from, const T& to, float t) {
    return from * (1 - t) + to * t;
}

// The same angle in [0, 360).
float WrapDegrees(float degrees);
// The shortest turn between two angles, in [-180, 180].
float DeltaDegrees(float from, float to);

// A point or a size. The y axis points up everywhere, on the screen too.
struct Vec2 {
    float x = 0;
    float y = 0;

    constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
    constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
    constexpr Vec2 operator*(Vec2 other) const { return {x * other.x, y * other.y}; }
    constexpr Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Vec2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
    constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
    constexpr bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
};

// Three Euler angles, or a reading of a motion sensor.
struct Vec3 {
    float x = 0;
    float y = 0;
    float z = 0;

    constexpr Vec3 operator+(Vec3 other) const { return {x + other.x, y + other.y, z + other.z}; }
    constexpr Vec3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    constexpr bool operator==(const Vec3&) const = default;
};

// Distances inwards from the four edges of a rectangle.
struct Insets {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;

    constexpr bool operator==(const Insets&) const = default;
};

struct Rect {
    Vec2 min;
    Vec2 max;

    static constexpr Rect Around(Vec2 center, Vec2 size) { return {center - size / 2, center + size / 2}; }

    constexpr Vec2 Size() const { return max - min; }
    constexpr Vec2 Center() const { return (min + max) / 2; }
    constexpr bool Contains(Vec2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
    // A shared edge is no overlap.
    constexpr bool Overlaps(const Rect& other) const {
        return max.x > other.min.x && max.y > other.min.y && min.x < other.max.x && min.y < other.max.y;
    }
    constexpr Rect Shrunk(Insets by) const { return {min + Vec2{by.left, by.bottom}, max - Vec2{by.right, by.top}}; }
    // Has a negative size where the two do not meet.
    Rect Intersection(const Rect& other) const;
    constexpr bool operator==(const Rect&) const = default;
};

// Channels from 0 to 1, straight alpha.
struct Color {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    // "#RGB", "#RRGGBB", "#RRGGBBAA", a plain name such as "red", or a name of the palette such as "ink".
    static std::optional<Color> Parse(std::string_view text);

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator+(Color other) const { return {r + other.r, g + other.g, b + other.b, a + other.a}; }
    constexpr Color operator*(Color other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
    constexpr Color operator*(float factor) const { return {r * factor, g * factor, b * factor, a * factor}; }
    constexpr bool operator==(const Color&) const = default;

    // "#RRGGBBAA".
    std::string Hex() const;
};

// A 2D transform: the images of the two axes, and of the origin.
struct Affine {
    Vec2 xAxis{1, 0};
    Vec2 yAxis{0, 1};
    Vec2 origin;

    constexpr Vec2 Vector(Vec2 v) const { return xAxis * v.x + yAxis * v.y; }
    constexpr Vec2 Point(Vec2 p) const { return Vector(p) + origin; }
    constexpr Affine operator*(const Affine& inner) const {
        return {Vector(inner.xAxis), Vector(inner.yAxis), Point(inner.origin)};
    }
    constexpr float Determinant() const { return xAxis.x * yAxis.y - xAxis.y * yAxis.x; }

    // Swaps left and right about the upright line at that x.
    static Affine Reflection(float x) { return {{-1, 0}, {0, 1}, {2 * x, 0}}; }

    // A collapsed transform has no inverse: everything then maps to the origin.
    Affine Inverse() const;
    // The upright rectangle around the transformed one.
    Rect Bounds(const Rect& rect) const;
};

} // namespace vistrel
