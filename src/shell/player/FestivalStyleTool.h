#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <map>

namespace vistrel {

// Dresses a window for Christmas. Its template names, by their paths below this node, what changes:
//
//     "FestivalStyleTool": {"sprites": {"Top": "ui/top_snow"}, "positions": {"Logo": [0, 40]}, "snow": "Snow"}
class FestivalStyleTool : public Component {
public:
    static constexpr int christmasType = 1;

    std::map<std::string, std::string> sprites;
    std::map<std::string, Vec2> positions;
    std::string snow;

    // Any other type than Christmas changes nothing. The snow falls while it is active.
    void ShowAnim(int type, bool active);
    void ActiveFestivalAnim(bool active) { ShowAnim(lastType, active); }

    template <class F> friend void Describe(F& f, FestivalStyleTool& r) {
        f("sprites", r.sprites);
        f("positions", r.positions);
        f("snow", r.snow);
    }

private:
    int lastType = 0;
};

} // namespace vistrel
