#pragma once

#include "shell/ads/AdDefine.h"
#include "shell/windows/WindowID.h"

#include <memory>
#include <string_view>

namespace vistrel {
struct LimitTimeLevelInfo;
}

namespace vistrel::challenge {

// One of the three limited-time levels.
struct TimedLevel {
    // Made when it is missing. Before the saves have been read it is a blank one that is never written.
    std::shared_ptr<LimitTimeLevelInfo> Record() const;
    static void WriteRecords();
    // In reports, and for the video of its package.
    std::string Label() const;

    std::string_view assetName; // of its saved record
    std::string_view modeName;
    std::string_view board; // its drawing in content/boards
    WindowID window;
    int unlockVideo;
};

// In the order of their cards.
inline constexpr TimedLevel timedLevels[] = {
    {"01", "LimitTimeMode", "turntable", WindowID_LimitTimeMode, AdDefine::AD_LimitTime},
    {"02", "LimitTimeShell", "shells", WindowID_LimitShellTimeMode, AdDefine::AD_LimitTimeShell},
    {"03", "LimitTimePipe", "conveyor", WindowID_LimitTimePipelining, AdDefine::AD_LimitTimePipelining},
};

} // namespace vistrel::challenge
