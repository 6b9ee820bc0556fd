#pragma once

#include "engine/scene/Component.h"

#include <string_view>

namespace vistrel {

class CanvasGroup;
class ItemBase;
class Node;

// A ring around a target, which it follows. Rings are pooled as the children of one node in front of the picture.
class TargetRing : public Component {
public:
    // What few callers need.
    struct Options {
        float delay = 0;    // before it grows
        Action onComplete;  // when it has gone
        Ref<Node> parent;   // the target stands under this node until the ring hides
        Ref<Node> followTf; // followed in place of the target
    };

    // Grows and fades, and is then free again.
    void Hide();

    void Wake() override;
    void LateUpdate() override;

protected:
    // A free child of the pool, or a new one from the template.
    static Node& Take(Node& pool, std::string_view templateName);
    // Shows it at scale 0.
    void Surround(ItemBase& item, const Options& options);

private:
    CanvasGroup* group = nullptr;
    Ref<ItemBase> target;
    Ref<Node> oldParent;
    Ref<Node> m_FollowTf;
    Action onComplete;
};

// Pops up around what has just been found, and goes by itself.
class FindItem : public TargetRing {
public:
    static void Show(Node& pool, ItemBase& item);
    // Without `findColor` the ring is white, as for a bomb.
    static void Show(Node& pool, ItemBase& item, bool findColor, const Options& options);
};

// Stays around what the scanner has revealed, until it is hidden.
class FindScanItem : public TargetRing {
public:
    static FindScanItem& Show(Node& pool, ItemBase& item, float scale);
    static FindScanItem& Show(Node& pool, ItemBase& item, float scale, const Options& options);
};

} // namespace vistrel
