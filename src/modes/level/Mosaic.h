#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Node.h"

#include <map>
#include <span>

namespace vistrel {

class DrawList;

// A picture too large for a texture, as the content builder cuts it (tools/mosaic): a coarse ground, sharp patches
// where the ground has edges, and stamps of shared sprites. Its units are those of the drawing, with y upward from its
// bottom left corner.
class Mosaic {
public:
    // Null when the description does not fit the pages.
    static std::shared_ptr<const Mosaic> Parse(const Json& description, std::span<const TexturePtr> pages);

    Vec2 Size() const { return size; }
    // By the number that the builder gave it; null when there is none.
    SpritePtr Picture(int number) const;

    // Draws what is in view, back to front: for a graphic that shows all of it.
    void Draw(DrawList& list, Color color = {}) const;

    // Gives a node a child for each sorting order in use, so that other sprites can stand between the stamps. The
    // ground has order 0.
    static void AddLayers(const std::shared_ptr<const Mosaic>& mosaic, Node& node);

    // The sorting order of what stands at this height: from 2 at the top to 990 at the bottom.
    static int OrderAt(float y, float height);

private:
    class Layer;

    struct Stamp {
        const Sprite* sprite;
        Affine place;
        Rect area; // before it is placed: in pixels, with y downward
        Rect bounds;
    };

    static void Draw(std::span<const Stamp> stamps, DrawList& list, Color color);

    Vec2 size;
    std::vector<SpritePtr> pictures;
    std::map<int, std::vector<Stamp>> layers;
};
using MosaicPtr = std::shared_ptr<const Mosaic>;

} // namespace vistrel
