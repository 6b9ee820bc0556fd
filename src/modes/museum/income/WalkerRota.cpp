#include "modes/museum/income/WalkerRota.h"

#include "engine/base/Random.h"
#include "engine/base/Time.h"

namespace vistrel::museum {

int WalkerRota::Turns::Pick(const std::vector<int>& all) {
    if (used.size() >= all.size())
        used.clear();
    std::vector<int> candidates = all;
    std::erase_if(candidates, [this](int id) { return used.contains(id) || busy.contains(id); });
    return candidates.empty() ? -1 : candidates[Random::Range(0, static_cast<int>(candidates.size()))];
}

bool WalkerRota::IsDue() {
    if (Time::Now() < nextTime)
        return false;
    nextTime = Time::Now() + Random::Range(0.f, interval);
    return true;
}

void WalkerRota::RandomShow(const std::vector<int>& floorIDs, const std::vector<int>& ids,
                            const std::function<void(int floorID, int id)>& start) {
    const int floorID = floors.Pick(floorIDs);
    const int id = floorID < 0 ? -1 : walkers.Pick(ids);
    if (id < 1)
        return;
    floors.used.insert(floorID);
    floors.busy.insert(floorID);
    walkers.used.insert(id);
    walkers.busy.insert(id);
    start(floorID, id);
}

void WalkerRota::Release(int floorID, int id) {
    floors.busy.erase(floorID);
    walkers.busy.erase(id);
}

} // namespace vistrel::museum
