#include "services/ServicesComponents.h"

#include "engine/scene/Templates.h"
#include "services/LimitTimeAD.h"
#include "services/NativeAdView.h"

namespace vistrel {

void RegisterServicesComponents() {
    Templates::I().Register<LimitTimeAD>("LimitTimeAD");
    Templates::I().Register<NativeAdView>("NativeAdView");
}

} // namespace vistrel
