#pragma once

#include "engine/base/Single.h"
#include "engine/scene/Node.h"

namespace vistrel {

enum class Axis { Horizontal, Vertical };

// A component that sizes its node or places its children, late in each frame. All widths are settled before any
// height, since text grows taller as it gets narrower; and children before their parents.
class LayoutController : public Component {
public:
    virtual void LayOut(Axis axis) = 0;

    void OnEnable() override;
};

class Layouts : public Single<Layouts> {
public:
    // For those who need the result before the frame ends.
    static void RebuildNow(Node& node);

    // For the engine.
    void Step();

private:
    friend class LayoutController;
    static void Run(std::vector<LayoutController*> controllers);

    std::vector<Ref<LayoutController>> controllers;
};

// Gives its node the size that the graphic on it would like, such as a label's text.
class SizeFitter : public LayoutController {
public:
    bool width = false;
    bool height = false;
    Vec2 maxSize{1e6f, 1e6f};

    void LayOut(Axis axis) override;

    template <class F> friend void Describe(F& f, SizeFitter& r) {
        f("width", r.width);
        f("height", r.height);
        f("maxSize", r.maxSize);
    }
};

// Makes its node as high as one of its children and a margin: a panel around a column that closes up.
class HeightFitter : public LayoutController {
public:
    std::string child;
    float margin = 0;

    void LayOut(Axis axis) override;

    template <class F> friend void Describe(F& f, HeightFitter& r) {
        f("child", r.child);
        f("margin", r.margin);
    }
};

// Places the active children of its node. It moves them only when their places have changed, so that tweens may move
// them meanwhile.
class LayoutGroup : public LayoutController {
public:
    Insets padding;
    Vec2 align{0.5f, 0.5f}; // where the children go in the room that is left: (0, 1) is top left
    bool fit = false;       // the node takes the length of its children

    void LayOut(Axis axis) override;

    template <class F> friend void Describe(F& f, LayoutGroup& r) {
        f("padding", r.padding);
        f("align", r.align);
        f("fit", r.fit);
    }

protected:
    // Along one axis: where each child begins, counted from the left or from the top, and how long they are together.
    struct Arrangement {
        std::vector<float> starts;
        float length = 0;
    };

    virtual Arrangement Arrange(const std::vector<Node*>& children, Axis axis) = 0;
    virtual Axis GrowingAxis() const = 0;

private:
    struct Applied {
        std::vector<std::pair<Node*, float>> places;
        float ownLength = 0;

        bool operator==(const Applied&) const = default;
    };

    Applied applied[2];
};

// A row from the left, or a column from the top. A child that stretches across it keeps doing so.
class LinearLayout : public LayoutGroup {
public:
    float spacing = 0;

    template <class F> friend void Describe(F& f, LinearLayout& r) {
        Describe(f, static_cast<LayoutGroup&>(r));
        f("spacing", r.spacing);
    }

private:
    Arrangement Arrange(const std::vector<Node*>& children, Axis axis) override;
};

class HorizontalLayout : public LinearLayout {
    Axis GrowingAxis() const override { return Axis::Horizontal; }
};

class VerticalLayout : public LinearLayout {
    Axis GrowingAxis() const override { return Axis::Vertical; }
};

// Cells of one size, row by row from the top.
class GridLayout : public LayoutGroup {
public:
    Vec2 cellSize{100, 100};
    Vec2 spacing;
    int columns = 0; // 0: as many as there is room for
    bool centersLastRow = false;

    template <class F> friend void Describe(F& f, GridLayout& r) {
        Describe(f, static_cast<LayoutGroup&>(r));
        f("cellSize", r.cellSize);
        f("spacing", r.spacing);
        f("columns", r.columns);
        f("centersLastRow", r.centersLastRow);
    }

private:
    Arrangement Arrange(const std::vector<Node*>& children, Axis axis) override;
    Axis GrowingAxis() const override { return Axis::Vertical; }
};

} // namespace vistrel
