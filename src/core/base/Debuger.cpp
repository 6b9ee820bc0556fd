#include "core/base/Debuger.h"

namespace vistrel {

template class Single<Debuger>;

void Debuger::LogC(std::string_view content, int level, std::string_view color) {
    const auto write = [&](const char* format, std::string_view usualColor) {
        Log(Format(format, color.empty() ? usualColor : color, content));
    };
    if (level == 2)
        write(DebugLevel2, Color_Lv2);
    else if (level == 3)
        write(DebugLevel3, Color_Lv3);
    else
        write(DebugLevel1, Color_Lv1);
}

} // namespace vistrel
