#include "shell/guides/RegisterGuides.h"

#include "engine/scene/Templates.h"
#include "shell/guides/GuideBubble.h"

namespace vistrel {

void RegisterGuides() {
    Templates& templates = Templates::I();
    templates.Register<GuideBubble>("GuideBubble");
}

} // namespace vistrel
