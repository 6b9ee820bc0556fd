#pragma once

#include "engine/skeleton/Skeleton.h"
#include "modes/level/Mosaic.h"
#include "modes/maps/data/MapConfig.h"

namespace vistrel::maps {

class MapPackage;
using MapPackagePtr = std::shared_ptr<const MapPackage>;

// All that is drawn of one map: scenery, sprites and skeletons. Nothing caches it, so its memory goes with the last
// pointer to it and the last node that shows a part of it.
class MapPackage {
public:
    // Of every sprite that has a name, but for the icons.
    static constexpr float pixelsPerUnit = 128;

    // After the facade's LoadMapRes has succeeded for the same name. `done` runs in a later frame, with null when the
    // package is missing or broken, which is logged; it does not run once the owner has gone.
    static void Load(Owner owner, const std::string& name, std::function<void(MapPackagePtr)> done);

    // Null when there is none.
    SpritePtr FindSprite(std::string_view name) const;
    // A target fitted into a square; for any other name, its sprite.
    SpritePtr FindIcon(std::string_view name) const;

    // Give a renderer its picture at the right size. False when there is no such name.
    bool Dress(SpriteRenderer& renderer, std::string_view resName) const;
    bool Dress(Skeleton& skeleton, std::string_view spinePath) const;

    // Each adds one node to `parent`. Below it, every record of NormalItems or of Children is a node of its Name with a
    // SpriteRenderer, dressed, placed and shown as the record says. Skeletons and targets are left to the caller.
    Node& Instantiate(const MapConfig& map, Node& parent) const;
    Node& Instantiate(const MiniMapData& mini, Node& parent) const;
    Node& Instantiate(const AI_MapConfig& map, Node& parent) const;

    // In world units, around its node. The background fills it.
    static constexpr Vec2 miniMapSize{10, 12};

private:
    struct Figure {
        SkeletonDataPtr data;
        float pixelsPerUnit = 100;
    };

    static Routine Read(std::string name, std::function<void(MapPackagePtr)> done);
    static MapPackagePtr Assemble(const Json& index, const std::vector<TexturePtr>& pages);
    void AddSprites(const std::vector<TargetDataPtr>& records, Node& scene) const;

    MosaicPtr scenery;
    std::map<std::string, SpritePtr, std::less<>> sprites;
    std::map<std::string, Figure, std::less<>> figures;
};

// Keeps a walker behind what stands lower on a find-large map, and in front of the rest. It goes beside the walker's
// renderer, on a child of the map's scene.
class SortByFoot : public Component {
public:
    void LateUpdate() override;
};

} // namespace vistrel::maps
