#include "engine/ui/Layout.h"

#include "engine/base/Log.h"
#include "engine/ui/Graphic.h"

namespace vistrel {
namespace {

float Along(Vec2 value, Axis axis) {
    return axis == Axis::Horizontal ? value.x : value.y;
}

Vec2 With(Vec2 value, Axis axis, float length) {
    return axis == Axis::Horizontal ? Vec2{length, value.y} : Vec2{value.x, length};
}

// A fraction from the left or the bottom, as one from the left or the top.
float FromStart(Vec2 fraction, Axis axis) {
    return axis == Axis::Horizontal ? fraction.x : 1 - fraction.y;
}

int Depth(const Node& node) {
    return node.Parent() ? Depth(*node.Parent()) + 1 : 0;
}

} // namespace

void LayoutController::OnEnable() {
    auto& controllers = Layouts::I().controllers;
    if (std::ranges::find(controllers, this, &Ref<LayoutController>::Get) == controllers.end())
        controllers.emplace_back(this);
}

void Layouts::Run(std::vector<LayoutController*> due) {
    std::erase_if(due, [](const LayoutController* controller) { return !controller->IsEnabled(); });
    std::ranges::stable_sort(due, std::greater(), [](const auto* controller) { return Depth(controller->GetNode()); });
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical})
        for (LayoutController* controller : due)
            Guard("a layout", [&] { controller->LayOut(axis); });
}

void Layouts::RebuildNow(Node& node) {
    Run(node.GetAll<LayoutController>());
}

void Layouts::Step() {
    std::erase_if(controllers, [](const auto& controller) { return !controller || !controller->IsRunning(); });
    std::vector<LayoutController*> due;
    for (const auto& controller : controllers)
        due.push_back(controller.Get());
    Run(std::move(due));
}

void SizeFitter::LayOut(Axis axis) {
    Node& node = GetNode();
    if (Graphic* graphic = node.Get<Graphic>(); graphic && (axis == Axis::Horizontal ? width : height))
        node.SetSize(With(node.Size(), axis, std::min(Along(graphic->PreferredSize(), axis), Along(maxSize, axis))));
}

void HeightFitter::LayOut(Axis axis) {
    if (axis == Axis::Vertical)
        GetNode().SetHeight(Child(child)->Size().y + margin);
}

void LayoutGroup::LayOut(Axis axis) {
    Node& node = GetNode();
    std::vector<Node*> children;
    for (const auto& child : node.Children())
        if (child->IsActiveSelf() && !child->IsDoomed())
            children.push_back(child.get());

    const Arrangement arrangement = Arrange(children, axis);
    const float margins = Along({padding.left + padding.right, padding.top + padding.bottom}, axis);
    if (fit && axis == GrowingAxis())
        node.SetSize(With(node.Size(), axis, arrangement.length + margins));

    const Rect room = node.LocalRect().Shrunk(padding);
    const float lead = (Along(room.Size(), axis) - arrangement.length) * FromStart(align, axis);
    Applied wanted{.ownLength = Along(node.Size(), axis)};
    for (size_t i = 0; i < children.size(); ++i) {
        const Node& child = *children[i];
        if (Along(child.AnchorMin(), axis) != Along(child.AnchorMax(), axis))
            continue;
        const float pivot = lead + arrangement.starts[i] + Along(child.Size(), axis) * FromStart(child.Pivot(), axis);
        wanted.places.emplace_back(children[i], axis == Axis::Horizontal ? room.min.x + pivot : room.max.y - pivot);
    }
    if (std::exchange(applied[static_cast<int>(axis)], wanted) != wanted)
        for (const auto& [child, place] : wanted.places)
            child->SetLocalPosition(With(child->LocalPosition(), axis, place));
}

LayoutGroup::Arrangement LinearLayout::Arrange(const std::vector<Node*>& children, Axis axis) {
    Arrangement arrangement;
    for (const Node* child : children) {
        const float length = Along(child->Size(), axis);
        if (axis == GrowingAxis()) {
            arrangement.starts.push_back(arrangement.starts.empty() ? 0 : arrangement.length + spacing);
            arrangement.length = arrangement.starts.back() + length;
        } else {
            arrangement.starts.push_back(-length * FromStart(align, axis));
        }
    }
    return arrangement;
}

LayoutGroup::Arrangement GridLayout::Arrange(const std::vector<Node*>& children, Axis axis) {
    const Vec2 pitch = cellSize + spacing;
    const float room = GetNode().LocalRect().Shrunk(padding).Size().x + spacing.x;
    const int perRow = std::max(1, columns > 0 ? columns : static_cast<int>(room / std::max(pitch.x, 1.f)));
    Arrangement arrangement;
    for (int i = 0; i < std::ssize(children); ++i) {
        children[i]->SetSize(cellSize);
        arrangement.starts.push_back(Along(pitch, axis) * (axis == Axis::Horizontal ? i % perRow : i / perRow));
        arrangement.length = std::max(arrangement.length, arrangement.starts.back() + Along(cellSize, axis));
    }
    const int inLastRow = std::ssize(children) % perRow;
    if (centersLastRow && axis == Axis::Horizontal && std::ssize(children) > perRow)
        for (int i = 1; i <= inLastRow; ++i)
            arrangement.starts[children.size() - i] += pitch.x * (perRow - inLastRow) / 2;
    return arrangement;
}

} // namespace vistrel
