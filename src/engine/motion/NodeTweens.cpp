/*
 * Builds the tweens that move, scale, turn and shake a node. Plain values go through To with a
 * getter and a setter of Node. The others hand Tweens::Add a function that runs when the tween is
 * first shown, reads where the node stands and returns the function that sets it for a given t.
 * The node is captured by reference and is also the owner, which Track checks before it applies a
 * value.
 */
#include "engine/base/Random.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel::tween {
namespace {

using Getter = Vec2 (Node::*)() const;
using Setter = void (Node::*)(Vec2);

Tween Both(Node& node, Getter get, Setter set, Vec2 to, float seconds) {
    return To(
        node, [&node, get] { return (node.*get)(); }, [&node, set](Vec2 value) { (node.*set)(value); }, to, seconds);
}

Tween OneAxis(Node& node, Getter get, Setter set, float Vec2::* axis, float to, float seconds) {
    // Reads both axes afresh at each step and changes one, so MoveX and MoveY can run on a node
    // side by side.
    const auto setAxis = [=, &node](float value) {
        Vec2 both = (node.*get)();
        both.*axis = value;
        (node.*set)(both);
    };
    return To(node, [=, &node] { return (node.*get)().*axis; }, setAxis, to, seconds);
}

// Offsets that swing to and fro about zero, at even times.
std::function<Vec2(float)> Swings(float seconds, ShakeStyle style, float firstDirection) {
    // At least two swings, so that there is an offset between the resting ones at both ends. A
    // vibrato of 10 over 0.5 s gives 5 swings, and a fading strength of 10 gives 10, 8, 6 and 4
    // before the final 0.
    const int count = std::clamp(static_cast<int>(style.vibrato * seconds), 2, 1000);
    std::vector<Vec2> offsets(count + 1);
    float direction = firstDirection;
    for (int i = 1; i < count; ++i) {
        const float strength = style.strength * (style.fadeOut ? 1 - float(i - 1) / count : 1);
        offsets[i] = Vec2{std::cos(Radians(direction)), std::sin(Radians(direction))} * strength;
        direction += 180 + Random::Range(-style.randomness, style.randomness);
    }
    return [offsets, count](float t) {
        const float at = Clamp01(t) * count;
        // At t = 1 the last swing is kept, as swing + 1 would otherwise lie past the end.
        const int swing = std::min(static_cast<int>(at), count - 1);
        return Lerp(offsets[swing], offsets[swing + 1], Evaluate(Ease::OutQuad, at - swing));
    };
}

} // namespace

Tween Move(Node& node, Vec2 position, float seconds) {
    return Both(node, &Node::Position, &Node::SetPosition, position, seconds);
}

Tween MoveX(Node& node, float x, float seconds) {
    return OneAxis(node, &Node::Position, &Node::SetPosition, &Vec2::x, x, seconds);
}

Tween MoveY(Node& node, float y, float seconds) {
    return OneAxis(node, &Node::Position, &Node::SetPosition, &Vec2::y, y, seconds);
}

Tween MoveLocal(Node& node, Vec2 position, float seconds) {
    return Both(node, &Node::LocalPosition, &Node::SetLocalPosition, position, seconds);
}

Tween MoveWorld(Node& node, Vec2 position, float seconds) {
    return Both(node, &Node::WorldPosition, &Node::SetWorldPosition, position, seconds);
}

Tween Scale(Node& node, Vec2 scale, float seconds) {
    return Both(node, &Node::Scale, &Node::SetScale, scale, seconds);
}

Tween Scale(Node& node, float scale, float seconds) {
    return Scale(node, Vec2{scale, scale}, seconds);
}

Tween ScaleY(Node& node, float scale, float seconds) {
    return OneAxis(node, &Node::Scale, &Node::SetScale, &Vec2::y, scale, seconds);
}

Tween Rotate(Node& node, Vec3 euler, float seconds) {
    return Tweens::I().Add(node, seconds, [&node, euler] {
        const Vec3 from = node.Euler();
        const Vec3 turn{DeltaDegrees(from.x, euler.x), DeltaDegrees(from.y, euler.y), DeltaDegrees(from.z, euler.z)};
        return [&node, from, turn](float t) { node.SetEuler(from + turn * t); };
    });
}

Tween Rotate(Node& node, float degrees, float seconds) {
    // x and y are taken when the tween is made, not when it begins.
    return Rotate(node, Vec3{node.Euler().x, node.Euler().y, degrees}, seconds);
}

Tween Spin(Node& node, float degrees, float seconds) {
    return Tweens::I().Add(node, seconds, [&node, degrees] {
        // Adds the degrees as they are, so 720 turns twice around, and incremental loops, which
        // pass t above 1, turn on from there.
        return [&node, degrees, from = node.Rotation()](float t) { node.SetRotation(from + degrees * t); };
    });
}

Tween FollowPath(Node& node, std::vector<Vec2> waypoints, float seconds, PathType type, bool closed,
                 std::function<void(int)> onWaypoint) {
    return Tweens::I().Add(node, seconds, [=, &node] {
        std::vector<Vec2> points = waypoints;
        const bool startsElsewhere = points.empty() || points.front() != node.LocalPosition();
        if (startsElsewhere)
            points.insert(points.begin(), node.LocalPosition());
        const Path path(std::move(points), type, closed);
        return [=, &node, told = 0](float t) mutable {
            node.SetLocalPosition(path.At(t));
            // A path that starts on the first waypoint has reached it at t = 0, hence the extra
            // one. The cap is for closed paths, which count the return to the start as well.
            const int reached = std::min<int>(path.WaypointsReached(t) + !startsElsewhere, waypoints.size());
            // Going back lowers told, so a waypoint is reported again when it is next passed.
            for (told = std::min(told, reached); told < reached;)
                Invoke(onWaypoint, told++);
        };
    });
}

Tween Shake(Node& node, float seconds, ShakeStyle style) {
    const auto begin = [=, &node] {
        return [&node, from = node.Position(), offset = Swings(seconds, style, Random::Range(0.f, 360.f))](float t) {
            node.SetPosition(from + offset(t));
        };
    };
    // Swings eases each swing by itself; the default OutQuad on top would crowd the swings towards
    // the beginning.
    return Tweens::I().Add(node, seconds, begin).SetEase(Ease::Linear);
}

Tween ShakeRotation(Node& node, float seconds, ShakeStyle style) {
    // Without randomness the direction alternates between 0 and 180 degrees, so x alone carries
    // the swing, with a changing sign.
    style.randomness = 0;
    const auto begin = [=, &node] {
        return [&node, from = node.Rotation(), offset = Swings(seconds, style, 0)](float t) {
            node.SetRotation(from + offset(t).x);
        };
    };
    return Tweens::I().Add(node, seconds, begin).SetEase(Ease::Linear);
}

} // namespace vistrel::tween
