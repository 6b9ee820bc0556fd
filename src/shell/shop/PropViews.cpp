#include "shell/shop/PropViews.h"

#include "core/content/SpriteManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

SpritePtr PropViews::Icon(int propID) {
    const PropConfig* prop = PropsHelper::GetPropConfig(propID);
    return prop ? SpriteManager::I().GetPropIcon(prop->propIcon) : nullptr;
}

SpritePtr PropViews::Picture(int propID) {
    const PropConfig* prop = PropsHelper::GetPropConfig(propID);
    return prop ? SpriteManager::I().GetPropDisplay(prop->propBareIcon) : nullptr;
}

std::string PropViews::NameAndAmount(int propID, std::string_view amount) {
    const PropConfig* prop = PropsHelper::GetPropConfig(propID);
    return Concat(prop ? GameUtility::GetText(prop->nameTextId) : "", "x", amount);
}

float PropViews::BarFill(float percent, float barLength) {
    constexpr float FillMinLength = 30;
    return percent > 0 ? std::clamp(percent, FillMinLength / barLength, 1.f) : 0;
}

} // namespace vistrel
