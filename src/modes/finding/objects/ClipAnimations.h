#pragma once

#include "core/content/FindObjConfig.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

// One looping animation of a clip in a find-objects picture: it moves, turns, grows, changes colour, runs through
// frames or follows a path. Its node has an Image.
class BaseAnimation : public Component {
public:
    enum Type { Move, Rotate, Scale, Colour, Frames, Path };

    // Gives the node the record's start value. Null for a record of an unknown type.
    static BaseAnimation* Add(Node& node, const ClipAnimation& record, std::span<const SpritePtr> sprites);

    bool onPlayMode = false;

    void PlayAnimation();

    // For authoring: takes the node as it is now for its end, or forgets its way points or frames.
    virtual void RestartValue();

    // Spares: nothing in the game calls these.

    // Back to how it was when it began to play.
    void StopAnimation();
    // For authoring: its record. While it stands still, its start is how the node is now.
    ClipAnimation GetClipAnimation() const;

protected:
    virtual void ApplyStartValue() {}
    // Returns what puts it back, or nothing when it cannot play.
    virtual Action Begin() = 0;
    float Duration() const;
    // For ever, with the record's ease, delays and kind of loop.
    void Loop(const Tween& pass);

    ClipAnimation record;

private:
    Tween seq;
    Action restore;
};

// A description's lists of numbers. One that is too short counts as absent.
template <class Number> std::optional<Vec3> ToVec3(const std::vector<Number>& n) {
    return n.size() < 3 ? std::nullopt : std::optional(Vec3{float(n[0]), float(n[1]), float(n[2])});
}

template <class Number> std::optional<Vec2> ToVec2(const std::vector<Number>& n) {
    return n.size() < 2 ? std::nullopt : std::optional(Vec2{float(n[0]), float(n[1])});
}

template <class Number> std::optional<Color> ToColor(const std::vector<Number>& n) {
    return n.size() < 4 ? std::nullopt : std::optional(Color{float(n[0]), float(n[1]), float(n[2]), float(n[3])});
}

} // namespace vistrel
