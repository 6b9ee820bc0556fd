#include "modes/outcome/OutcomeComponents.h"

#include "engine/scene/Templates.h"
#include "modes/outcome/success/Confetti.h"
#include "modes/outcome/success/ResultStars.h"
#include "modes/outcome/success/StarBonusBar.h"
#include "shell/guides/GuideBubble.h"

namespace vistrel {

void RegisterOutcomeComponents() {
    Templates& templates = Templates::I();
    templates.Register<Confetti>("Confetti");
    templates.Register<GuideBubble>("GuideBubble");
    templates.Register<ResultStars>("ResultStars");
    templates.Register<StarBonusBar>("StarBonusBar");
}

} // namespace vistrel
