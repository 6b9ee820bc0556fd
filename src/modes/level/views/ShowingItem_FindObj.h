#pragma once

#include "engine/base/Signal.h"
#include "modes/level/views/ShowingItem.h"

namespace vistrel {

class Button;
class Label;

// An entry that also names its thing, and can be tapped for a hint.
class ShowingItem_FindObj : public ShowingItem {
public:
    // While it is open.
    Signal<> onTap;

    void LoadSprite(int clipId, SpritePtr sprite) override;
    void RefreshText();

    void Wake() override;

private:
    void ShowCompleted(bool value) override;

    Label* m_Name = nullptr;
    Button* m_TipBtn = nullptr;
};

} // namespace vistrel
