#pragma once

#include "engine/draw/Sprite.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace vistrel {

class Node;
class SpriteClip;
struct LevelTextureConfig;

// A picture whose pieces are placed by their top left corners, as find hidden, differences and the race have them.
struct SitePicture {
    struct Piece {
        int id = 0; // from 1; what saves hold
        SpritePtr sprite;
        SpritePtr icon; // for the target bar
        Vec2 site;      // as SpriteClip::SetData takes it
        bool IsDecoration() const;
    };

    // None, with an error in the log, when the level cannot be played. A piece without a sprite is left out but keeps
    // its id. With `dropPuzzle`, the entry named "puzzle" is left out and takes no id.
    static std::optional<SitePicture> Read(std::string_view assetName, std::span<const SpritePtr> sprites,
                                           const LevelTextureConfig& config, bool dropPuzzle);

    // Makes the target of that piece in the picture's node, which has the picture's size. An unseen one only takes
    // taps.
    SpriteClip& PlaceTarget(const Piece& piece, int index, Node& parent, bool unseen = false) const;

    SpritePtr main;
    Vec2 size;
    std::vector<Piece> pieces;
};

} // namespace vistrel
