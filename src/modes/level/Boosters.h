#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace vistrel {

class ItemBase;
class StageRecord;

// The boosters in one play of a level: what using them costs and reports, and what the magnifier has marked. What that
// looks like is up to the mode.
class Boosters {
public:
    explicit Boosters(StageRecord& record) : record(record) {}

    // For a new play. `level` is the name that the reports of timers and scanners give it.
    void Begin(std::string level);
    // In a mode that is played in steps: from now on the event "res_use" names that one. There unlimited magnifiers
    // send it, too.
    void BeginStep(std::string id, int order);

    static bool HasGlass(bool canUseInfiniteGlass);
    void SpendGlass(bool canUseInfiniteGlass);
    void SpendTimer();
    void SpendScanner();

    // Ends the magnifier's spotlight.
    void CloseGlassToolView();

    bool usedToolsInLevel = false;
    bool GlassToolUsed = false;    // until its target has been found
    Ref<ItemBase> targetGlassItem; // once the mode shows it
    std::string currentTagetID;    // the target's name in reports

private:
    void Spend(int propID, std::string subject) const;

    StageRecord& record;
    std::string level;
    std::string stepId;
    int stepOrder = -1;
};

} // namespace vistrel
