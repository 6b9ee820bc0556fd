#pragma once

#include "engine/ui/ScrollView.h"

namespace vistrel {

// A scroll view whose limits a level may set for itself.
class ZuScrollRect : public ScrollView {
public:
    Signal<>& beginDragAction = onDragBegin;
    Signal<>& endDragAction = onDragEnd;

    // Where the content's anchored position may lie. None: as far as the content reaches.
    void SetBounds(std::optional<Rect> limits) { bounds = limits; }
    Rect Limits() const override { return bounds ? *bounds : ScrollView::Limits(); }

private:
    std::optional<Rect> bounds;
};

} // namespace vistrel
