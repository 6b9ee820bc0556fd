#pragma once

namespace vistrel {

struct PauseContextData;

// When to ask for a rating: once after level 5, once after level 9, then once a day on the way to a next level, until
// the player has rated.
struct RatingPrompt {
    // True, and counted as asked, when it is due.
    static bool TakeTurn(int levelID, bool goesToNextLevel);
    // False when it is not due.
    static bool ShowIfDue(int levelID, bool goesToNextLevel, PauseContextData context);
};

} // namespace vistrel
