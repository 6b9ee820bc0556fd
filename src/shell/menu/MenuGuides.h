#pragma once

namespace vistrel {

// The first-time guides that begin in the menu, on its decode panel.
struct MenuGuides {
    static constexpr int none = -1;
    static constexpr int firstFindHideLevel = 1;
    static constexpr int menu = 7;
    static constexpr int decodeEnter = 11;
    static constexpr int christmas = 16;
    static constexpr int festivalChapter = 17;
    static constexpr int findMode = 20;

    // Adds their scripts to the GuideTable.
    static void Register();
    // The one that is due.
    static int CheckTutorial();
    // In its turn, and if the decode panel is open then.
    static void StartTutorial(int id);

    // The bubble that shows the find modes to a player who has only decoded.
    static bool NeedsFindModeHint();
    static void FinishFindModeHint();

    // Spares: nothing in the game calls these.

    // Ends the one that runs, and forgets that the menu has been seen.
    static void Reset();
};

} // namespace vistrel
