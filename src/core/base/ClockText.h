#pragma once

#include "engine/base/Strings.h"

namespace vistrel {

// Such as "09:59". The minutes may pass 59.
inline std::string MinutesText(int64_t seconds) {
    return Format("{0:d2}:{1:d2}", seconds / 60, seconds % 60);
}

// Such as "01:02:05". The hours may pass 23.
inline std::string CountdownText(int64_t seconds) {
    return Format("{0:d2}:{1}", seconds / 3600, MinutesText(seconds % 3600));
}

} // namespace vistrel
