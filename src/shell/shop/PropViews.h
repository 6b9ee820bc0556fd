#pragma once

#include "engine/draw/Sprite.h"

namespace vistrel {

// What the windows that show props and progress share.
struct PropViews {
    // The small and the large picture of a prop. An unknown id gives null.
    static SpritePtr Icon(int propID);
    static SpritePtr Picture(int propID);
    // Such as "Magnifierx5".
    static std::string NameAndAmount(int propID, std::string_view amount);
    // The fill amount of a bar of that length. Any progress at all shows as a rounded stub.
    static float BarFill(float percent, float barLength);
};

} // namespace vistrel
