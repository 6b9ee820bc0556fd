#pragma once

#include "modes/level/lists/LevelItemData.h"
#include "modes/level/lists/LevelListRect.h"
#include "shell/menu/panels/LevelGrid.h"

#include <vector>

namespace vistrel {

class HouseAdCards;

// The panel of the find-objects mode: a card for each level, with house ads among the leading free ones.
class FindObjRect : public LevelListRect {
public:
    FindObjRect();

    void Hide() override;
    void Wake() override;

private:
    std::vector<LevelItemData> ReadInfo() override;
    std::vector<LevelGrid::Cell> MakeCells() override;
    void SetBlockADItems() override;
    void ScrollOnShow() override;

    HouseAdCards* adCards = nullptr;
    bool hasNewLevel = false; // the new levels have been pointed out in this run
};

} // namespace vistrel
