#include "modes/scenes/solver/SceneSolver.h"

#include "engine/draw/Screen.h"
#include "engine/input/Reach.h"
#include "engine/io/Resources.h"
#include "engine/ui/ScrollView.h"
#include "modes/scenes/engine/ClipScene.h"

#include <array>
#include <cstdlib>

namespace vistrel::scenes {
namespace {

constexpr int glideFrames = 10;
constexpr int strokeFrames = 6;
constexpr float strokeUnits = 40;
constexpr float fingerGapUnits = 24;
constexpr float fingertipUnits = 40;
constexpr float edgeUnits = 120; // what is nearer to the screen's side is scrolled to
constexpr int maxScrolls = 12;
constexpr int maxPushes = 500; // of a clip that is held at the edge
constexpr double longestPause = 30;

float Pixels(float units) {
    return units * Screen::I().PixelsPerUnit();
}

Vec2 PixelOf(const Node& node, Vec2 share) {
    const Rect local = node.LocalRect();
    return Screen::I().ToPixel(node.ToWorld(local.min + local.Size() * share));
}

// A player who aims there hits the node, even if the finger lands a little beside the point.
bool HasRoomAt(Vec2 pixel, const Node& node) {
    const float off = Pixels(fingertipUnits) / 2;
    return std::ranges::all_of(std::array{Vec2{}, Vec2{-off, -off}, Vec2{off, -off}, Vec2{-off, off}, Vec2{off, off}},
                               [&](Vec2 way) { return FrontAt(pixel + way) == &node; });
}

// A point at which a finger has room on the node, its middle if possible.
std::optional<Vec2> FreePixel(const Node& node) {
    constexpr std::array shares{0.5f, 0.4f, 0.6f, 0.3f, 0.7f, 0.2f, 0.8f, 0.1f, 0.9f};
    for (const float y : shares)
        for (const float x : shares)
            if (const Vec2 pixel = PixelOf(node, {x, y}); HasRoomAt(pixel, node))
                return pixel;
    return std::nullopt;
}

// The part of the screen that the bars leave free, less a margin.
Rect Comfortable(const ClipScene& scene) {
    const Rect content{Screen::I().ToPixel(scene.contentRect.min), Screen::I().ToPixel(scene.contentRect.max)};
    const float edge = Pixels(edgeUnits);
    return Rect{{}, Screen::I().pixelSize}.Shrunk({edge, 2 * edge, edge, 4 * edge}).Intersection(content);
}

void Feed(void (*event)(Vec2, int), Vec2 pixel, int fingers = 1) {
    for (int finger = 0; finger < fingers; ++finger)
        event(pixel + Vec2{Pixels(fingerGapUnits) * (finger - (fingers - 1) / 2.f), 0}, finger);
}

} // namespace

SceneSolution SceneSolution::Load(std::string_view folder, std::string_view asset) {
    const std::string path = Concat("Solutions/", folder, "/", asset);
    if (auto solution = ParseRecord<SceneSolution>(Resources::I().Read(path).value_or("")))
        return std::move(*solution);
    throw std::runtime_error("there is no " + path);
}

SceneSolver::SceneSolver(Pilot& pilot, ClipScene& scene, SceneSolution solution)
    : pilot(pilot), scene(scene), solution(std::move(solution)) {}

void SceneSolver::PlayAll() {
    const char* shots = std::getenv("VISTREL_SOLVE_SHOTS");
    size_t first = 0;
    for (size_t index = 0; index < solution.steps.size(); ++index)
        if (const Step& step = solution.steps[index];
            (step.gesture == "tap" || step.gesture == "drag") && Clip(step.clip).found)
            first = index + 1;

    for (size_t index = first; index <= solution.steps.size(); ++index) {
        if (shots) {
            pilot.Wait(0.5);
            Pilot::Shot(Format("{0}/{1:d2}.png", shots, index));
        }
        if (index == solution.steps.size())
            break;
        Play(index);
        Settle();
    }
}

void SceneSolver::Play(size_t index) {
    static const std::map<std::string_view, void (SceneSolver::*)(const Step&)> gestures{
        {"tap", &SceneSolver::Tap},     {"tapQuickly", &SceneSolver::Tap}, {"drag", &SceneSolver::Drag},
        {"rub", &SceneSolver::Rub},     {"hold", &SceneSolver::Hold},      {"circle", &SceneSolver::Circle},
        {"pinch", &SceneSolver::Pinch}, {"draw", &SceneSolver::Draw},      {"await", &SceneSolver::Await},
        {"wait", &SceneSolver::Wait}};
    const Step& step = solution.steps.at(index);
    try {
        (this->*gestures.at(step.gesture))(step);
    } catch (const std::exception& error) {
        throw std::runtime_error(Concat(step.text, ": ", error.what()));
    }
}

void SceneSolver::Settle() {
    const auto isWaiting = [this](int id) {
        const ZuTrigger* pause = scene->GetTriggerScriptByID(id);
        return pause && pause->IsShown();
    };
    pilot.Frames(2);
    // A scene that is never still is played on as it is.
    std::ignore = pilot.RunUntil(
        [&] { return !scene || (scene->IsAtRest() && std::ranges::none_of(solution.pauses, isWaiting)); },
        longestPause);
    if (afterStep)
        afterStep();
}

ZuTrigger& SceneSolver::Clip(int id) const {
    if (ZuTrigger* clip = scene ? scene->GetTriggerScriptByID(id) : nullptr)
        return *clip;
    throw std::runtime_error(Concat("the scene has no clip ", id, ", or is over"));
}

Vec2 SceneSolver::Reach(int id) {
    const auto node = [&]() -> Node& { return Clip(id).GetNode(); };
    if (!pilot.RunUntil([&] { return node().IsActive(); }, pilot.patience))
        throw std::runtime_error(node().name + " is not shown");
    ScrollTo(node());
    std::optional<Vec2> pixel;
    for (int tries = 0; !(pixel = FreePixel(node())) && tries < pilot.patience * 10; ++tries)
        pilot.Wait(0.1);
    if (pixel)
        return *pixel;
    const Node* front = FrontAt(Pilot::MiddlePixel(node()));
    throw std::runtime_error(Concat(node().name, " has no free spot for a fingertip; in front of its middle is ",
                                    front ? front->Path() : "the edge of the screen"));
}

// Only what is no clip scrolls the scene, so each drag looks for a free spot.
void SceneSolver::ScrollTo(const Node& node) {
    const ScrollView* view = scene->GetNode().Get<ScrollView>();
    for (int drags = 0; view && view->IsEnabled() && drags < maxScrolls; ++drags) {
        const Rect area = Comfortable(*scene);
        const Vec2 target = Pilot::MiddlePixel(node);
        if (area.Contains(target))
            return;
        const Vec2 reach = area.Size() / 2;
        const Vec2 way{std::clamp(area.Center().x - target.x, -reach.x, reach.x),
                       std::clamp(area.Center().y - target.y, -reach.y, reach.y)};
        std::optional<Vec2> from;
        for (int spot = 0; spot < 100 && !from; ++spot) {
            const Vec2 pixel = area.min + area.Size() * Vec2{(spot % 10 + 0.5f) / 10, (spot / 10 + 0.5f) / 10};
            const Node* front = FrontAt(pixel);
            if (front && front->IsWithin(scene->GetNode()) && !front->Get<ZuTrigger>() && area.Contains(pixel + way))
                from = pixel;
        }
        if (!from)
            return;
        Feed(Pilot::FingerDown, *from);
        Glide(*from, *from + way, glideFrames);
        pilot.Wait(0.25);
        Feed(Pilot::FingerUp, *from + way);
        pilot.Wait(0.5);
        if ((Pilot::MiddlePixel(node) - target).Length() < Pixels(edgeUnits) / 4)
            return;
    }
}

void SceneSolver::Glide(Vec2 from, Vec2 to, int frames, int fingers) {
    pilot.Frames();
    for (int frame = 1; frame <= frames; ++frame) {
        Feed(Pilot::FingerTo, Lerp(from, to, float(frame) / frames), fingers);
        if (frame < frames)
            pilot.Frames();
    }
}

// Picks the clip up and steers it over the other one. The finger stays down, at the pixel that it gives.
Vec2 SceneSolver::Carry(const Step& step) {
    Vec2 finger = Reach(step.clip);
    const auto target = [&] { return Pilot::MiddlePixel(Clip(step.other).GetNode()); };
    const auto moveTo = [&](Vec2 pixel, int frames) {
        pixel = Pilot::OnScreen(pixel);
        Glide(std::exchange(finger, pixel), pixel, frames);
        pilot.Frames(2);
    };
    Feed(Pilot::FingerDown, finger);
    moveTo(finger + Vec2{0, Pixels(strokeUnits)}, 2);

    // Held at the edge, a clip scrolls the scene.
    if (const ScrollView* view = scene->GetNode().Get<ScrollView>(); view && view->IsEnabled()) {
        const Rect screen = Rect{{}, Screen::I().pixelSize}.Shrunk({1, 1, 1, 1});
        const Rect area = Comfortable(*scene);
        const auto towards = [](float at, float low, float high, float lowest, float highest) {
            return at < low ? lowest : at > high ? highest : (low + high) / 2;
        };
        for (int push = 0; push < maxPushes && !area.Contains(target()); ++push) {
            const Vec2 before = target();
            const auto stands = [&] { return (target() - before).Length() < 1; };
            const float x = towards(before.x, area.min.x, area.max.x, screen.min.x, screen.max.x);
            const float y = towards(before.y, area.min.y, area.max.y, screen.min.y, screen.max.y);
            moveTo({x, y}, 2);
            if (stands()) // at the end of one way, try the other
                moveTo({area.Center().x, y}, 2);
            if (stands())
                break;
        }
    }
    moveTo(target(), glideFrames);
    // A dragged clip hangs above the finger; one that is not picked up stays where it is.
    const Vec2 off = target() - Pilot::MiddlePixel(Clip(step.clip).GetNode());
    if (off.Length() < Pixels(4 * edgeUnits))
        moveTo(finger + off, 2);
    return finger;
}

void SceneSolver::Tap(const Step& step) {
    // What counts taps would count each click of a double click.
    const Pilot::Taps usual = pilot.taps;
    if (step.times > 1 && usual == Pilot::Taps::Double)
        pilot.taps = Pilot::Taps::Slow;
    for (int tap = 0; tap < step.times; ++tap) {
        if (tap > 0 && step.gesture == "tap")
            Settle();
        pilot.TapAt(Reach(step.clip));
    }
    pilot.taps = usual;
}

void SceneSolver::Drag(const Step& step) {
    Vec2 finger;
    if (step.other != 0) {
        finger = Carry(step);
    } else {
        const Vec2 from = Reach(step.clip);
        const Vec2 way = scene->GetNode().World().Vector({step.x, -step.y});
        finger = from + Screen::I().ToPixel(way) - Screen::I().ToPixel({});
        Feed(Pilot::FingerDown, from, step.fingers);
        Glide(from, finger, 2 * glideFrames, step.fingers);
        pilot.Frames(2);
    }
    Feed(Pilot::FingerUp, finger, step.fingers);
    pilot.Frames();
}

// Aslant, so that it passes for strokes either way.
void SceneSolver::Rub(const Step& step) {
    const Vec2 middle = step.other != 0 ? Carry(step) : Reach(step.clip);
    if (step.other == 0)
        Feed(Pilot::FingerDown, middle);
    Vec2 finger = middle;
    for (int stroke = 0; stroke < step.times; ++stroke) {
        const Vec2 end = middle + Vec2{1, 0.6f} * Pixels(stroke % 2 ? -strokeUnits : strokeUnits);
        Glide(std::exchange(finger, end), end, strokeFrames);
    }
    pilot.Frames(2);
    Feed(Pilot::FingerUp, finger);
    pilot.Frames();
}

void SceneSolver::Hold(const Step& step) {
    constexpr double spare = 0.1;
    const Vec2 first = Reach(step.clip);
    const std::optional<Vec2> second = step.other != 0 ? std::optional(Reach(step.other)) : std::nullopt;
    Feed(Pilot::FingerDown, first, step.fingers);
    if (second)
        Pilot::FingerDown(*second, 1);
    pilot.Frames();
    Feed(Pilot::FingerTo, first + Pilot::slipPixels, step.fingers);
    pilot.Wait(step.seconds + spare);
    if (second)
        Pilot::FingerUp(*second, 1);
    Feed(Pilot::FingerUp, first + Pilot::slipPixels, step.fingers);
    pilot.Frames();
}

void SceneSolver::Circle(const Step& step) {
    constexpr float degreesPerFrame = 10;
    Reach(step.clip);
    const Node& node = Clip(step.clip).GetNode();
    const Vec2 centre = Screen::I().ToPixel(node.WorldPosition());
    Vec2 finger = PixelOf(node, {0.8f, 0.7f});
    const Vec2 arm = finger - centre;
    Feed(Pilot::FingerDown, finger);
    const int frames = static_cast<int>(std::ceil(std::abs(step.amount) / degreesPerFrame));
    for (int frame = 0; frame <= frames; ++frame) {
        const float angle = -Radians(step.amount) * frame / std::max(frames, 1);
        finger = centre + arm * std::cos(angle) + Vec2{-arm.y, arm.x} * std::sin(angle);
        Feed(Pilot::FingerTo, finger);
        pilot.Frames();
    }
    Feed(Pilot::FingerUp, finger);
    pilot.Frames();
}

void SceneSolver::Pinch(const Step& step) {
    Reach(step.clip);
    pilot.Pinch(Clip(step.clip).GetNode(), step.amount);
}

void SceneSolver::Draw(const Step& step) {
    Vec2 finger = Pilot::MiddlePixel(Clip(step.through.at(0)).GetNode());
    Feed(Pilot::FingerDown, finger);
    for (const int id : step.through) {
        const Vec2 point = Pilot::MiddlePixel(Clip(id).GetNode());
        Glide(std::exchange(finger, point), point, glideFrames);
    }
    pilot.Frames(2);
    Feed(Pilot::FingerUp, finger);
    pilot.Frames();
}

} // namespace vistrel::scenes
