#include "engine/scene/NodePlace.h"

#include "engine/draw/Screen.h"

namespace vistrel {
namespace {

constexpr std::pair<std::string_view, Anchors> namedAnchors[] = {
    {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}}, {"stretch", {{0, 0}, {1, 1}}},       {"top", {{0.5f, 1}, {0.5f, 1}}},
    {"bottom", {{0.5f, 0}, {0.5f, 0}}},       {"left", {{0, 0.5f}, {0, 0.5f}}},    {"right", {{1, 0.5f}, {1, 0.5f}}},
    {"top-left", {{0, 1}, {0, 1}}},           {"top-right", {{1, 1}, {1, 1}}},     {"bottom-left", {{0, 0}, {0, 0}}},
    {"bottom-right", {{1, 0}, {1, 0}}},       {"top-stretch", {{0, 1}, {1, 1}}},   {"bottom-stretch", {{0, 0}, {1, 0}}},
    {"left-stretch", {{0, 0}, {0, 1}}},       {"right-stretch", {{1, 0}, {1, 1}}}, {"wide", {{0, 0.5f}, {1, 0.5f}}},
    {"tall", {{0.5f, 0}, {0.5f, 1}}},
};

} // namespace

bool ReadJson(const Json& json, Anchors& anchors) {
    for (const auto& [name, named] : namedAnchors)
        if (json.AsString() == name) {
            anchors = named;
            return true;
        }
    return vistrel::ReadJson(json.At(0), anchors.min) && vistrel::ReadJson(json.At(1), anchors.max);
}

NodePlace NodePlace::Of(const Node& node) {
    const Anchors anchor{node.AnchorMin(), node.AnchorMax()};
    const Vec2 fixed{anchor.min.x == anchor.max.x ? 1.f : 0.f, anchor.min.y == anchor.max.y ? 1.f : 0.f};
    return {.anchor = anchor,
            .pivot = node.Pivot(),
            .pos = node.Position() * fixed,
            .size = node.SizeDelta(),
            .inset = node.GetInsets(),
            .scale = node.Scale(),
            .rotation = node.Rotation()};
}

void NodePlace::Put(Node& node) const {
    const auto [min, max] = anchor;
    node.SetAnchors(min, max);
    node.SetPivot(pivot.value_or((min + max) / 2));
    node.SetInsets(inset);
    const auto pick = [&](Vec2 stretched, Vec2 fixed) {
        return Vec2{min.x != max.x ? stretched.x : fixed.x, min.y != max.y ? stretched.y : fixed.y};
    };
    node.SetPosition(pick(node.Position(), {}) + pos);
    node.SetSizeDelta(pick(node.SizeDelta(), size));
    node.SetRotation(rotation);
    node.SetScale(scale * zoom);
    if (zoom != 1) {
        const Vec2 fixedPoint = min + (max - min) * node.Pivot();
        node.SetAnchors(fixedPoint + (min - fixedPoint) / zoom, fixedPoint + (max - fixedPoint) / zoom);
        node.SetSizeDelta(node.SizeDelta() / zoom);
    }
}

void WidePlace::Follow() {
    if (const bool wasWide = std::exchange(isWide, Screen::I().IsWide()); wasWide != isWide)
        (isWide ? wide : upright).Put(GetNode());
}

} // namespace vistrel
