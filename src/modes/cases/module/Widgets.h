#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Node.h"
#include "engine/ui/Image.h"

namespace vistrel::cases {

// Lights the first so many hearts of the template "Del/hearts".
void ShowHearts(Node& row, int count);

// Shows a case's picture as wide as the image's parent, which clips it, at the height that its alignment asks for.
void ShowCropped(Image& image, SpritePtr picture, int alignment);

// Keeps the image of a button grey while the host has no rewarded video.
class VideoButton : public Component {
public:
    void OnEnable() override { untilPoll = 0; }
    void Update() override;

private:
    float untilPoll = 0;
};

} // namespace vistrel::cases
