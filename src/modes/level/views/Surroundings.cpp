#include "modes/level/views/Surroundings.h"

#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"

namespace vistrel {

void Surroundings::Show(const Node& picture, SpritePtr sprite) {
    if (!sprite)
        return;
    Image& image = GetNode().AddChild("Around").Add<Image>();
    image.sprite = std::move(sprite);
    image.SetNodeActive(false);
    entries.push_back({&image, picture});
}

void Surroundings::Clear() {
    entries.clear();
    GetNode().DestroyChildren();
}

void Surroundings::LateUpdate() {
    for (const auto& [image, picture] : entries) {
        const bool isSeen = picture && picture->IsActive() && Screen::I().IsWide();
        image->SetNodeActive(isSeen);
        if (!isSeen)
            continue;
        const Rect place = GetNode().World().Inverse().Bounds(picture->WorldBounds());
        image->GetNode().SetPosition(place.Center() - GetNode().LocalRect().Center());
        image->GetNode().SetSize(place.Size() * Vec2{3, 1});
        // Behind a picture that is less high than the window.
        image->GetNode().SetScale(std::max(1.f, Screen::I().CanvasSize().y / place.Size().y));
        // A scene's rooms fade into each other.
        const CanvasGroup* group = picture->GetAbove<CanvasGroup>();
        image->SetAlpha(group ? group->alpha : 1);
    }
}

} // namespace vistrel
