#include "shell/guides/RegisterGuides.h"

#include "engine/scene/Templates.h"
#include "shell/guides/GuideBubble.h"
#include "shell/guides/LevelGuides.h"

namespace vistrel {

void RegisterGuides() {
    RegisterLevelGuides();
    Templates& templates = Templates::I();
    templates.Register<GuideBubble>("GuideBubble");
}

} // namespace vistrel
