#include "modes/museum/MuseumResources.h"

#include "engine/draw/Atlas.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "modes/museum/income/ProfitManager.h"

namespace vistrel::museum {

Node& MuseumResources::Instantiate(std::string_view name, Node& parent) {
    return Templates::I().Instantiate(Concat("UIPrefab/museum/", name), parent);
}

SpritePtr MuseumResources::GetSpriteWithName(std::string_view name) {
    return ProfitManager::I().IsUnloadAssets() ? nullptr : Sprite::Load(Concat("museum/", name));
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
    std::weak_ptr<const Sprite>& shown = shownBackdrops[name];
    const SpritePtr backdrop = backdrops.Get(name, [&] {
        const SpritePtr known = shown.lock();
        return known ? known : Atlas::ReadPicture("museum/backdrops/" + name);
    });
    shown = backdrop;
    return backdrop;
}

SpritePtr MuseumResources::GetThingOrPaint(const MuseumThingsInfo& thing) {
    const bool isCurio = thing.type == WebMuseumThingsConfig::curio;
    SpritePtr sprite = thingOrPaintPair[thing.name].lock();
    if (!sprite)
        thingOrPaintPair[thing.name] = sprite =
            Atlas::ReadPicture((isCurio ? "MuseumArts/qiwu/" : "MuseumArts/paintings/") + thing.name);
    return sprite ? sprite : Sprite::Load("ui/gift");
}

void MuseumResources::UnloadAll() {
    backdrops.Clear();
    shownBackdrops.clear();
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
