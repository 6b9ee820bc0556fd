#pragma once

namespace vistrel {

template <class T> struct ShareRect;

// What the device and its banner take away from the screen.
struct PlatformUtils {
    // 0 for a player who owns ad removal. In pixels when `isOrigin`, else in design units.
    static float GetBannerHeight(bool isOrigin = false);
    // The pixels above and below the safe area.
    static void GetNotchScreenOffset(ShareRect<int>& offset);
};

} // namespace vistrel
