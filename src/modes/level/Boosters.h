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
    // From now on the marked targets are kept under that preference: one that has not been found when the level is left
    // is marked again for nothing.
    void KeepPaidMarks(std::string key) { paidMarksKey = std::move(key); }
    void ForgetPaidMarks() const;
    // The current target has been found.
    void ForgetPaidMark() const;

    static bool HasGlass(bool canUseInfiniteGlass);
    // Whether the magnifier has been paid for the current target before.
    bool IsMarkPaid() const;
    void PayForMark(bool canUseInfiniteGlass);

    void SpendGlass(bool canUseInfiniteGlass);
    void SpendTimer();
    // A mode that is played in steps names the current one.
    void SpendScanner(std::string_view stepId = {}, int stepOrder = -1);

    // Ends the magnifier's spotlight.
    void CloseGlassToolView();

    bool usedToolsInLevel = false;
    bool GlassToolUsed = false;    // until its target has been found
    Ref<ItemBase> targetGlassItem; // once the mode shows it
    std::string currentTagetID;    // the target's name in reports
    bool sendGlassPl = true;       // false for a mode that sends the event "res_use" of its magnifiers itself

private:
    std::vector<std::string> PaidMarks() const;

    StageRecord& record;
    std::string level;
    std::string paidMarksKey;
};

} // namespace vistrel
