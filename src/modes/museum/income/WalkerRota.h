#pragma once

#include <functional>
#include <set>
#include <vector>

namespace vistrel::museum {

// Decides when which pet, or which member of the staff, strolls over which floor. Everybody and every floor has a turn
// before one has a second, and a floor has one stroller of a kind at a time.
class WalkerRota {
public:
    explicit WalkerRota(float longestInterval) : interval(longestInterval) {}

    // True once in a while.
    bool IsDue();
    // Both are taken until the walk ends with Release, also on a floor without a table, where it never begins.
    void RandomShow(const std::vector<int>& floorIDs, const std::vector<int>& ids,
                    const std::function<void(int floorID, int id)>& start);
    void Release(int floorID, int id);
    void Clear() { floors = walkers = {}; }

private:
    struct Turns {
        // -1 when nobody is left.
        int Pick(const std::vector<int>& all);

        std::set<int> used;
        std::set<int> busy;
    };

    float interval;
    double nextTime = 0;
    Turns floors;
    Turns walkers;
};

} // namespace vistrel::museum
