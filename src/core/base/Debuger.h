#pragma once

#include "engine/base/Log.h"
#include "engine/base/Single.h"

namespace vistrel {

// The game's log. The host switches all but its errors off, through I().EnableLog. Arguments are joined as by Concat.
struct Debuger : Single<Debuger> {
    template <class... T> static void Log(const T&... parts) {
        if (I().EnableLog)
            vistrel::Log::Info(parts...);
    }

    template <class... T> static void LogWarning(const T&... parts) {
        if (I().EnableLog)
            vistrel::Log::Warning(parts...);
    }

    template <class... T> static void LogError(const T&... parts) { vistrel::Log::Error(parts...); }

    // A coloured line of level 1, 2 or 3; without a colour it has that of its level.
    static void LogC(std::string_view content, int level = 1, std::string_view color = {});

    static constexpr const char* Color_Lv1 = "#00FF1D";
    static constexpr const char* Color_Lv2 = "#00FFED";
    static constexpr const char* Color_Lv3 = "#FF7300";
    static constexpr const char* DebugLevel1 = "<color={0}>VexelLog1:{1}</color>";
    static constexpr const char* DebugLevel2 = "<color={0}>VexelLog2:{1}</color>";
    static constexpr const char* DebugLevel3 = "<color={0}>VexelLog3:{1}</color>";

    bool EnableLog = true;
};
extern template class Single<Debuger>;

} // namespace vistrel
