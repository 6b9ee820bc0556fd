#pragma once

#include <algorithm>

namespace vistrel {

// How many finds make a star. The thresholds say how many targets may still be open; one find is always needed.
struct StarRule {
    static constexpr int maxStars = 3;

    int maxClipCount = 0; // the level's targets
    int oneStarRemianCount = 0;
    int twoStarRemianCount = 0;
    int threeStarRemianCount = 0;

    // Any number but 1 and 2 means three stars.
    constexpr int GetClipCountByStar(int starCount) const {
        if (starCount == 1)
            return std::max(1, maxClipCount - oneStarRemianCount);
        return std::max(0, maxClipCount - (starCount == 2 ? twoStarRemianCount : threeStarRemianCount));
    }

    constexpr int StarsFor(int found) const {
        int stars = maxStars;
        while (stars > 0 && found < GetClipCountByStar(stars))
            --stars;
        return stars;
    }
};

} // namespace vistrel
