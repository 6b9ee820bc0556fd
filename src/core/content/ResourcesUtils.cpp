/*
 * Works out where a piece of content may lie and keeps the register that hands out its asset. A
 * level name and its group become a file name, and the file name becomes a shipped path, a saved
 * path and a web address, which together make the locations of a new asset. A name that
 * files::IsPlainName refuses gives an empty string at each of these steps. The register is keyed
 * by file name alone, while the preview bundles are kept in a map of their own, so that clearing
 * the register leaves them loaded.
 */
#include "core/content/ResourcesUtils.h"

#include "core/base/Debuger.h"
#include "core/base/PathUtilsEx.h"
#include "core/config/LevelMode.h"
#include "core/content/Download.h"
#include "core/content/DownloadManager.h"
#include "core/content/ImageHeader.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"

namespace vistrel {
namespace {

using ResourcesType = ResourcesUtils::ResourcesType;

// A row is found by its group or by its index, which is the value of a ResourcesType.
struct PreviewFile {
    std::string_view group;
    std::string_view bundle;
};

// In the order of ResourcesType.
constexpr PreviewFile previewFiles[] = {
    {"Decode", "decode.vexel3d"},       {"FindHide", "findhide.vexel3d"}, {"FindObj", "findobj.vexel3d"},
    {"Different", "different.vexel3d"}, {"FixGame", "fixgame.vexel3d"},   {"ClassicPuzzle", "classicpuzzle.vexel3d"},
    {"BigMap", "BigMap.vexel3d"},
};

// A level's file; empty for a group that has none.
std::string FileOf(std::string_view LevelMode::* head, std::string_view group, std::string_view name,
                   std::string_view extension) {
    // The member pointer chooses which file name head of the mode is used, so bundles and previews
    // share this lookup. An unknown group and an empty head give the same empty result.
    const LevelMode* mode = LevelModes::Find(&LevelMode::name, group);
    return mode && !(mode->*head).empty() ? Concat(mode->*head, name, extension) : "";
}

// The saved and shipped paths are joined here, so the check on the name stands in one place.
// Callers have to treat the empty result as no location.
std::string Inside(std::string_view folder, std::string_view name) {
    return files::IsPlainName(name) ? Concat(folder, "/", name) : "";
}

std::string Shipped(std::string_view folder, std::string_view name) {
    // StreamingPathHead ends with a slash, so the folder is added without one: "Configs" and
    // "a.json" give DefaultRes/Configs/a.json below the content folder.
    return Inside(Concat(ResourcesUtils::StreamingPathHead(), folder), name);
}

std::string Shipped(std::string_view folder, std::string_view group, std::string_view name) {
    // The group becomes a folder of the path, so it has to pass the same check as the name.
    return files::IsPlainName(group) ? Shipped(Concat(folder, "/", group), name) : "";
}

std::string WebUrl(std::string_view folder, std::string_view name) {
    const std::string storage = Settings::I()["cloud.storage"].AsString();
    if (storage.empty() || !files::IsPlainName(name))
        return "";
    // Folder and name are escaped as one string, while the query stays outside, or its question
    // mark would be escaped too. A slash is added only when the setting does not end with one.
    return Concat(storage, storage.ends_with('/') ? "" : "/", Http::Escape(Concat(folder, "/", name)), "?alt=media");
}

// Owns the assets by file name. Neither the group nor the kind of asset is part of the key, so
// file names must differ between groups.
struct Registry : Single<Registry> {
    // Null when the name is new.
    template <class Asset> std::shared_ptr<Asset> Find(const std::string& name) const {
        // A name held by an asset of another kind also gives null, because the cast fails.
        const auto found = assets.find(name);
        return found == assets.end() ? nullptr : std::dynamic_pointer_cast<Asset>(found->second);
    }

    template <class Asset, class... More>
    std::shared_ptr<Asset> FindOrAdd(const std::string& name, AssetLocations locations, More... more) {
        // The locations and extra arguments count only when the asset is made; for a known name
        // they are dropped. If the name belongs to another kind of asset, the new one takes its
        // place in the register.
        std::shared_ptr<Asset> asset = Find<Asset>(name);
        if (!asset)
            assets[name] = asset = std::make_shared<Asset>(name, std::move(locations), more...);
        return asset;
    }

    // The asset is null until LoadShowImgABAsset makes it, and a mere lookup of the type can
    // create the empty entry.
    struct PreviewBundle {
        ABAssetPtr asset;
        std::map<std::string, SpritePtr, std::less<>> sprites; // decoded when first asked for
    };

    std::map<std::string, std::shared_ptr<AssetBase>> assets;
    std::map<ResourcesType, PreviewBundle> previewBundles;
};

} // namespace

const char* ResourcesUtils::GroupOfDecodeLevel(const NormalLevelConfig& row) {
    return IsPuzzle(row.gameType) ? GroupType_ClassicPuzzle : GroupType_Decode;
}

std::string ResourcesUtils::GetLevelAssetCompletelyName(std::string_view name, std::string_view group) {
    // A puzzle's bundle is named without the "CP" of its level: "CP12" gives the mode's head, "12"
    // and the extension. The preview's name keeps the "CP".
    return FileOf(&LevelMode::bundleHead, group, group == GroupType_ClassicPuzzle ? ReplaceAll(name, "CP", "") : name,
                  ".vexel3d");
}

std::string ResourcesUtils::GetLevelShowingCompletelyName(std::string_view name, std::string_view group) {
    return FileOf(&LevelMode::previewHead, group, name, ".png");
}

std::string ResourcesUtils::StreamingPathHead() {
    return Folders::I().content + "/DefaultRes/";
}

std::string ResourcesUtils::GetLevelStreamingPathByName(std::string_view name, std::string_view group) {
    return Shipped("AssetBundles", group, name);
}

std::string ResourcesUtils::GetImageStreamingPathByName(std::string_view name, std::string_view group) {
    return Shipped("Images", group, name);
}

std::string ResourcesUtils::GetConfigStreamingPathByName(std::string_view name) {
    return Shipped("Configs", name);
}

std::string ResourcesUtils::GetVideoStreamingPathByName(std::string_view name) {
    return Shipped("VideoClip", name);
}

// The group plays no part here: saved files of all groups lie in one folder.
std::string ResourcesUtils::GetSavedPathByName(std::string_view name) {
    return Inside(PathUtilsEx::SavedDir() + "/leveldata", name);
}

std::string ResourcesUtils::GetTestSavedPathByName(std::string_view name) {
    return Inside(PathUtilsEx::SavedDir() + "/testDownload", name);
}

std::string ResourcesUtils::GetTempSavePath() {
    return PathUtilsEx::SavedDir() + "/leveldata/temp";
}

std::string ResourcesUtils::GetLevelWebUrlByName(std::string_view name) {
    return WebUrl("levels_bytes", name);
}

std::string ResourcesUtils::GetImageWebUrlByName(std::string_view name) {
    return WebUrl("images", name);
}

std::string ResourcesUtils::GetConfigWebUrlByName(std::string_view name) {
    return WebUrl("configs", name);
}

std::string ResourcesUtils::GetAddressWebUrlByName(std::string_view name) {
    return WebUrl("addressables/Android", name);
}

ABAssetPtr ResourcesUtils::GetABAsset(const std::string& name, std::string_view group) {
    return Registry::I().FindOrAdd<ABAsset>(
        name, {GetLevelStreamingPathByName(name, group), GetSavedPathByName(name), GetLevelWebUrlByName(name)});
}

ConfigAssetPtr ResourcesUtils::GetConfigAsset(const std::string& name, bool isJson) {
    // Asked first to tell a new asset from a known one, so that StartDownload runs only for the
    // new one.
    if (ConfigAssetPtr known = Registry::I().Find<ConfigAsset>(name))
        return known;
    const ConfigAssetPtr asset = Registry::I().FindOrAdd<ConfigAsset>(
        name, {GetConfigStreamingPathByName(name), GetSavedPathByName(name), GetConfigWebUrlByName(name)}, isJson);
    asset->StartDownload();
    return asset;
}

ImageAssetPtr ResourcesUtils::GetImageAssetDirectly(const std::string& name, std::string_view group) {
    return Registry::I().FindOrAdd<ImageAsset>(
        name, {GetImageStreamingPathByName(name, group), GetSavedPathByName(name), GetImageWebUrlByName(name)});
}

ImageAssetPtr ResourcesUtils::GetImageAsset(const std::string& name, std::string_view group) {
    const ImageAssetPtr asset = GetImageAssetDirectly(name, group);
    // Without a DownloadManager the asset is returned but not queued. While it is not valid, each
    // further call pushes it again.
    if (DownloadManager* queue = DownloadManager::Find(); queue && !asset->IsValid())
        queue->Push(asset);
    return asset;
}

ImageAssetPtr ResourcesUtils::GetADImageAsset(const std::string& name, const std::string& webPath) {
    // The register knows the picture by its bare name, while the file gets ".png": "ad7" is saved
    // as ad7.png. The empty check keeps a refused name from turning into the path ".png".
    const std::string saved = GetSavedPathByName(name);
    return Registry::I().FindOrAdd<ImageAsset>(name, {"", saved.empty() ? "" : saved + ".png", webPath});
}

void ResourcesUtils::RemoveAssetBundle(const ABAssetPtr& asset) {
    // Null is allowed because UnloadShowImgABAsset may come before any load.
    if (asset)
        asset->UnloadAsset();
}

void ResourcesUtils::ClearAssetDic() {
    Debuger::LogC(Concat("Vexel:清空资源数量：", Registry::I().assets.size()));
    // The map is emptied before the first unload, so an asset requested during the loop goes into
    // the new map and does not disturb the one being walked.
    for (const auto& [name, asset] : std::exchange(Registry::I().assets, {}))
        asset->UnloadAsset();
}

void ResourcesUtils::DeleteAllTempFile() {
    const std::string folder = GetTempSavePath();
    if (!files::IsFolder(folder))
        return Debuger::LogC("无需清除，该临时文件路径不存在：" + folder);

    // One file still being written keeps the folder in place; the other files in it go all the
    // same.
    bool inUse = false;
    for (const std::string& name : files::List(folder)) {
        if (const std::string path = folder + "/" + name; Download::IsWriting(path))
            inUse = true;
        else
            files::Remove(path);
    }
    if (!inUse)
        files::Remove(folder);
    Debuger::LogC("已删临时文件除路径下的所有文件：" + folder);
}

// Spares: nothing in the game calls these.
std::string ResourcesUtils::GetShowImgABNameByGroup(ResourcesType type) {
    // Non has no row in the table, so it has to be caught before the index is used.
    return type == ResourcesType::Non ? "" : std::string(previewFiles[static_cast<size_t>(type)].bundle);
}

ResourcesType ResourcesUtils::GetResourcesTypeByGroup(std::string_view group) {
    // An index turned into the enum: "FindObj" stands at 2, which is ShowImgFindObj. A group that
    // is not in the table gives the end, 7, which is Non. A new mode therefore needs a row and a
    // value before Non, at the same place.
    return static_cast<ResourcesType>(std::ranges::find(previewFiles, group, &PreviewFile::group) - previewFiles);
}

std::string ResourcesUtils::GetShowImgStreamingPathByName(std::string_view name) {
    return Shipped("Images", name);
}

std::string ResourcesUtils::GetCommonStreamingPathByName(std::string_view name) {
    return Shipped("Common", name);
}

std::string ResourcesUtils::GetViedoSavedPathByName(std::string_view name) {
    return Inside(PathUtilsEx::SavedDir() + "/videodata", name);
}

TexturePtr ResourcesUtils::ChangeFormat(const Texture& texture, TextureFormat format) {
    constexpr size_t alpha = 3;
    // The pixels are four bytes each, so the alpha is the byte whose index leaves 3 when divided
    // by 4.
    Pixels pixels = texture.Source();
    if (pixels.rgba.empty())
        throw std::invalid_argument(Concat("the pixels of ", texture.Name(), " can no longer be read"));
    for (size_t index = 0; index < pixels.rgba.size(); ++index)
        if (format == (index % 4 == alpha ? TextureFormat::RGB24 : TextureFormat::Alpha8))
            pixels.rgba[index] = 255;
    return std::make_shared<Texture>(std::move(pixels), texture.Name());
}

void ResourcesUtils::LoadShowImgABAsset(ResourcesType type, Owner owner, Action completeAction) {
    ABAssetPtr& asset = Registry::I().previewBundles[type].asset;
    if (!asset) {
        const std::string name = GetShowImgABNameByGroup(type);
        // Only the shipped location is given, so the preview bundle has no saved path and no web
        // address.
        asset = std::make_shared<ABAsset>(name, AssetLocations{GetShowImgStreamingPathByName(name)});
    }
    if (asset->LoadCompelte())
        return Invoke(completeAction);
    // Added before the start, so that a load which ends at once still finds the action.
    asset->AddCompleteAction(std::move(owner), std::move(completeAction));
    asset->StartDownload();
}

SpritePtr ResourcesUtils::GetShowImg(ResourcesType type, std::string_view name) {
    auto& [asset, sprites] = Registry::I().previewBundles[type];
    // The result is null until the bundle has been loaded, so LoadShowImgABAsset has to complete
    // first.
    const Bundle::Entry* entry = asset && asset->IsValid() ? asset->Asset()->Find(name, Bundle::Kind::Sprite) : nullptr;
    if (!entry)
        return nullptr;
    // The reference points into the map, so the decoded sprite is kept for the next call. After a
    // failed decode the entry stays null and the next call tries again.
    SpritePtr& sprite = sprites[entry->name];
    if (!sprite)
        sprite = ImageHeader::Parser2Sprite(std::string_view(entry->bytes), entry->name);
    return sprite;
}

void ResourcesUtils::UnloadShowImgABAsset(ResourcesType type) {
    // The asset object stays in the map for a later load; only its content and the decoded sprites
    // go.
    auto& [asset, sprites] = Registry::I().previewBundles[type];
    RemoveAssetBundle(asset);
    sprites.clear();
}

} // namespace vistrel
