#pragma once

#include "modes/level/lists/LevelCard.h"
#include "modes/level/lists/LevelItemData.h"
#include "modes/level/lists/LevelListRect.h"
#include "shell/menu/panels/LevelGrid.h"

#include <string>
#include <vector>

namespace vistrel {

class HouseAdCards;

// The card of a level of differences.
class DifferentItem : public PackageLevelCard {
private:
    // Its unlock window takes no magnifier.
    Action UnlockAction() const override { return {}; }
    std::string PackageName() const override;
    std::string PackageLabel() const override;
    void RefreshDisplay() override;
};

// The panel of the differences mode: a card for each level that needs no video, with house ads among them.
class DifferentRect : public LevelListRect {
public:
    DifferentRect();

    void Wake() override;

private:
    std::vector<LevelItemData> ReadInfo() override;
    std::vector<LevelGrid::Cell> MakeCells() override;
    void SetBlockADItems() override;

    HouseAdCards* adCards = nullptr;
    HouseAdCards* adSection = nullptr; // after the levels; only the host fills it
};

} // namespace vistrel
