#pragma once

#include "engine/draw/Camera.h"

namespace vistrel {

// The top of an interface: it keeps its node as large as the screen, in design units, in the middle of the world.
// Inside another canvas it leaves its node alone, and only lifts what is below it to its own sorting order.
class Canvas : public Component {
public:
    Canvas() : Component(Role::Canvas) {}

    int sortingOrder = 0; // higher is in front
    // When set, the canvas fills this camera's view and is drawn in its turn.
    Ref<Camera> camera;

    // A new node under the scene's root.
    static Canvas& Create(std::string name = "Canvas", int sortingOrder = 0);

    void OnEnable() override { Fit(); }
    void Update() override { Fit(); }
    void LateUpdate() override { Fit(); }

    template <class F> friend void Describe(F& f, Canvas& r) { f("sortingOrder", r.sortingOrder); }

private:
    void Fit();

    bool isWide = false;
};

// Keeps its node, whose parent fills the screen, clear of notches and rounded corners.
class SafeArea : public Component {
public:
    bool top = true;
    bool bottom = true;

    void OnEnable() override { Update(); }
    void Update() override;

    template <class F> friend void Describe(F& f, SafeArea& r) {
        f("top", r.top);
        f("bottom", r.bottom);
    }
};

} // namespace vistrel
