#include "modes/level/views/Surroundings.h"

#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"

namespace vistrel {
namespace {

constexpr float sideShare = 0.34f; // a third, and a little that goes under the picture's edge

} // namespace

void Surroundings::Show(const Node& picture, SpritePtr sprite) {
    if (!sprite)
        return;
    for (const bool isRight : {false, true}) {
        Image& image = GetNode().AddChild("Around").Add<Image>();
        image.sprite = sprite;
        image.fillReversed = isRight;
        image.SetNodeActive(false);
        entries.push_back({&image, picture});
    }
}

void Surroundings::Clear() {
    entries.clear();
    GetNode().DestroyChildren();
}

void Surroundings::LateUpdate() {
    for (const auto& [image, picture] : entries) {
        const Rect place = picture ? GetNode().World().Inverse().Bounds(picture->WorldBounds()) : Rect{};
        const bool leavesRoom = place.Size().x < Screen::I().CanvasSize().x - 1;
        const bool isSeen = picture && picture->IsActive() && leavesRoom;
        image->SetNodeActive(isSeen);
        if (!isSeen)
            continue;
        image->GetNode().SetPosition(place.Center() - GetNode().LocalRect().Center());
        image->GetNode().SetSize(place.Size() * Vec2{3, 1});
        // Nothing is drawn behind a picture that hides it, so that what moves there costs no more. One that is less
        // high than the window does not.
        const float scale = std::max(1.f, Screen::I().CanvasSize().y / place.Size().y);
        image->GetNode().SetScale(scale);
        image->fillAmount = scale > 1.01f ? 1 : sideShare;
        // A scene's rooms fade into each other.
        const CanvasGroup* group = picture->GetAbove<CanvasGroup>();
        image->SetAlpha(group ? group->alpha : 1);
    }
}

} // namespace vistrel
