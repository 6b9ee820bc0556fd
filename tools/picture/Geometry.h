#pragma once

#include <algorithm>
#include <cmath>

namespace vistrel::tools {

struct Point {
    double x = 0;
    double y = 0;
};

// A rectangle of whole pixels or units, y downward; right and bottom lie just outside it.
struct Box {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;

    static Box Around(Point point) {
        const int x = static_cast<int>(std::floor(point.x));
        const int y = static_cast<int>(std::floor(point.y));
        return {x, y, x + 1, y + 1};
    }

    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
    int LongerSide() const { return std::max(Width(), Height()); }
    bool IsEmpty() const { return right <= left || bottom <= top; }
    Point Centre() const { return {(left + right) / 2.0, (top + bottom) / 2.0}; }

    // Shares run from the left and from the bottom, as the game's pivots do.
    Point PointAt(Point share) const { return {left + share.x * Width(), bottom - share.y * Height()}; }

    bool Contains(double x, double y) const { return x >= left && x < right && y >= top && y < bottom; }
    bool Overlaps(const Box& other) const { return !Intersection(other).IsEmpty(); }
    Box Grown(int by) const { return {left - by, top - by, right + by, bottom + by}; }
    Box Moved(int dx, int dy) const { return {left + dx, top + dy, right + dx, bottom + dy}; }

    Box Intersection(const Box& other) const {
        const Box common{std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                         std::min(bottom, other.bottom)};
        return common.IsEmpty() ? Box{} : common;
    }

    Box Union(const Box& other) const {
        if (IsEmpty() || other.IsEmpty())
            return IsEmpty() ? other : *this;
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                std::max(bottom, other.bottom)};
    }

    bool operator==(const Box&) const = default;
};

inline int Round(double value) {
    return static_cast<int>(std::lround(value));
}

} // namespace vistrel::tools
