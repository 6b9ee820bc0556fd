#include "finding/FindingComponents.h"

#include "engine/scene/Templates.h"
#include "finding/picture/BoosterCount.h"
#include "finding/picture/PictureView.h"
#include "finding/picture/TargetBar.h"
#include "finding/views/ErrorItem.h"
#include "finding/views/FailTip.h"
#include "finding/views/GlassToolShowingItem.h"
#include "finding/views/OrnamentClip.h"
#include "finding/views/ShowingItem_FindObj.h"
#include "finding/views/SpriteClip.h"
#include "finding/views/SuccessedTip.h"
#include "finding/views/TargetRings.h"

namespace vistrel {

void RegisterFindingComponents() {
    Templates& templates = Templates::I();
    templates.Register<BoosterCount>("BoosterCount");
    templates.Register<ErrorItem>("ErrorItem");
    templates.Register<FailTip>("FailTip");
    templates.Register<FindItem>("FindItem");
    templates.Register<FindScanItem>("FindScanItem");
    templates.Register<GlassToolShowingItem>("GlassToolShowingItem");
    templates.Register<OrnamentClip>("OrnamentClip");
    templates.Register<PictureView>("PictureView");
    templates.Register<ShowingItem>("ShowingItem");
    templates.Register<ShowingItem_FindObj>("ShowingItem_FindObj");
    templates.Register<SpriteClip>("SpriteClip");
    templates.Register<SuccessedTip>("SuccessedTip");
    templates.Register<TargetBar>("TargetBar");
}

} // namespace vistrel
