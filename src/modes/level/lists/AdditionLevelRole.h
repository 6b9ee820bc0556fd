#pragma once

namespace vistrel {

// The card of a limited-time level in the decode panel. The panel shows three of them once the game has the template
// "AdditionLevelItem", with a component in this role on its root.
class IAdditionLevelItem {
public:
    // `index` counts these cards from 0.
    virtual void Show(int index) = 0;
    // Whether its level is unlocked and passed.
    virtual bool IsPassed() const = 0;

protected:
    ~IAdditionLevelItem() = default;
};

} // namespace vistrel
