#include "player/PlayerComponents.h"

#include "engine/scene/Templates.h"
#include "player/FestivalStyleTool.h"
#include "player/Question.h"

namespace vistrel {

void RegisterPlayerComponents() {
    Templates::I().Register<FestivalStyleTool>("FestivalStyleTool");
    Templates::I().Register<Question>("Question");
}

} // namespace vistrel
