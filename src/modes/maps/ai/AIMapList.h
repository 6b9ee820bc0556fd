#pragma once

#include "modes/maps/search/SearchList.h"

namespace vistrel::maps {

// The AI maps with their stars, under the way to the next gift.
class AIMapList : public SearchList {
public:
    void Init() override;
    void Refresh_MapList() override;

private:
    // Scrolls to the map that is to be played.
    Routine ShowAtIndex();
};

class AIMapListCell : public SearchListCell {
public:
    // By the map's place in the list.
    void SetData(int index);
    void OnClick() override;

private:
    void SetStarCount(const std::string& mapID);

    int Index = 0;
};

} // namespace vistrel::maps
