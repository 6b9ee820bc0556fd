#pragma once

#include "core/config/RuleRecords.h"
#include "modes/scenes/goals/SceneProgress.h"

namespace vistrel {

// The saved side of a classic big map: the finds, and the areas and the pass that follow from them.
class BigMapProgress : public scenes::SceneProgress {
public:
    static constexpr int areaCount = 4;
    static constexpr int completed = areaCount; // the level of a map that is passed

    // A map without thresholds is open.
    explicit BigMapProgress(const std::string& assetName);

    // With the ids of the map's goals.
    void Begin(std::vector<int> ids);
    // True the first time only.
    bool TakeFirstEntry();

    int FoundCount() const override;
    int GoalCount() const { return static_cast<int>(goalIds.size()); }
    void RecordFind(int id);
    // The last area that is open, or `completed`.
    int Level() const;
    // The number of finds that ends that level.
    int TargetOf(int level) const;

private:
    void CheckLevel();

    BigMapPassCondition _passConfig{.fourValue = -1};
    std::vector<int> goalIds;
};

} // namespace vistrel
