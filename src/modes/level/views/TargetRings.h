#pragma once

#include "engine/scene/Component.h"

namespace vistrel {

class CanvasGroup;
class ItemBase;

// A ring around a target, which it follows. Rings are pooled as the children of one node in front of the picture.
class TargetRing : public Component {
public:
    // Grows and fades, and is then free again.
    void Hide();

    void Wake() override;
    void LateUpdate() override;

protected:
    // A free child of the pool, or a new one from the template.
    static Node& Take(Node& pool, std::string_view templateName);
    // Shows it at scale 0.
    void Surround(ItemBase& item);

private:
    CanvasGroup* group = nullptr;
    Ref<ItemBase> target;
};

// Pops up around what has just been found, and goes by itself.
class FindItem : public TargetRing {
public:
    static void Show(Node& pool, ItemBase& item);
};

// Stays around what the scanner has revealed, until it is hidden.
class FindScanItem : public TargetRing {
public:
    static FindScanItem& Show(Node& pool, ItemBase& item, float scale);
    // Pops up anew.
    void Spring();

private:
    float fullScale = 1;
};

} // namespace vistrel
