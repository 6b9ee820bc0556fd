#pragma once

#include "engine/base/Ref.h"

namespace vistrel {

class IZoomLessonHost;

// While it lives, the player can neither zoom nor pan that window's picture. A guide keeps it as a local, so that the
// picture is free again however the guide ends.
class StillPicture {
public:
    StillPicture(Owner window, IZoomLessonHost& level) : window(std::move(window)), level(level) { Close(true); }
    StillPicture(const StillPicture&) = delete;
    ~StillPicture() { Close(false); }

private:
    void Close(bool close) const {
        if (!window.IsAlive())
            return;
        level.CloseZoom(close);
        level.CloseScroll(close);
    }

    Owner window;
    IZoomLessonHost& level;
};

} // namespace vistrel
