#include "outcome/OutcomeComponents.h"

#include "engine/scene/Templates.h"
#include "outcome/guides/GuideBubble.h"
#include "outcome/success/Confetti.h"
#include "outcome/success/ResultStars.h"
#include "outcome/success/StarBonusBar.h"

namespace vistrel {

void RegisterOutcomeComponents() {
    Templates& templates = Templates::I();
    templates.Register<Confetti>("Confetti");
    templates.Register<GuideBubble>("GuideBubble");
    templates.Register<ResultStars>("ResultStars");
    templates.Register<StarBonusBar>("StarBonusBar");
}

} // namespace vistrel
