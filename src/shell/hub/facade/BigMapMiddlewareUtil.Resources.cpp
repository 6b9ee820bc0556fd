#include "shell/hub/facade/BigMapMiddlewareUtil.h"

#include "core/content/AddressUtils.h"
#include "core/content/Assets.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/data/Files.h"
#include "engine/data/Paths.h"
#include "engine/io/Resources.h"

// The part of the maps' facade that fetches their files.

namespace vistrel {
namespace {

constexpr const char* onlineMapsPath = "Configs/OnlineMaps";
constexpr std::string_view inAppMaps[] = {"1", "2", "3", "4", "5"};

struct MapDownloads : Single<MapDownloads> {
    const Json onlineMaps = Json::ParseOrLog(Resources::I().Read(onlineMapsPath).value_or("{}"), onlineMapsPath);
    AddrAssetPtr last;
    std::optional<AddressLoader::IdTransform> origin; // while ours is in its place
};

bool IsShipped(const std::string& mapID) {
    return std::ranges::count(inAppMaps, mapID) > 0 ||
           files::Exists(ResourcesUtils::GetLevelStreamingPathByName(Concat("map_", mapID, ".vexel3d"), "Maps"));
}

} // namespace

void BigMapMiddlewareUtil::LoadMapRes(const std::string& mapID, Owner owner,
                                      std::function<void(ResState)> completeAction) {
    const std::string name = MapDownloads::I().onlineMaps[mapID].AsString();
    if (name.empty() && IsShipped(mapID))
        return Invoke(completeAction, ResState::Success);
    if (!files::IsPlainName(name)) {
        Invoke(completeAction, ResState::Failed);
        return Log::Error("未找到对应地图名称: no file can be downloaded for map ", mapID);
    }

    const auto asset = std::make_shared<AddrAsset>(name, GetSavedPathName(name), GetWebUrlPath(name));
    MapDownloads::I().last = asset;
    asset->AddCompleteAction(Owner::None(), [own = asset.get(), mapID, owner, completeAction] {
        const bool loaded = own->State() == AssetState::LoadSuccess;
        if (!loaded) {
            Log::Error("关卡资源:", mapID, "加载 失败！");
            PlReportHelper::LevelDownloadReport(false, PlAreaID::FindLarge, mapID);
        }
        if (owner.IsAlive())
            Invoke(completeAction, loaded ? ResState::Success : ResState::Failed);
    });
    asset->LoadAsset();
}

void BigMapMiddlewareUtil::StopDownload() {
    if (const AddrAssetPtr& asset = MapDownloads::I().last; asset && !asset->IsValid())
        asset->StopDownload();
}

std::optional<float> BigMapMiddlewareUtil::GetDownloadProgress() {
    const AddrAssetPtr& asset = MapDownloads::I().last;
    return asset && asset->State() == AssetState::Loading ? std::optional(asset->DownloadProcess()) : std::nullopt;
}

std::string BigMapMiddlewareUtil::GetSavedPathName(std::string_view name) {
    return ResourcesUtils::GetSavedPathByName(name);
}

std::string BigMapMiddlewareUtil::GetWebUrlPath(std::string_view name) {
    return ResourcesUtils::GetAddressWebUrlByName(name);
}

void BigMapMiddlewareUtil::TransformAddress() {
    AddressLoader::I().onUnusable = [](const std::string& path) {
        if (path == GetSavedPathName(std::string(paths::LastName(path))))
            files::Remove(path);
    };
    if (auto& origin = MapDownloads::I().origin; !origin)
        origin = std::exchange(AddressLoader::I().idTransform, CustomTransform);
}

void BigMapMiddlewareUtil::RestoreAddress() {
    if (auto origin = std::exchange(MapDownloads::I().origin, std::nullopt))
        AddressLoader::I().idTransform = std::move(*origin);
}

std::string BigMapMiddlewareUtil::CustomTransform(const ResourceLocation& location) {
    const bool isOnWeb =
        location.resourceType == ResourceLocation::Type::Bundle && location.internalId.starts_with("http");
    return isOnWeb ? GetSavedPathName(location.primaryKey) : location.internalId;
}

template void BigMapMiddlewareUtil::Load(Owner, const std::string&, std::function<void(TextPtr)>,
                                         std::function<void(const std::string&)>);
template void BigMapMiddlewareUtil::Load(Owner, const std::string&, std::function<void(TexturePtr)>,
                                         std::function<void(const std::string&)>);
template void BigMapMiddlewareUtil::Load(Owner, const std::string&, std::function<void(SpritePtr)>,
                                         std::function<void(const std::string&)>);
template void BigMapMiddlewareUtil::Load(Owner, const std::string&, std::function<void(AudioClipPtr)>,
                                         std::function<void(const std::string&)>);
template void BigMapMiddlewareUtil::Load(Owner, const std::string&, std::function<void(TemplatePtr)>,
                                         std::function<void(const std::string&)>);

// Spares: nothing in the game calls these.
template <class T>
void BigMapMiddlewareUtil::Load(Owner owner, const std::string& path, std::function<void(T)> complete,
                                std::function<void(const std::string&)> error) {
    AddressUtils::I().Load(std::move(owner), AddressType::BigMap, path, std::move(complete), std::move(error));
}

} // namespace vistrel
