#pragma once

#include "modes/level/lists/LevelItemData.h"
#include "modes/level/lists/LevelListRect.h"
#include "shell/menu/panels/LevelGrid.h"

#include <vector>

namespace vistrel {

struct IncentiveVideoMessage;

// The panel of the decode mode: its levels under their chapters' titles, three limited-time levels among them, and at
// the end the card that asks for more levels and the one for the host's other games.
class DecodeRect : public LevelListRect {
public:
    DecodeRect();

    void MoveToTargetSite(int levelID, Action onComplete) override;
    void MoveToTargetAdditionLevel(int index, Action onComplete) override;
    void MoveToFirstLimitLevelItem() override;
    Button* GetFirstPlayBtn() const override;

    void Wake() override;

private:
    std::vector<LevelItemData> ReadInfo() override;
    std::vector<LevelGrid::Cell> MakeCells() override;
    void ScrollOnShow() override;
    std::vector<const LevelItemData*> ListedLevels() const;
    void InsertChapterTitles(std::vector<LevelGrid::Cell>& cells) const;
    void OnVideoGranted(const IncentiveVideoMessage& video);

    std::vector<Node*> additionLevelItems;
    Node* moreGameItem = nullptr;
};

} // namespace vistrel
