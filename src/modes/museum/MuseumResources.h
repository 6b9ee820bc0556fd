#pragma once

#include "core/config/MuseumSaveRecords.h"
#include "engine/base/Single.h"
#include "engine/draw/Sprite.h"
#include "modes/museum/LRUCache.h"

namespace vistrel {
class Image;
class Node;
} // namespace vistrel

namespace vistrel::museum {

// The museum's pictures and templates. The large pictures are read when they are asked for, and go with UnloadAll.
class MuseumResources : public Single<MuseumResources> {
public:
    // A copy of the template of that name in the museum's folder.
    static Node& Instantiate(std::string_view name, Node& parent);
    // Null when there is none.
    static SpritePtr GetSpriteWithName(std::string_view name);
    // The look of a stand for exhibits of that type.
    static SpritePtr GetStandSprite(int type, int stage);
    // Of a book of sets, and of the cards of its curios. 0 is neutral.
    static Color BookColor(int book);

    // A floor's picture, the roof or the ground.
    SpritePtr GetBackdrop(const std::string& name);
    // A wrapped parcel stands in for a picture that is missing.
    SpritePtr GetThingOrPaint(const MuseumThingsInfo& thing);
    void UnloadAll();

private:
    using Shown = std::map<std::string, std::weak_ptr<const Sprite>>;

    LRUCache<std::string, SpritePtr> backdrops{4}; // for the way back to a floor that has just been left
    Shown shownBackdrops;
    Shown thingOrPaintPair;
};

// Fills a copy of the template "ExhibitView": a curio on its book's colour, or a painting in a frame. It is grey while
// the player lacks it.
void ShowExhibit(Node& view, const MuseumThingsInfo& thing);

} // namespace vistrel::museum
