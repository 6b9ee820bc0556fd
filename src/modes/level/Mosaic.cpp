#include "modes/level/Mosaic.h"

#include "engine/draw/DrawList.h"
#include "engine/ui/SpriteRenderer.h"

namespace vistrel {
namespace {

constexpr int lowestStandingOrder = 2;
constexpr int highestStandingOrder = 990;
constexpr int highestOrder = 1000;

Vec2 PairAt(const Json& numbers, size_t index) {
    return {numbers.At(index).AsFloat(), numbers.At(index + 1).AsFloat()};
}

} // namespace

// The stamps of one sorting order.
class Mosaic::Layer : public SpriteRenderer {
public:
    Layer(MosaicPtr mosaic, int order) : mosaic(std::move(mosaic)), stamps(this->mosaic->layers.at(order)) {
        sortingOrder = order;
    }

    void Draw(DrawList& list) override { Mosaic::Draw(stamps, list, color); }

private:
    MosaicPtr mosaic;
    std::span<const Stamp> stamps;
};

MosaicPtr Mosaic::Parse(const Json& description, std::span<const TexturePtr> pages) {
    const auto mosaic = std::make_shared<Mosaic>();
    mosaic->size = PairAt(description["size"], 0);
    // Page, left, top, width, height; null for a number that only the builder has used.
    for (const Json& numbers : description["pictures"].Items()) {
        if (numbers.IsNull()) {
            mosaic->pictures.emplace_back();
            continue;
        }
        const size_t page = numbers.At(0).AsInt();
        const Rect area{PairAt(numbers, 1), PairAt(numbers, 1) + PairAt(numbers, 3)};
        if (page >= pages.size() || !pages[page] || area.Size().x < 1 || area.Size().y < 1 ||
            area.Intersection({{}, pages[page]->Size()}) != area)
            return nullptr;
        mosaic->pictures.push_back(std::make_shared<Sprite>("", pages[page], area));
    }
    // Order and transform; then a picture and its top left corner, for each strip of the stamp. The strips share the
    // transform, so that they join without a crack.
    for (const Json& numbers : description["stamps"].Items()) {
        const int order = numbers.At(0).AsInt(-1);
        const Affine place{PairAt(numbers, 1), PairAt(numbers, 3), PairAt(numbers, 5)};
        for (size_t at = 7; at < numbers.Items().size(); at += 3) {
            const SpritePtr picture = mosaic->Picture(numbers.At(at).AsInt(-1));
            if (!picture || order < 0 || order > highestOrder)
                return nullptr;
            const Rect area{PairAt(numbers, at + 1), PairAt(numbers, at + 1) + picture->Size()};
            mosaic->layers[order].push_back({picture.get(), place, area, place.Bounds(area)});
        }
    }
    return mosaic->layers.empty() ? nullptr : mosaic;
}

SpritePtr Mosaic::Picture(int number) const {
    return number >= 0 && number < std::ssize(pictures) ? pictures[number] : nullptr;
}

void Mosaic::Draw(DrawList& list, Color color) const {
    for (const auto& [order, stamps] : layers)
        Draw(stamps, list, color);
}

void Mosaic::Draw(std::span<const Stamp> stamps, DrawList& list, Color color) {
    constexpr int triangles[] = {0, 1, 2, 0, 2, 3};
    const Rect view = list.Transform().Inverse().Bounds(list.Clip());
    for (const auto& [sprite, place, area, bounds] : stamps) {
        if (!bounds.Overlaps(view))
            continue;
        const Rect uv = sprite->Uv();
        const Vertex corners[] = {{place.Point(area.min), uv.min, color},
                                  {place.Point({area.max.x, area.min.y}), {uv.max.x, uv.min.y}, color},
                                  {place.Point(area.max), uv.max, color},
                                  {place.Point({area.min.x, area.max.y}), {uv.min.x, uv.max.y}, color}};
        list.AddMesh({sprite->texture.get()}, corners, triangles);
    }
}

void Mosaic::AddLayers(const MosaicPtr& mosaic, Node& node) {
    for (const auto& [order, stamps] : mosaic->layers)
        node.AddChild("layer").Add<Layer>(mosaic, order);
}

int Mosaic::OrderAt(float y, float height) {
    return lowestStandingOrder +
           static_cast<int>(Clamp01(1 - y / height) * (highestStandingOrder - lowestStandingOrder));
}

} // namespace vistrel
