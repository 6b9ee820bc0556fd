#pragma once

#include "core/content/Assets.h"

namespace vistrel {

struct NormalLevelConfig;

// How content is named and where it lives, and the register that hands out one asset for each file name.
// A name that could leave its folder has no locations, so its asset fails at once.
class ResourcesUtils {
public:
    static constexpr const char* GroupType_Common = "Common";
    static constexpr const char* GroupType_Decode = "Decode";
    static constexpr const char* GroupType_FindHide = "FindHide";
    static constexpr const char* GroupType_FindObj = "FindObj";
    static constexpr const char* GroupType_Different = "Different";
    static constexpr const char* GroupType_PvpDifferent = "PvpDifferent";
    static constexpr const char* GroupType_LimitTime = "LimitTime";
    static constexpr const char* GroupType_ClassicPuzzle = "ClassicPuzzle";
    static constexpr const char* GroupType_FixGame = "FixGame";
    static constexpr const char* GroupType_BigMap = "BigMap";

    enum class ResourcesType {
        ShowImgDecode,
        ShowImgFindHide,
        ShowImgFindObj,
        ShowImgDifferent,
        ShowImgFixGame,
        ShowImgClassPuzzle,
        ShowImgBigMap,
        Non
    };

    // The mode's table also holds puzzles, whose bundles have another group.
    static const char* GroupOfDecodeLevel(const NormalLevelConfig& row);
    // File names of a level's bundle and preview; empty for a group that has none.
    static std::string GetLevelAssetCompletelyName(std::string_view name, std::string_view group);
    static std::string GetLevelShowingCompletelyName(std::string_view name, std::string_view group);

    static std::string StreamingPathHead();
    static std::string GetLevelStreamingPathByName(std::string_view name, std::string_view group);
    static std::string GetImageStreamingPathByName(std::string_view name, std::string_view group);
    static std::string GetConfigStreamingPathByName(std::string_view name);
    static std::string GetVideoStreamingPathByName(std::string_view name);

    static std::string GetSavedPathByName(std::string_view name);
    static std::string GetTestSavedPathByName(std::string_view name);
    static std::string GetTempSavePath();

    // Empty without the setting "cloud.storage".
    static std::string GetLevelWebUrlByName(std::string_view name);
    static std::string GetImageWebUrlByName(std::string_view name);
    static std::string GetConfigWebUrlByName(std::string_view name);
    static std::string GetAddressWebUrlByName(std::string_view name);

    // By file name; never null. Only a new ConfigAsset starts by itself.
    static ABAssetPtr GetABAsset(const std::string& name, std::string_view group);
    static ConfigAssetPtr GetConfigAsset(const std::string& name, bool isJson);
    static ImageAssetPtr GetImageAssetDirectly(const std::string& name, std::string_view group);
    // Also queues a picture that is not loaded with the DownloadManager.
    static ImageAssetPtr GetImageAsset(const std::string& name, std::string_view group);
    static ImageAssetPtr GetADImageAsset(const std::string& name, const std::string& webPath);

    static void RemoveAssetBundle(const ABAssetPtr& asset);
    // Unloads and forgets every asset. Loads that run go on.
    static void ClearAssetDic();
    // Spares the files of downloads that run.
    static void DeleteAllTempFile();

    // Spares: nothing in the game calls these.
    static std::string GetShowImgABNameByGroup(ResourcesType type);
    static ResourcesType GetResourcesTypeByGroup(std::string_view group);
    static std::string GetShowImgStreamingPathByName(std::string_view name);
    static std::string GetCommonStreamingPathByName(std::string_view name);
    static std::string GetViedoSavedPathByName(std::string_view name);
    // A copy of a texture that has not been drawn yet. It holds what that format can; the card gets RGBA either way.
    enum class TextureFormat { RGBA32, RGB24, Alpha8 };
    static TexturePtr ChangeFormat(const Texture& texture, TextureFormat format);
    // The shipped bundle with the previews of a mode.
    static void LoadShowImgABAsset(ResourcesType type, Owner owner = Owner::None(), Action completeAction = {});
    static SpritePtr GetShowImg(ResourcesType type, std::string_view name);
    static void UnloadShowImgABAsset(ResourcesType type);
};

} // namespace vistrel
