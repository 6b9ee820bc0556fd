/*
 * Reports the space lost to the banner and the notch, from the host's and the screen's figures.
 */
#include "core/base/PlatformUtils.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "engine/draw/Screen.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"

namespace vistrel {

float PlatformUtils::GetBannerHeight(bool isOrigin) {
    if (KeyValueUtils::HasKey(SystemDefine::HasTakeoutAD))
        return 0;
    const float pixels = VexelAgent::GetBannerHeight(false);
    // With 3 pixels to a unit, a banner of 150 pixels is 50 units high.
    return isOrigin ? pixels : pixels / Screen::I().PixelsPerUnit();
}

void PlatformUtils::GetNotchScreenOffset(ShareRectI& offset) {
    const Insets notch = Screen::I().notchPixels;
    offset.Left = 0;
    offset.Right = 0;
    // Rounded up, while the bottom is cut off: 44.2 and 20.7 become 45 and 20.
    offset.Top = static_cast<int>(std::ceil(notch.top));
    offset.Bottom = static_cast<int>(notch.bottom);
}

} // namespace vistrel
