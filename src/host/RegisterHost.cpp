#include "host/RegisterHost.h"

#include "engine/scene/Templates.h"
#include "host/DeskNotice.h"
#include "host/text/Localization.h"
#include "host/text/PreferredSizeLimiter.h"
#include "host/text/TextKeySet.h"

namespace vistrel {

void RegisterHost() {
    Templates& templates = Templates::I();
    templates.Register<DeskNotice>("DeskNotice");
    templates.Register<Localization>("Localization");
    templates.Register<PreferredSizeLimiter>("PreferredSizeLimiter");
    templates.Register<TextKeySet>("TextKeySet");
    templates.Register<TMPKeySet>("TMPKeySet");
}

} // namespace vistrel
