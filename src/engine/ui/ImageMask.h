#pragma once

#include "engine/ui/Graphic.h"

namespace vistrel {

// What is below its node shows only where the node's graphic is opaque, and takes taps only inside that graphic's
// rectangle. It costs two extra passes: prefer RectClip, or an Image's rounded corners, where they will do.
class ImageMask : public Component {
public:
    ImageMask() : Component(Role::ImageMask) {}

    bool showsShape = false; // whether the node's own graphic is seen too
    // A graphic elsewhere to cut by, which may be hidden. The node's own graphic is then cut like those below.
    Ref<Graphic> shape;

    template <class F> friend void Describe(F& f, ImageMask& r) { f("showsShape", r.showsShape); }
};

} // namespace vistrel
