#pragma once

#include "modes/maps/search/SearchList.h"

namespace vistrel::maps {

class BWMapListCell : public SearchListCell {
public:
    // `lastLevelKey` is the id of the map before it; empty for the first.
    void SetData(std::string mapid, std::string lastLevelKey);
    void Refresh();
    void OnClick() override;

    // Spares: nothing in the game calls these.

    // Its lock springs open.
    Routine UnlockAnimate();

private:
    bool IsUnlock() const;

    std::string id;
    std::string LastLevelKey;
};

// The black-and-white maps with their counts, and a place for those to come.
class BWMapList : public SearchList {
public:
    void Init() override;
    void Refresh_MapList() override;

private:
    BWMapListCell& AddCell(std::string name);

    std::vector<BWMapListCell*> CellInsList;
};

} // namespace vistrel::maps
