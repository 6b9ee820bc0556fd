#include "shell/ads/ServicesComponents.h"

#include "engine/scene/Templates.h"
#include "shell/ads/LimitTimeAD.h"
#include "shell/ads/NativeAdView.h"

namespace vistrel {

void RegisterServicesComponents() {
    Templates::I().Register<LimitTimeAD>("LimitTimeAD");
    Templates::I().Register<NativeAdView>("NativeAdView");
}

} // namespace vistrel
