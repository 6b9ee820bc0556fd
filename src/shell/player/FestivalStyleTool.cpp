#include "shell/player/FestivalStyleTool.h"

#include "engine/scene/Node.h"
#include "engine/ui/Image.h"

namespace vistrel {

void FestivalStyleTool::ShowAnim(int type, bool active) {
    lastType = type;
    if (type != christmasType)
        return;
    for (const auto& [path, sprite] : sprites)
        Child<Image>(path)->SetSprite(sprite);
    for (const auto& [path, position] : positions)
        Child(path)->SetPosition(position);
    if (!snow.empty())
        Child(snow)->SetActive(active);
}

} // namespace vistrel
