#pragma once

#include "core/base/ZuSingleton.h"
#include "core/content/Assets.h"
#include "core/content/LevelRecords.h"

#include <map>

namespace vistrel {

class Download;
struct FindObjConfig;

using SpriteList = std::vector<SpritePtr>;
using SpriteMap = std::map<std::string, SpritePtr>;

// Turns level bundles into sprites and descriptions, and fetches previews. A level's callback comes once, some frames
// after its bundle has loaded; a null description means that the level cannot be had. The caller starts the load with
// the asset's StartDownload.
class TextureManager : public ZuSingleton<TextureManager> {
public:
    template <class T> using Shared = std::shared_ptr<const T>;
    using SiteLevelCallback = std::function<void(const SpriteList&, Shared<LevelTextureConfig>)>;
    using FindObjCallback = std::function<void(const SpriteList&, Shared<FindObjConfig>)>;
    using DecodeCallback = std::function<void(const SpriteList&, Shared<Json>, Shared<TipClause>,
                                              const std::vector<std::string>& tipsSort)>;
    using BigMapCallback = std::function<void(const SpriteList&, Shared<Json>)>;
    using ClassicPuzzleCallback = std::function<void(const SpriteMap&, Shared<LevelTextureConfig>)>;
    using SceneCallback = std::function<void(const SpriteList&, Shared<Json>, Shared<TipClause>)>;
    using StoryCallback =
        std::function<void(const SpriteList&, Shared<Json>, Shared<TipClause>, const std::vector<int>& questions)>;
    using TextureCallback = std::function<void(TexturePtr)>;

    // For find hidden and both kinds of differences; null for any other group.
    ABAssetPtr GetLevelAsset(Owner owner, std::string_view assetName, std::string_view groupType,
                             SiteLevelCallback callback);
    ABAssetPtr GetLevelAsset_FindObj(Owner owner, std::string_view assetName, FindObjCallback callback);
    // These begin to read at once when the bundle is already loaded.
    ABAssetPtr GetLevelAsset_Decode(Owner owner, std::string_view assetName, DecodeCallback callback);
    ABAssetPtr GetLevelAsset_BigMap(Owner owner, std::string_view assetName, BigMapCallback callback);
    ABAssetPtr GetLevelAsset_ClassicPuzzle(Owner owner, std::string_view assetName, ClassicPuzzleCallback callback);
    // For any mode whose levels are scenes with hints.
    ABAssetPtr GetSceneAsset(Owner owner, std::string_view assetName, std::string_view groupType,
                             SceneCallback callback);
    // The detective stories keep their bundles in a register of their own.
    static void ReadStory(Owner owner, const ABAssetPtr& asset, StoryCallback callback);

    // A level's preview: inside the call when it is loaded, never when it cannot be had. It waits its turn in the
    // download queue unless forced, and enters the TexturePool.
    void GetLevelShowingSprite(Owner owner, std::string_view assetName, std::string_view groupType,
                               TextureCallback callback, bool force = false);
    // A picture by its file name, past the queue and the pool.
    void GetTextrueNoPool(Owner owner, const std::string& fullName, std::string_view groupType,
                          TextureCallback callback);

    // Downloads the level that follows in the group's table, unless it is shipped or saved, so that whoever goes on to
    // it need not wait.
    void PerLoadNextLevelAsset(std::string_view assetName, std::string_view groupType);

    // Spares: nothing in the game calls these.
    ABAssetPtr GetLevelAsset_FixGame(Owner owner, std::string_view assetName, SceneCallback callback) {
        return GetSceneAsset(std::move(owner), assetName, "FixGame", std::move(callback));
    }

private:
    std::shared_ptr<Download> nextLevel;
};
extern template class ZuSingleton<TextureManager>;

} // namespace vistrel
