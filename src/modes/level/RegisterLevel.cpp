#include "modes/level/RegisterLevel.h"

#include "engine/scene/Templates.h"
#include "modes/level/lists/ADItem.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/picture/FindCommands.h"
#include "modes/level/picture/PicturePair.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBar.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/FailTip.h"
#include "modes/level/views/GlassTip.h"
#include "modes/level/views/GlassToolShowingItem.h"
#include "modes/level/views/OpenAnimation.h"
#include "modes/level/views/OrnamentClip.h"
#include "modes/level/views/RemindItem.h"
#include "modes/level/views/ShowingItem_FindObj.h"
#include "modes/level/views/SpriteClip.h"
#include "modes/level/views/StarBonusBar.h"
#include "modes/level/views/SuccessedTip.h"
#include "modes/level/views/Surroundings.h"
#include "modes/level/views/TargetRings.h"

namespace vistrel {

void RegisterLevel() {
    RegisterFindCommands();

    Templates& templates = Templates::I();
    templates.Register<ADItem>("ADItem");
    templates.Register<BoosterCount>("BoosterCount");
    templates.Register<DecodeADItem>("DecodeADItem");
    templates.Register<ErrorItem>("ErrorItem");
    templates.Register<FailTip>("FailTip");
    templates.Register<FindItem>("FindItem");
    templates.Register<FindScanItem>("FindScanItem");
    templates.Register<GlassTip>("GlassTip");
    templates.Register<GlassToolShowingItem>("GlassToolShowingItem");
    templates.Register<OpenAnimation>("OpenAnimation");
    templates.Register<OrnamentClip>("OrnamentClip");
    templates.Register<PicturePair>("PicturePair");
    templates.Register<PictureView>("PictureView");
    templates.Register<RemindItem>("RemindItem");
    templates.Register<ShowingItem>("ShowingItem");
    templates.Register<ShowingItem_FindObj>("ShowingItem_FindObj");
    templates.Register<SpriteClip>("SpriteClip");
    templates.Register<StarBonusBar>("StarBonusBar");
    templates.Register<SuccessedTip>("SuccessedTip");
    templates.Register<Surroundings>("Surroundings");
    templates.Register<TargetBar>("TargetBar");
}

} // namespace vistrel
