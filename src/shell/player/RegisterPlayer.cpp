#include "shell/player/RegisterPlayer.h"

#include "engine/scene/Templates.h"
#include "shell/player/FestivalStyleTool.h"
#include "shell/player/PlayerCommands.h"
#include "shell/player/Question.h"

namespace vistrel {

void RegisterPlayer() {
    RegisterPlayerCommands();

    Templates& templates = Templates::I();
    templates.Register<FestivalStyleTool>("FestivalStyleTool");
    templates.Register<Question>("Question");
}

} // namespace vistrel
