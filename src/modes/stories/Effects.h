#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Node.h"

namespace vistrel::stories {

// For templates: a badge that shrinks and grows for as long as it is shown.
class RedDotEffect : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace vistrel::stories

// Stars that burst, trail and twinkle. Each lives below the given node, removes itself when it is over, and takes
// places in the world.
namespace vistrel::stories::effects {

void PlayStarBoom(Node& layer, Vec2 place, Action onComplete = {});
// The picture flies to its target and shrinks on the way. Without a picture there is only the trail.
void PlayStarMove(Node& layer, SpritePtr picture, Vec2 size, Vec2 from, Vec2 to, Action onArrival);
// About the node's middle, for as long as it lives.
void Twinkle(Node& layer, float radius);

} // namespace vistrel::stories::effects
