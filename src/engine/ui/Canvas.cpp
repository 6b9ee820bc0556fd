#include "engine/ui/Canvas.h"

#include "engine/draw/Screen.h"
#include "engine/scene/NodePlace.h"
#include "engine/scene/Scene.h"

namespace vistrel {

Canvas& Canvas::Create(std::string name, int sortingOrder) {
    Canvas& canvas = Scene::Root().AddChild(std::move(name)).Add<Canvas>();
    canvas.sortingOrder = sortingOrder;
    return canvas;
}

void Canvas::Fit() {
    Node& node = GetNode();
    if (node.Parent() && node.Parent()->GetAbove<Canvas>())
        return;
    const Vec2 size = Screen::I().CanvasSize();
    node.SetPivot({0.5f, 0.5f});
    node.SetSize(size);
    node.SetScale(camera ? 2 * camera->halfHeight / size.y : Screen::worldPerUnit);
    node.SetWorldPosition(camera ? camera->GetNode().WorldPosition() : Vec2{});
    if (const bool wasWide = std::exchange(isWide, Screen::I().IsWide()); wasWide != isWide)
        for (WidePlace* place : node.GetAll<WidePlace>(false))
            place->Follow();
}

void SafeArea::Update() {
    const Insets& notch = Screen::I().notchPixels;
    const float unit = Screen::I().PixelsPerUnit();
    GetNode().Stretch(
        {notch.left / unit, top ? notch.top / unit : 0, notch.right / unit, bottom ? notch.bottom / unit : 0});
}

} // namespace vistrel
