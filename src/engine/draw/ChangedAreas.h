#pragma once

#include "engine/draw/DrawList.h"

namespace vistrel {

// A few rectangles of whole pixels, from the top left, that hold all that two lists of one screen size draw
// differently. `renewed` tells which part of a texture, as fractions, has got new pixels since `then` was drawn.
std::vector<Rect> ChangedAreas(const DrawList& now, const DrawList& then,
                               const std::function<Rect(const Texture&)>& renewed);

// The whole pixels that a triangle reaches, within its batch's clip; `corners` are indices of the list.
Rect TriangleArea(const DrawList& list, const DrawList::Batch& batch, std::span<const int, 3> corners);

// From the top left.
Rect ClipArea(const DrawList& list, const DrawList::Batch& batch);

double PixelCount(const Rect& area);

} // namespace vistrel
