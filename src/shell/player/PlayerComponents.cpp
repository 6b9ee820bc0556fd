#include "shell/player/PlayerComponents.h"

#include "engine/scene/Templates.h"
#include "shell/player/FestivalStyleTool.h"
#include "shell/player/Question.h"

namespace vistrel {

void RegisterPlayerComponents() {
    Templates::I().Register<FestivalStyleTool>("FestivalStyleTool");
    Templates::I().Register<Question>("Question");
}

} // namespace vistrel
