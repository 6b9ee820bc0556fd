#include "modes/level/picture/SitePicture.h"

#include "core/content/LevelRecords.h"
#include "engine/base/Log.h"
#include "engine/scene/Templates.h"
#include "modes/level/picture/FindSprite.h"
#include "modes/level/views/SpriteClip.h"

namespace vistrel {

bool SitePicture::Piece::IsDecoration() const {
    return sprite->name.find("2-") != std::string::npos;
}

std::optional<SitePicture> SitePicture::Read(std::string_view assetName, std::span<const SpritePtr> sprites,
                                             const LevelTextureConfig& config, bool dropPuzzle) {
    const auto main = std::ranges::find_if(
        sprites, [](const SpritePtr& sprite) { return sprite->name.find("maintexture") != std::string::npos; });
    if (main == sprites.end() || config.width <= 0 || config.height <= 0) {
        Log::Error("The level ", assetName, " cannot be played: it has no picture, or no size");
        return {};
    }
    constexpr size_t mostPieces = 2000;
    if (config.part.size() > mostPieces) {
        Log::Error("The level ", assetName, " cannot be played: it has too many pieces");
        return {};
    }
    SitePicture picture{.main = *main, .size = {static_cast<float>(config.width), static_cast<float>(config.height)}};
    int id = 0;
    for (const ClipSiteInfo& entry : config.part) {
        if (dropPuzzle && entry.name == "puzzle")
            continue;
        ++id;
        const SpritePtr sprite = FindSprite(sprites, entry.name);
        if (!sprite || sprite == *main) {
            Log::Warning("The level ", assetName, " has no picture of ", entry.name);
            continue;
        }
        picture.pieces.push_back(
            {id, sprite, IconOf(sprites, sprite), {static_cast<float>(entry.dx), -static_cast<float>(entry.dy)}});
    }
    return picture;
}

SpriteClip& SitePicture::PlaceTarget(const Piece& piece, int index, Node& parent, bool unseen) const {
    SpriteClip& target = *Templates::I().Instantiate("UIPrefab/SpriteClip", parent).Get<SpriteClip>();
    target.SetData(piece.id, index, piece.sprite, piece.site, size, {1, 1}, unseen);
    return target;
}

} // namespace vistrel
