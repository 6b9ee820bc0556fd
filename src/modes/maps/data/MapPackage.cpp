#include "modes/maps/data/MapPackage.h"

#include "engine/base/Log.h"
#include "engine/io/AddressLoader.h"
#include "engine/motion/Background.h"

namespace vistrel::maps {
namespace {

constexpr float drawingUnitsPerUnit = 100;
constexpr float findLargeHeight = 58.5f;
constexpr size_t mostPages = 64;

// `bottom` is the middle of the picture's bottom edge.
void AddScenery(const MosaicPtr& scenery, Node& scene, std::string name, Vec2 bottom) {
    Node& node = scene.AddChild(std::move(name));
    node.SetScale(1 / drawingUnitsPerUnit);
    node.SetPosition(bottom - Vec2{scenery->Size().x / 2 / drawingUnitsPerUnit, 0});
    Mosaic::AddLayers(scenery, node);
    node.SetLayers(scene.layer);
}

Node& AddScene(Node& parent, std::string name) {
    Node& scene = parent.AddChild(std::move(name));
    scene.layer = parent.layer;
    scene.SetMirror(false);
    return scene;
}

} // namespace

void MapPackage::Load(Owner owner, const std::string& name, std::function<void(MapPackagePtr)> done) {
    Routines::I().Start(std::move(owner), Read(name, std::move(done)));
}

Routine MapPackage::Read(std::string name, std::function<void(MapPackagePtr)> done) {
    const std::string folder = Concat(MapConst::ResRoot, name, "/");
    const AddressHandle text = AddressLoader::I().Load<TextPtr>(folder + "index");
    co_await WaitUntil([&] { return text->IsDone(); });
    const Background parsing(
        [bytes = AssetAs<TextPtr>(text->Result())] { return Json::Parse(bytes ? *bytes : "").value_or(Json()); });
    co_await parsing;
    const Json& index = parsing.Result();

    // All at once, so that they are decoded side by side.
    std::vector<AddressHandle> loads;
    for (const Json& page : index["pages"].Items())
        if (loads.size() < mostPages)
            loads.push_back(AddressLoader::I().Load<TexturePtr>(folder + page.AsString()));
    co_await WaitUntil([&] { return std::ranges::all_of(loads, &AddressLoad::IsDone); });
    std::vector<TexturePtr> pages;
    for (const AddressHandle& load : loads)
        pages.push_back(AssetAs<TexturePtr>(load->Result()));

    const MapPackagePtr package = Assemble(index, pages);
    if (!package) {
        Log::Error("the map \"", name, "\" cannot be opened: ", text->Succeeded() ? "it is damaged" : text->Error());
        text->ReportUnusable();
    }
    done(package);
}

MapPackagePtr MapPackage::Assemble(const Json& index, const std::vector<TexturePtr>& pages) {
    const auto package = std::make_shared<MapPackage>();
    package->scenery = Mosaic::Parse(index, pages);
    if (!package->scenery)
        return nullptr;
    for (const auto& [name, number] : index["sprites"].Entries()) {
        const SpritePtr picture = package->scenery->Picture(number.AsInt(-1));
        if (!picture)
            return nullptr;
        package->sprites[name] = std::make_shared<Sprite>(name, picture->texture, picture->area);
    }
    for (const auto& [name, figure] : index["figures"].Entries()) {
        // The skeleton's parts lie on a sheet, which is one picture of a page.
        const SpritePtr sheet = package->scenery->Picture(figure["sheet"].AsInt(-1));
        const SkeletonDataPtr data = sheet ? SkeletonData::Parse(figure["data"].AsString(), sheet->texture) : nullptr;
        const float scale = figure["scale"].AsFloat();
        if (!data || scale <= 0)
            return nullptr;
        const auto moved = std::make_shared<SkeletonData>(*data);
        for (SkeletonData::Picture& picture : moved->pictures)
            picture.uv = {picture.uv.min + sheet->Uv().min, picture.uv.max + sheet->Uv().min};
        package->figures[name] = {moved, drawingUnitsPerUnit / scale};
    }
    return package;
}

SpritePtr MapPackage::FindSprite(std::string_view name) const {
    const auto found = sprites.find(name);
    return found == sprites.end() ? nullptr : found->second;
}

SpritePtr MapPackage::FindIcon(std::string_view name) const {
    const SpritePtr icon = FindSprite(Concat(name, "_icon"));
    return icon ? icon : FindSprite(name);
}

bool MapPackage::Dress(SpriteRenderer& renderer, std::string_view resName) const {
    renderer.sprite = FindSprite(resName);
    renderer.pixelsPerUnit = pixelsPerUnit;
    return renderer.sprite != nullptr;
}

bool MapPackage::Dress(Skeleton& skeleton, std::string_view spinePath) const {
    const auto found = figures.find(spinePath);
    if (found == figures.end())
        return false;
    skeleton.SetData(found->second.data);
    skeleton.pixelsPerUnit = found->second.pixelsPerUnit;
    return true;
}

void MapPackage::AddSprites(const std::vector<TargetDataPtr>& records, Node& scene) const {
    for (const TargetDataPtr& record : records) {
        Node& node = scene.AddChild(record->Name);
        node.layer = scene.layer;
        node.SetPosition(record->Pos);
        node.SetScale(record->Scale);
        node.SetEuler(record->Rotation);
        node.SetActive(record->IsShow);
        SpriteRenderer& renderer = node.Add<SpriteRenderer>();
        renderer.sortingOrder = record->Layer;
        Dress(renderer, record->ResName);
    }
}

// Names that begin with "D_" are layers of the drawing that the game leaves out.
Node& MapPackage::Instantiate(const MapConfig& map, Node& parent) const {
    Node& scene = AddScene(parent, map.PrefabPath);
    AddScenery(scenery, scene, map.BGChildName, {});
    std::vector<TargetDataPtr> decor = map.PSD_Config.NormalItems;
    std::erase_if(decor, [](const TargetDataPtr& record) { return record->Name.starts_with("D_"); });
    AddSprites(decor, scene);
    return scene;
}

Node& MapPackage::Instantiate(const MiniMapData& mini, Node& parent) const {
    Node& scene = AddScene(parent, mini.PrefabPath);
    AddSprites(mini.Children, scene);
    return scene;
}

Node& MapPackage::Instantiate(const AI_MapConfig& map, Node& parent) const {
    Node& scene = AddScene(parent, map.BGResName);
    AddScenery(scenery, scene, "BG", {0, -scenery->Size().y / 2 / drawingUnitsPerUnit});
    return scene;
}

void SortByFoot::LateUpdate() {
    if (SpriteRenderer* renderer = GetNode().Get<SpriteRenderer>())
        renderer->sortingOrder = Mosaic::OrderAt(GetNode().Position().y, findLargeHeight);
}

} // namespace vistrel::maps
