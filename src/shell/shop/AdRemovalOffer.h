#pragma once

#include "core/base/ABTests.h"
#include "engine/base/Ref.h"

namespace vistrel {

// What the buttons that offer ad removal share: the window that presents it, their reports and the daily red dot.
struct AdRemovalOffer {
    // Where the button is, as reports number it.
    enum Place { InResult = 1, InLevel = 2, InSettings = 3, InPause = 4 };

    // Without it, a button buys at once or is hidden.
    static constexpr bool HasWindow() { return ABTest_009::ContainTakeoutAD(); }
    // There is a window, and the player still sees ads.
    static bool IsPresented();

    static void ReportShown(Place place);
    static void OpenWindow(Place place, Action onPurchase = {});

    // The dot that leads through the settings to the window, once a day.
    static bool HasRedDot();
    static void ClearRedDot();
};

} // namespace vistrel
