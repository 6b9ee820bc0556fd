#include "modes/puzzle/bigmap/BigMapScenery.h"

#include "engine/ui/SpriteRenderer.h"
#include "modes/level/Mosaic.h"
#include "modes/scenes/engine/ClipScene.h"

namespace vistrel {

MosaicPtr ReadScenery(const Json& description, const scenes::SceneArt& art) {
    std::vector<TexturePtr> pages;
    for (const Json& name : description["pages"].Items()) {
        const SpritePtr page = art.FindSprite(name.AsString());
        pages.push_back(page ? page->texture : nullptr);
    }
    return Mosaic::Parse(description, pages);
}

void AddScenery(const scenes::ClipScene& scene, const MosaicPtr& mosaic) {
    Node& layers = scene.GetNode().AddChild("layers");
    Mosaic::AddLayers(mosaic, layers);
    for (SpriteRenderer* layer : layers.GetAll<SpriteRenderer>())
        if (Node* holder = scene.GetNode().FindBelow(Concat("scenery_", layer->sortingOrder)))
            layer->GetNode().SetParent(*holder);
    layers.DestroyNow();
}

} // namespace vistrel
