#pragma once

#include "shell/menu/bars/Entrance.h"

namespace vistrel {

// The ways into the festival levels, beside the decode panels.
class FestivalLevelList : public Component {
public:
    // Those that are open to the player.
    void Show();
    void Hide() { SetNodeActive(false); }

    void Wake() override;

private:
    Entrance m_HalloweenLevelEntrance;
    Entrance m_ChristmasEntrance;
    Entrance m_FestivalChapterEntrance;
};

} // namespace vistrel
