#pragma once

#include "engine/data/Record.h"
#include "engine/scene/Node.h"

namespace vistrel {

struct Anchors {
    Vec2 min{0.5f, 0.5f};
    Vec2 max{0.5f, 0.5f};
};

// Takes a pair of points, or a name such as "top-left".
bool ReadJson(const Json& json, Anchors& anchors);

// Where a template puts a node: along a stretched axis the inset says so, along the other its size and position do.
struct NodePlace {
    Anchors anchor;
    std::optional<Vec2> pivot;
    Vec2 pos;
    Vec2 size{100, 100};
    Insets inset;
    Vec2 scale{1, 1};
    float rotation = 0;
    float zoom = 1; // draws what is in the node that much larger, in the same room

    static NodePlace Of(const Node& node);
    void Put(Node& node) const;

    template <class F> friend void Describe(F& f, NodePlace& r) {
        f("anchor", r.anchor);
        f("pivot", r.pivot);
        f("pos", r.pos);
        f("size", r.size);
        f("inset", r.inset);
        f("scale", r.scale);
        f("rotation", r.rotation);
        f("zoom", r.zoom);
    }
};

// Where its node goes in a wide window, instead of its own place. In a template it takes the same keys as a node.
class WidePlace : public Component {
public:
    // The canvas calls it when the window has become wide or upright, before anything else of that frame.
    void Follow();

    void Wake() override {
        if (!isWide)
            upright = NodePlace::Of(GetNode());
    }
    void OnEnable() override { Follow(); }

    template <class F> friend void Describe(F& f, WidePlace& r) {
        Describe(f, r.wide);
        // The copy of a node that stands in its wide place has to know the other one.
        if constexpr (!std::same_as<F, detail::FieldReader>) {
            f("upright", r.upright);
            f("isWide", r.isWide);
        }
    }

private:
    NodePlace wide;
    NodePlace upright;
    bool isWide = false;
};

} // namespace vistrel
