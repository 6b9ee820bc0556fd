#pragma once

#include "modes/level/lists/LevelCard.h"
#include "modes/level/lists/LevelListRect.h"

namespace vistrel {

// The panel of the fix game. It lists every level.
class FixGameRect : public LevelListRect {
public:
    FixGameRect();

private:
    std::vector<LevelItemData> ReadInfo() override;
    std::vector<LevelGrid::Cell> MakeCells() override;
    void ScrollOnShow() override;
};

// The card of a fix-game level. A locked one is opened by the level before it, or by its video button.
class FixGameItem : public LevelCard {
public:
    void Wake() override;

private:
    void RefreshDisplay() override;
    void PlayButtonOnClick() override;
    void ADGetBtnOnClick();

    Button* m_ADGetBtn = nullptr;
};

} // namespace vistrel
