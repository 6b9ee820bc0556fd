#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <string_view>
#include <vector>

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
    // In a mode that is played in steps: from now on the event "res_use" names that one.
    void BeginStep(std::string id, int order);
    // From now on the marked targets are kept under that preference: one that has not been found when the level is left
    // or restarted is marked again for nothing.
    void KeepPaidMarks(std::string key) { paidMarksKey = std::move(key); }
    // The current target has been found.
    void ForgetPaidMark() const;

    static bool HasGlass(bool canUseInfiniteGlass);
    // Whether the magnifier has been paid for that target before.
    bool IsMarkPaid(std::string_view targetID) const;
    void PayForMark(bool canUseInfiniteGlass);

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
    std::vector<std::string> PaidMarks() const;
    void Spend(int propID, std::string subject) const;

    StageRecord& record;
    std::string level;
    std::string stepId;
    int stepOrder = -1;
    std::string paidMarksKey;
};

} // namespace vistrel
