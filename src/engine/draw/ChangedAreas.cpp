#include "engine/draw/ChangedAreas.h"

namespace vistrel {
namespace {

using Batch = DrawList::Batch;
using ScreenVertex = DrawList::ScreenVertex;

Rect Union(const Rect& a, const Rect& b) {
    return {{std::min(a.min.x, b.min.x), std::min(a.min.y, b.min.y)},
            {std::max(a.max.x, b.max.x), std::max(a.max.y, b.max.y)}};
}

// Rectangles that are cheaper to draw together become one.
class Areas {
public:
    explicit Areas(Vec2 screenSize) : screen{{}, screenSize} {}

    // Then drawing it whole costs no more.
    bool AreMost() const {
        constexpr double most = 0.75;
        double pixels = 0;
        for (const Rect& area : areas)
            pixels += PixelCount(area);
        return pixels > PixelCount(screen) * most;
    }

    std::vector<Rect> Take() { return AreMost() ? std::vector{screen} : std::move(areas); }

    void Add(Rect area) {
        constexpr double costOfAnother = 64 * 64; // in pixels
        constexpr size_t most = 12;
        if (PixelCount(area) <= 0)
            return;
        while (!areas.empty()) {
            const auto waste = [&](const Rect& other) {
                return PixelCount(Union(area, other)) - PixelCount(area) - PixelCount(other);
            };
            const auto nearest = std::ranges::min_element(areas, {}, waste);
            if (waste(*nearest) > costOfAnother && areas.size() < most)
                break;
            area = Union(area, *nearest);
            areas.erase(nearest);
        }
        areas.push_back(area);
    }

private:
    Rect screen;
    std::vector<Rect> areas;
};

bool IsSameVertex(const ScreenVertex& a, const ScreenVertex& b) {
    return a.pixel == b.pixel && a.uv == b.uv && a.premultiplied == b.premultiplied;
}

bool IsSameMaterial(const Batch& a, const Batch& b) {
    return a.step == b.step && a.texture == b.texture && a.grey == b.grey && a.clip == b.clip;
}

// A list as one row of triangles, with the steps of its layers in between.
class Row {
public:
    struct Part {
        const Batch* batch;
        std::span<const int> corners; // none: a step
    };

    Row(const DrawList& list, std::span<const Batch> batches) : list(list) {
        for (const Batch& batch : batches) {
            if (batch.step != DrawList::Step::Triangles)
                parts.push_back({&batch, {}});
            for (int i = 0; i < batch.indexCount; i += 3)
                parts.push_back({&batch, std::span(list.Indices()).subspan(batch.firstIndex + i, 3)});
        }
    }

    const ScreenVertex& Vertex(const Part& part, int corner) const {
        return list.Vertices()[part.batch->firstVertex + part.corners[corner]];
    }

    Rect Area(const Part& part) const {
        return part.corners.empty() ? ClipArea(list, *part.batch)
                                    : TriangleArea(list, *part.batch, part.corners.first<3>());
    }

    const DrawList& list;
    std::vector<Part> parts;
};

class Comparison {
public:
    Comparison(const Row& now, const Row& then) : now(now), then(then) {}

    // Where a pixel lies in no part that came, went or changed, the same parts in the same order make it up.
    void Run(Areas& areas) {
        size_t a = 0;
        size_t b = 0;
        const auto pass = [&areas](const Row& row, size_t& at, size_t count) {
            for (; count > 0; --count)
                areas.Add(row.Area(row.parts[at++]));
        };
        while (a < now.parts.size() && b < then.parts.size()) {
            if (IsSame(a, b)) {
                ++a;
                ++b;
                continue;
            }
            const auto [come, gone] = Difference(a, b);
            pass(now, a, come);
            pass(then, b, gone);
            if (areas.AreMost())
                return;
        }
        pass(now, a, now.parts.size() - a);
        pass(then, b, then.parts.size() - b);
    }

private:
    bool IsSame(size_t a, size_t b) const {
        const Row::Part& part = now.parts[a];
        const Row::Part& other = then.parts[b];
        if (!IsSameMaterial(*part.batch, *other.batch))
            return false;
        for (int corner = 0; corner < std::ssize(part.corners); ++corner)
            if (!IsSameVertex(now.Vertex(part, corner), then.Vertex(other, corner)))
                return false;
        return true;
    }

    // How many parts have come and gone here, until the two rows agree again.
    std::pair<size_t, size_t> Difference(size_t a, size_t b) const {
        constexpr size_t furthest = 64;
        const size_t leftNow = now.parts.size() - a;
        const size_t leftThen = then.parts.size() - b;
        if (leftNow != leftThen)
            for (size_t ahead = 1; ahead <= furthest; ++ahead) {
                if (ahead < leftNow && IsSame(a + ahead, b))
                    return {ahead, 0};
                if (ahead < leftThen && IsSame(a, b + ahead))
                    return {0, ahead};
            }
        return {1, 1};
    }

    const Row& now;
    const Row& then;
};

bool IsSameBatch(const DrawList& now, const Batch& a, const DrawList& then, const Batch& b) {
    const auto vertices = [](const DrawList& list, const Batch& batch) {
        return std::span(list.Vertices()).subspan(batch.firstVertex, batch.vertexCount);
    };
    const auto indices = [](const DrawList& list, const Batch& batch) {
        return std::span(list.Indices()).subspan(batch.firstIndex, batch.indexCount);
    };
    return IsSameMaterial(a, b) && std::ranges::equal(vertices(now, a), vertices(then, b), IsSameVertex) &&
           std::ranges::equal(indices(now, a), indices(then, b));
}

// What a texture's new pixels are seen on.
void AddRenewed(const DrawList& list, const Batch& batch, const Rect& renewed, Areas& areas) {
    for (int i = 0; i < batch.indexCount; i += 3) {
        const std::span<const int, 3> corners = std::span(list.Indices()).subspan(batch.firstIndex + i).first<3>();
        Rect uv{{1, 1}, {0, 0}};
        for (const int corner : corners) {
            const Vec2 at = list.Vertices()[batch.firstVertex + corner].uv;
            uv = Union(uv, {at, at});
        }
        if (uv.Overlaps(renewed))
            areas.Add(TriangleArea(list, batch, corners));
    }
}

} // namespace

double PixelCount(const Rect& area) {
    const Vec2 size = area.Size();
    return size.x > 0 && size.y > 0 ? double{size.x} * size.y : 0;
}

Rect ClipArea(const DrawList& list, const Batch& batch) {
    const float height = list.PixelSize().y;
    return {{batch.clip.min.x, height - batch.clip.max.y}, {batch.clip.max.x, height - batch.clip.min.y}};
}

Rect TriangleArea(const DrawList& list, const Batch& batch, std::span<const int, 3> corners) {
    const ScreenVertex* vertices = &list.Vertices()[batch.firstVertex];
    const auto [left, right] =
        std::minmax({vertices[corners[0]].pixel.x, vertices[corners[1]].pixel.x, vertices[corners[2]].pixel.x});
    const auto [top, bottom] =
        std::minmax({vertices[corners[0]].pixel.y, vertices[corners[1]].pixel.y, vertices[corners[2]].pixel.y});
    return Rect{{std::floor(left), std::floor(top)}, {std::ceil(right), std::ceil(bottom)}}.Intersection(
        ClipArea(list, batch));
}

std::vector<Rect> ChangedAreas(const DrawList& now, const DrawList& then,
                               const std::function<Rect(const Texture&)>& renewed) {
    Areas areas(now.PixelSize());
    for (const Batch& batch : now.Batches())
        if (batch.texture)
            if (const Rect part = renewed(*batch.texture); part.min.x < part.max.x)
                AddRenewed(now, batch, part, areas);

    // Most of a picture stands still.
    const auto isSame = [&](const Batch& a, const Batch& b) { return IsSameBatch(now, a, then, b); };
    std::span<const Batch> left = now.Batches();
    std::span<const Batch> leftThen = then.Batches();
    while (!left.empty() && !leftThen.empty() && isSame(left.front(), leftThen.front())) {
        left = left.subspan(1);
        leftThen = leftThen.subspan(1);
    }
    while (!left.empty() && !leftThen.empty() && isSame(left.back(), leftThen.back())) {
        left = left.first(left.size() - 1);
        leftThen = leftThen.first(leftThen.size() - 1);
    }
    Comparison(Row(now, left), Row(then, leftThen)).Run(areas);
    return areas.Take();
}

} // namespace vistrel
