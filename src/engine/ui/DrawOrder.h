#pragma once

#include "engine/base/Single.h"
#include "engine/draw/Camera.h"

#include <span>

namespace vistrel {

class DrawList;
class Graphic;

// The scene's graphics from back to front: by camera, then by sorting order, then as they stand in the tree. Drawing
// and taps both go by it, so what is seen in front is hit first.
class DrawOrder : public Single<DrawOrder> {
public:
    struct Hit {
        Node* node;
        Camera* camera; // none: the interface's
    };

    void Draw(DrawList& list);
    // Front first. `everything` also finds the graphics that are seen but take no taps.
    std::vector<Hit> RayCast(Vec2 screenPixel, bool everything = false);

private:
    static constexpr int none = -1;

    // What a node passes on to those below it.
    struct Setting {
        Camera* camera = nullptr;
        float alpha = 1;
        int sortingOrder = 0;
        int clip = none;
        int mask = none;
        bool inCanvas = false;
        bool blocksTaps = true;
    };
    struct Entry {
        Graphic* graphic;
        Setting setting;
    };
    struct Mask {
        Graphic* shape;
        int clip;
        int outer;
    };

    void Collect();
    void Visit(const Node& node, Setting setting);
    void Add(Graphic& graphic, Setting setting, bool seen);
    void Narrow(Setting& setting, const Rect& worldClip);
    void DrawRun(std::span<const Entry> run, DrawList& list) const;
    void CutLayer(int mask, const Affine& worldToPixel, DrawList& list) const;
    void SetClip(int clip, const Affine& worldToPixel, DrawList& list) const;
    bool IsHit(const Entry& entry, Vec2 screenPixel, bool everything) const;

    std::vector<Entry> entries;
    std::vector<Rect> clips; // in world units
    std::vector<Mask> masks;
};

} // namespace vistrel
