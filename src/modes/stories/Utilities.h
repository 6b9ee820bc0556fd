#pragma once

#include "engine/scene/Node.h"

#include <array>
#include <span>

// The stories' additions to GameUtility.
namespace vistrel::stories::utility {

// Among the clips that take a tap there, counted from the front; null when there are fewer.
Node* UiHitted(Vec2 screenPixel, int index);

// Spares: nothing in the game calls these.

// By its path, or else by its name at any depth; null when there is none.
Node* FindDeepChild(const Node& root, std::string_view name);
// The child loses its place, turn and scale, and takes the target's layer.
void AddChildToTarget(Node& target, Node& child);
// One of the numbers, each as likely as its weight; -1 when the lists do not match.
int GetNumByWeight(std::span<const int> numbers, std::span<const int> weights);
// A quaternion for axes of the other hand.
constexpr std::array<float, 4> ConvertRotation(float x, float y, float z, float w) {
    return {x, y, -z, -w};
}

} // namespace vistrel::stories::utility
