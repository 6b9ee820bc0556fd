#pragma once

#include "engine/motion/Ease.h"
#include "engine/motion/Routine.h"

namespace vistrel {

class Node;
struct Track;

// Level files store these numbers.
enum class LoopType { Restart, Yoyo, Incremental };
constexpr int Forever = -1;

// Names a running change of some value, or a sequence of them. It plays by itself from the next tween step on, takes
// its start value when it begins, and ends with its owner, without completing. Dropping the handle does not stop it;
// an empty or ended handle ignores every call. A callback that captures anything but the owner, or what holds the
// owner, needs EndsWith.
class Tween {
public:
    Tween() = default;

    Tween SetEase(Ease ease) const;
    Tween SetEase(Curve curve) const;
    // Once, before the first loop.
    Tween SetDelay(float seconds) const;
    Tween SetLoops(int count, LoopType type = LoopType::Restart) const;
    // Goes on while the game's time stands still.
    Tween SetUnscaled() const;
    Tween EndsWith(Owner secondOwner) const;
    Tween OnUpdate(Action action) const;
    Tween OnComplete(Action action) const;

    // For a sequence, which takes the other tween over. An endless one plays once in there.
    Tween Append(const Tween& other) const;
    // Beside the one added last.
    Tween Join(const Tween& other) const;
    Tween Insert(float atSeconds, const Tween& other) const;
    Tween Wait(float seconds) const;
    Tween Call(Action action) const;

    bool IsActive() const;
    void Pause() const;
    void Resume() const;
    // Stops where it is, without its completion.
    void Kill() const;
    // Jumps to its end and completes at once. An endless one is killed.
    void Complete() const;

    WaitUntil operator co_await() const {
        return WaitUntil([this] { return !IsActive(); });
    }

private:
    friend class Tweens;
    template <class F> Tween Change(F change) const;

    std::weak_ptr<Track> track;
};

// Runs all tweens.
class Tweens : public Single<Tweens> {
public:
    // Gets the eased progress: 0 at the start, 1 at the end, beyond them in overshoots and incremental loops.
    using Apply = std::function<void(float)>;

    // `begin` runs when the tween starts to play, reads the start value and gives the step. None: a sequence.
    Tween Add(Owner owner, float seconds, std::function<Apply()> begin);
    void KillAll(const Owner& owner);

    // For the engine.
    void Step();
    void Clear();

private:
    std::vector<std::shared_ptr<Track>> tracks;
};
extern template class Single<Tweens>;

namespace tween {

Tween Sequence(Owner owner);
Tween Delay(Owner owner, float seconds, Action action);
Tween Value(Owner owner, float from, float to, float seconds, std::function<void(float)> set);

// From whatever `get` gives when the tween begins.
template <class T, class Get, class Set> Tween To(Owner owner, Get get, Set set, T to, float seconds) {
    return Tweens::I().Add(std::move(owner), seconds, [=]() -> Tweens::Apply {
        return [=, from = T(get())](float t) { set(Lerp(from, to, t)); };
    });
}

// These are owned by their node. Colours, fades and fills are with their graphics.
Tween Move(Node& node, Vec2 position, float seconds);
Tween MoveX(Node& node, float x, float seconds);
Tween MoveY(Node& node, float y, float seconds);
Tween MoveLocal(Node& node, Vec2 position, float seconds);
Tween MoveWorld(Node& node, Vec2 position, float seconds);
Tween Scale(Node& node, Vec2 scale, float seconds);
Tween Scale(Node& node, float scale, float seconds);
Tween ScaleY(Node& node, float scale, float seconds);
// The short way.
Tween Rotate(Node& node, Vec3 euler, float seconds);
Tween Rotate(Node& node, float degrees, float seconds);
// By that much, full turns included.
Tween Spin(Node& node, float degrees, float seconds);
// From its local position through the waypoints; `onWaypoint` gets the index of each one reached.
Tween FollowPath(Node& node, std::vector<Vec2> waypoints, float seconds, PathType type, bool closed = false,
                 std::function<void(int)> onWaypoint = {});

struct ShakeStyle {
    float strength = 20;   // units or degrees
    int vibrato = 10;      // swings a second
    float randomness = 90; // how many degrees a swing may stray from straight back
    bool fadeOut = true;
};
// Both end where they began.
Tween Shake(Node& node, float seconds, ShakeStyle style = {});
Tween ShakeRotation(Node& node, float seconds, ShakeStyle style = {});

inline void KillAll(const Owner& owner) {
    Tweens::I().KillAll(owner);
}

} // namespace tween

} // namespace vistrel
