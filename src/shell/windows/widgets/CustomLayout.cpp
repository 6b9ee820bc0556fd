/*
 * Lays elements of unequal size end to end along one axis and finds those near the screen. Sort
 * stores a start and a length in each entry, and the position and screen queries read only these,
 * so Sort has to run again after a change to the list or to a size.
 */
#include "shell/windows/widgets/CustomLayout.h"

#include "engine/draw/Screen.h"

namespace vistrel {

void CustomLayout::Insert(Entry entry, int index) {
    const bool inside = index >= 0 && index < std::ssize(entries);
    entries.insert(inside ? entries.begin() + index : entries.end(), std::move(entry));
}

int CustomLayout::IndexOf(const SortElement* element) const {
    const auto found = std::ranges::find(entries, element, &Entry::element);
    return found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
}

Vec2 CustomLayout::PositionOf(const Entry& entry) const {
    const float middle = entry.start + entry.length / 2;
    // Y grows upward, so a start of 20 and a length of 100 give -70 in a column.
    return horizontal ? Vec2{middle, 0} : Vec2{0, -middle};
}

Vec2 CustomLayout::GetPositon(const SortElement* element) const {
    const int index = IndexOf(element);
    return index < 0 ? Vec2{} : PositionOf(entries[index]);
}

void CustomLayout::Sort(const SortElement* last) {
    // The loop below uses the element pointers, so entries whose owner has gone must leave first.
    std::erase_if(entries, [](const Entry& entry) { return !entry.owner.IsAlive(); });
    const auto axis = horizontal ? &Vec2::x : &Vec2::y;
    const Vec2 anchor = horizontal ? Vec2{0, 0.5f} : Vec2{0.5f, 1};
    float offset = startPadding;
    std::optional<float> end;
    for (Entry& entry : entries) {
        entry.start = offset;
        entry.length = entry.element->Size().*axis;
        offset += entry.length + entry.element->Spacing().*axis;
        // The gap after `last` is included. Later elements are still placed, but beyond the node's
        // length.
        if (entry.element == last)
            end = offset;
        if (Node* node = entry.element->SortRectTransform()) {
            const Vec2 size = node->Size();
            node->SetAnchors(anchor, anchor);
            node->SetSize(size);
            // The stored position is the element's middle. A pivot at the top of a node 100 high
            // moves it up by 50.
            node->SetPosition(PositionOf(entry) + size * (node->Pivot() - Vec2{0.5f, 0.5f}));
        }
    }
    totalLength = end.value_or(offset) + endPadding;
    Vec2 size = GetNode().Size();
    size.*axis = totalLength;
    GetNode().SetSize(size);
}

std::vector<SortElement*> CustomLayout::GetInScreenElements() const {
    const Screen& screen = Screen::I();
    const Rect own = GetNode().LocalRect();
    const Rect view = GetNode().World().Inverse().Bounds({screen.ToWorld({}), screen.ToWorld(screen.pixelSize)});
    // Both are distances from the layout's start. If the view begins 200 below the top edge and is
    // 1000 high, they are -300 and 1700.
    const float from = (horizontal ? view.min.x - own.min.x : own.max.y - view.max.y) - screenMargin;
    const float to = (horizontal ? view.max.x - own.min.x : own.max.y - view.min.y) + screenMargin;

    std::vector<SortElement*> near;
    for (const Entry& entry : entries)
        if (entry.owner.IsAlive() && entry.start < to && entry.start + entry.length > from)
            near.push_back(entry.element);
    return near;
}

} // namespace vistrel
