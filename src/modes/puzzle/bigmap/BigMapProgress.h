#pragma once

#include "core/config/LevelRecords.h"
#include "core/config/RuleRecords.h"
#include "modes/scenes/goals/SceneProgress.h"

namespace vistrel {

// The saved side of a classic big map: the finds, and the areas and the pass that follow from them. All is written at
// the find, so that nothing is lost with a star that is still flying.
class BigMapProgress : public scenes::SceneProgress {
public:
    static constexpr int areaCount = 4;
    static constexpr int completed = areaCount; // the level of a map that is passed

    // A map that the save does not know is played on a record that is not kept, and one without thresholds is open.
    explicit BigMapProgress(const std::string& assetName);

    std::string ScenePath() const override;
    const NormalLevelInfo& Info() const { return *_bigMapInfo; }

    // Forgets the finds; the pass stays.
    void Restart() override;
    // With the ids of the map's goals.
    void Begin(std::vector<int> ids);
    // True the first time only.
    bool TakeFirstEntry();

    bool IsFound(int id) const;
    int FoundCount() const;
    int GoalCount() const { return static_cast<int>(goalIds.size()); }
    void RecordFind(int id);
    // The last area that is open, or `completed`.
    int Level() const;
    // The number of finds that ends that level.
    int TargetOf(int level) const;

private:
    void CheckLevel();
    void Write() const;

    std::string assetName;
    std::shared_ptr<NormalLevelInfo> _bigMapInfo;
    bool isKept;
    BigMapPassCondition _passConfig{.fourValue = -1};
    std::vector<int> goalIds;
};

} // namespace vistrel
