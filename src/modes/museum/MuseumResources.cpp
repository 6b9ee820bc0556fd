#include "modes/museum/MuseumResources.h"

#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"

namespace vistrel::museum {
namespace {

// Past the engine's cache, which would keep it for good.
SpritePtr ReadPicture(const std::string& path) {
    const std::optional<std::string> bytes = Resources::I().Read(path);
    std::optional<Pixels> pixels = bytes ? Pixels::Decode(*bytes) : std::nullopt;
    return pixels ? Sprite::Whole(std::make_shared<Texture>(std::move(*pixels), path)) : nullptr;
}

} // namespace

Node& MuseumResources::Instantiate(std::string_view name, Node& parent) {
    return Templates::I().Instantiate(Concat("UIPrefab/museum/", name), parent);
}

SpritePtr MuseumResources::GetSpriteWithName(std::string_view name) {
    return Sprite::Load(Concat("museum/", name));
}

SpritePtr MuseumResources::GetStandSprite(int type, int stage) {
    const char* kind = type == WebMuseumThingsConfig::curio ? "tablelevel_" : "framelevel_";
    const SpritePtr sprite = GetSpriteWithName(Concat(kind, stage));
    return sprite ? sprite : GetSpriteWithName(Concat(kind, 1));
}

Color MuseumResources::BookColor(int book) {
    constexpr const char* colors[] = {"#3F8F5A", "#2F7FB0", "#B4503E", "#7A58B0"};
    return *Color::Parse(book < 1 ? "#8C8074" : colors[(book - 1) % std::size(colors)]);
}

SpritePtr MuseumResources::GetBackdrop(const std::string& name) {
    return backdrops.Get(name, [&] { return ReadPicture("museum/backdrops/" + name); });
}

SpritePtr MuseumResources::GetThingOrPaint(const MuseumThingsInfo& thing) {
    const bool isCurio = thing.type == WebMuseumThingsConfig::curio;
    SpritePtr& sprite = thingOrPaintPair[thing.name];
    if (!sprite)
        sprite = ReadPicture((isCurio ? "MuseumArts/qiwu/" : "MuseumArts/paintings/") + thing.name);
    return sprite ? sprite : Sprite::Load("ui/gift");
}

void MuseumResources::UnloadAll() {
    backdrops.Clear();
    thingOrPaintPair.clear();
}

void ShowExhibit(Node& view, const MuseumThingsInfo& thing) {
    const bool isCurio = thing.type == WebMuseumThingsConfig::curio;
    view.Child("image_qiwubg")->SetActive(isCurio);
    view.Child("image_frame")->SetActive(!isCurio);
    view.Child<Image>("image_qiwubg")->color = MuseumResources::BookColor(thing.unlock ? thing.page : 0);
    view.Child<Image>(isCurio ? "image_qiwubg/showImage" : "image_frame/showImage")->sprite =
        MuseumResources::I().GetThingOrPaint(thing);
    for (Image* image : view.GetAll<Image>())
        image->grey = !thing.unlock;
}

} // namespace vistrel::museum
