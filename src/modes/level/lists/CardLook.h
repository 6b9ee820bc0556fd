#pragma once

#include "engine/base/Math.h"

namespace vistrel {

// How a card's ground tells the three kinds of list apart.
enum class CardLook { Normal = 0, Free = 1, AdUnlock = 2 };

constexpr CardLook LookOf(bool free, bool adUnlock) {
    return adUnlock ? CardLook::AdUnlock : free ? CardLook::Free : CardLook::Normal;
}

// The tint of a card's white face.
constexpr Color ColorOf(CardLook look) {
    if (look == CardLook::Normal)
        return Color::White();
    return look == CardLook::Free ? Color{0.9f, 0.98f, 0.84f} : Color{0.87f, 0.94f, 1};
}

} // namespace vistrel
