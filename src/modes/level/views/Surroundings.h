#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace vistrel {

class Image;

// What a window shows on both sides of a level's pictures when it is wider than they are: their own scenery, out of
// focus. It lies behind them and goes wherever they go.
class Surroundings : public Component {
public:
    // What a bundle calls the surroundings of that main picture.
    static std::string NameOf(const std::string& mainName) { return mainName + "-around"; }

    // The picture goes into the middle third. An older bundle has no sprite for it.
    void Show(const Node& picture, SpritePtr sprite);
    void Clear();

    void LateUpdate() override;

private:
    struct Entry {
        Image* image;
        Ref<const Node> picture;
    };

    std::vector<Entry> entries;
};

} // namespace vistrel
