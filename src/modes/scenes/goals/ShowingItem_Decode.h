#pragma once

#include "modes/level/views/ShowingItem.h"

namespace vistrel::scenes {

class ZuTrigger;

// A goal's entry in the bar: its picture in a frame that tells a curio or a mystery from an ordinary thing.
class ShowingItem_Decode : public ShowingItem {
public:
    std::string assetName; // the goal's clip name
    int index = 0;         // its place in the bar, from 1
    bool forbid = false;

    // Without a display sprite it shows the goal's own.
    void LoadGoal(const ZuTrigger& goal, SpritePtr displaySprite);
    // The mark of a goal that cannot be had as the scene stands.
    void Forbid(bool value);

    void Wake() override;

    // Spares: nothing in the game calls these.
    SpritePtr GetShowingSprite() const { return GetSprite(); }

private:
    void ShowCompleted(bool value) override;

    Node* errorImg = nullptr;
    int level = 0; // above 0, a curio
    bool unkownItem = false;
    SpritePtr originSprite;
};

} // namespace vistrel::scenes
