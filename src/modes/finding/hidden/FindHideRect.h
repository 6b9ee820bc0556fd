#pragma once

#include "modes/level/lists/ChapterItemData.h"
#include "modes/level/lists/LevelItemData.h"
#include "modes/level/lists/LevelListRect.h"
#include "shell/menu/panels/LevelGrid.h"

#include <map>
#include <memory>
#include <vector>

namespace vistrel {

// The panel of the find-hidden mode: banners for the daily and the special chapter, and a card for each other one.
// Scripts find them as "FindHideRect/Chapter_3".
class FindHideRect : public LevelListRect {
public:
    FindHideRect();

    void Show(Action onComplete) override;
    void MoveToFirstUnlockItem() override {}

private:
    std::vector<LevelItemData> ReadInfo() override;
    std::vector<LevelGrid::Cell> MakeCells() override;

    std::map<int, std::shared_ptr<ChapterItemData>> chapterItemDatas; // by chapter id
};

} // namespace vistrel
