#include "engine/script/Pilot.h"

#include "engine/Engine.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

namespace vistrel {
namespace {

constexpr int gestureFrames = 18;
constexpr int restFrames = 15;
constexpr int pressFrames = 3;
constexpr int secondClickPause = 9; // 0.2 seconds from press to press
constexpr float restingPixelsPerFrame = 2;

Node* FindFrontMost(const Node& below, std::string_view path) {
    const size_t slash = path.find('/');
    for (int i = below.ChildCount() - 1; i >= 0; --i) {
        Node& child = below.ChildAt(i);
        if (!child.IsActive())
            continue;
        Node* found = nullptr;
        if (child.name == path.substr(0, slash))
            found = slash == path.npos ? &child : FindFrontMost(child, path.substr(slash + 1));
        if (found || (found = FindFrontMost(child, path)))
            return found;
    }
    return nullptr;
}

// The camera that draws a node: that of its outermost canvas, or else the front one that shows its layer. Null stands
// for the interface's.
const Camera* CameraOf(const Node& node) {
    const Canvas* outermost = nullptr;
    for (const Node* above = &node; above; above = above->Parent())
        if (const Canvas* canvas = above->Get<Canvas>())
            outermost = canvas;
    if (outermost)
        return outermost->camera.Get();
    const Camera* front = nullptr;
    for (const Camera* camera : Camera::All())
        if (camera->Shows(node.layer) && (!front || camera->depth >= front->depth))
            front = camera;
    return front;
}

// Empty when a tap on the node's middle would reach it.
std::string Obstacle(const Node& node) {
    const Vec2 pixel = Pilot::MiddlePixel(node);
    if (!node.IsActive())
        return "it is hidden";
    if (!Rect{{}, Screen::I().pixelSize}.Contains(pixel))
        return "it is off the screen";
    const std::vector<Node*> hits = Input::I().RayCast(pixel);
    if (hits.empty())
        return "nothing takes taps there";
    return hits[0]->IsWithin(node) || hits[0] == node.Parent() ? "" : "the tap goes to " + hits[0]->Path();
}

} // namespace

void Pilot::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        if (Engine::I().IsQuitting())
            throw std::runtime_error("the game has ended");
        Engine::I().Frame();
    }
}

void Pilot::Wait(double seconds) {
    Frames(static_cast<int>(std::lround(seconds / Engine::frameSeconds)));
}

bool Pilot::RunUntil(const std::function<bool()>& condition, double maxSeconds) {
    for (const double end = Time::UnscaledNow() + maxSeconds; !condition(); Frames())
        if (Time::UnscaledNow() >= end)
            return false;
    return true;
}

Node* Pilot::Find(std::string_view path) {
    return FindFrontMost(Scene::Root(), path);
}

Node& Pilot::WaitFor(std::string_view path) {
    if (!RunUntil([&] { return Find(path); }, patience))
        throw std::runtime_error(Concat("\"", path, "\" did not appear"));
    return *Find(path);
}

void Pilot::WaitUntilGone(std::string_view path) {
    if (!RunUntil([&] { return !Find(path); }, patience))
        throw std::runtime_error(Concat("\"", path, "\" did not go"));
}

void Pilot::Tap(std::string_view path) {
    Tap(WaitFor(path));
}

void Pilot::Tap(Node& node, Vec2 slip) {
    const Ref<Node> target = node;
    const std::string path = node.Path();
    std::string obstacle;
    for (const double end = Time::UnscaledNow() + patience; Time::UnscaledNow() < end;) {
        const Vec2 before = MiddlePixel(node);
        Frames();
        if (!target)
            throw std::runtime_error(path + " went before it could be tapped");
        obstacle = (MiddlePixel(node) - before).Length() > restingPixelsPerFrame ? "it keeps moving" : Obstacle(node);
        if (obstacle.empty())
            return TapAt(MiddlePixel(node), slip);
    }
    throw std::runtime_error(Concat(path, " cannot be tapped: ", obstacle));
}

void Pilot::TapAt(Vec2 screenPixel, Vec2 slip) {
    while (Input::I().IsSecondClick(screenPixel))
        Frames();
    PressAt(screenPixel, slip);
    if (taps == Taps::Quick)
        return;
    Frames(secondClickPause);
    if (taps == Taps::Double)
        PressAt(screenPixel, slip);
    else
        Frames(pressFrames);
}

void Pilot::PressAt(Vec2 screenPixel, Vec2 slip) {
    FingerDown(screenPixel);
    Frames();
    FingerTo(screenPixel + slip);
    Frames();
    FingerUp(screenPixel + slip);
    Frames();
}

void Pilot::DragPixels(Vec2 from, Vec2 to, bool fling) {
    FingerDown(from);
    for (int step = 1; step <= gestureFrames; ++step) {
        Frames();
        FingerTo(Lerp(from, to, float(step) / gestureFrames));
    }
    Frames(fling ? 1 : restFrames);
    FingerUp(to);
    Frames();
}

void Pilot::Drag(Node& node, Vec2 byUnits, bool fling) {
    DragPixels(MiddlePixel(node), MiddlePixel(node) + byUnits * Screen::I().PixelsPerUnit(), fling);
}

void Pilot::Pinch(Node& node, float factor) {
    const Vec2 middle = MiddlePixel(node);
    const float width = WorldToPixel(CameraOf(node)).Vector(node.WorldBounds().Size()).x;
    const Vec2 narrow{std::min(100 * Screen::I().PixelsPerUnit(), width / 4), 0}; // both fingers on a small thing
    const Vec2 from = factor >= 1 ? narrow : narrow / factor;
    const auto feed = [&](void (*event)(Vec2, int), Vec2 reach) {
        event(middle - reach, 0);
        event(middle + reach, 1);
        Frames();
    };
    feed(FingerDown, from);
    for (int step = 1; step <= gestureFrames; ++step)
        feed(FingerTo, Lerp(from, from * factor, float(step) / gestureFrames));
    feed(FingerUp, from * factor);
}

void Pilot::ScrollTo(Node& node) {
    constexpr int maxDrags = 60;
    const Ref<Node> target = node;
    for (int drags = 0; drags < maxDrags; ++drags) {
        const ScrollView* view = target->GetAbove<ScrollView>();
        if (!view)
            return;
        const Rect window = view->Viewport().WorldBounds();
        const Affine& frame = view->Content().Parent()->World();
        const Vec2 position = view->Content().Position();
        const Vec2 offCentre = frame.Inverse().Vector(window.Center() - node.WorldBounds().Center());
        const Vec2 way = frame.Vector(view->Clamped(position + offCentre) - position) *
                         Vec2{float(view->horizontal), float(view->vertical)};
        const Vec2 reach = window.Size() / 4;
        if (std::abs(way.x) < reach.x / 4 && std::abs(way.y) < reach.y / 4)
            return;
        const Vec2 half{std::clamp(way.x / 2, -reach.x, reach.x), std::clamp(way.y / 2, -reach.y, reach.y)};
        const Affine toPixel = WorldToPixel(CameraOf(node));
        DragPixels(toPixel.Point(window.Center() - half), toPixel.Point(window.Center() + half), false);
    }
    throw std::runtime_error(target->Path() + " cannot be scrolled into view");
}

void Pilot::Seek(Node& list, std::string_view path) {
    constexpr float settleSeconds = 0.5f;
    const ScrollView* view = list.Get<ScrollView>();
    if (!view)
        throw std::runtime_error(list.Path() + " does not scroll");
    const Vec2 page = list.LocalRect().Size() / 2 * Vec2{float(view->horizontal), -float(view->vertical)};
    for (const float direction : {1, -1}) { // to the beginning, then to the end
        for (Vec2 before = view->Content().Position() + page; (view->Content().Position() - before).Length() > 1;) {
            if (Node* card = Find(path))
                return ScrollTo(*card);
            before = view->Content().Position();
            Drag(list, page * direction);
            Wait(settleSeconds);
        }
    }
    throw std::runtime_error(Concat("\"", path, "\" is not in the list"));
}

void Pilot::Back() {
    Input::I().FeedKey(Key::Back);
    Frames();
}

void Pilot::Type(std::string text) {
    Input::I().FeedText(std::move(text));
    Frames();
}

void Pilot::FingerDown(Vec2 screenPixel, int finger) {
    Input::I().FeedPress(finger, OnScreen(screenPixel));
}

void Pilot::FingerTo(Vec2 screenPixel, int finger) {
    Input::I().FeedMove(finger, OnScreen(screenPixel));
}

void Pilot::FingerUp(Vec2 screenPixel, int finger) {
    Input::I().FeedRelease(finger, OnScreen(screenPixel));
}

Vec2 Pilot::OnScreen(Vec2 pixel) {
    const Vec2 last = Screen::I().pixelSize - Vec2{1, 1};
    return {std::clamp(pixel.x, 0.f, last.x), std::clamp(pixel.y, 0.f, last.y)};
}

std::string Pilot::TextOf(const Node& node) {
    std::vector<std::string> lines;
    for (const Label* label : node.GetAll<Label>(false))
        lines.push_back(label->Text());
    return Join(lines, "\n");
}

Vec2 Pilot::MiddlePixel(const Node& node) {
    return WorldToPixel(CameraOf(node)).Point(node.WorldBounds().Center());
}

void Pilot::Shot(const std::string& file) {
    if (!files::Replace(file, Renderer::I().Capture().EncodePng()))
        throw std::runtime_error("cannot write " + file);
}

} // namespace vistrel
