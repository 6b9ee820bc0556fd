#pragma once

#include "engine/scene/Node.h"
#include "modes/scenes/format/SceneLevel.h"

namespace vistrel {
class CanvasGroup;
}

namespace vistrel::scenes {

class ClipImage;

// One page of a scene, or room: a main picture, and layers of clips over it.
class DecodePage : public Component {
public:
    static DecodePage& Create(Node& parent, const PageInfo& info);

    // Where it is, or where it will be once its entrance or exit has played.
    const PageInfo& Info() const { return pageInfo; }
    ClipImage& MainImage() const { return *img_mainImg; }
    // Null when there is no such layer.
    Node* GetLayerTsf(int layer) const;

    // Whether it takes taps. It is drawn either way.
    void Active(bool active);
    // Plays the steps. Afterwards the page takes taps if it is entered, and its clips hear of it.
    void Change(std::span<const RoomAniInfo> steps, bool isEntered);
    const Tween& Changing() const { return change; }

private:
    Tween Play(const RoomAniInfo& step);

    PageInfo pageInfo;
    ClipImage* img_mainImg = nullptr;
    Node* layers = nullptr;
    CanvasGroup* canvasGroup = nullptr;
    Tween change;
};

} // namespace vistrel::scenes
