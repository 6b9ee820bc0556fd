#pragma once

#include "core/config/LevelRecords.h"
#include "modes/level/StarRule.h"
#include "modes/scenes/goals/SceneProgress.h"

namespace vistrel {

// The saved side of a fix-game level: repairs, stars, the pass, hints and forbidden goals. All is written at once, so
// that nothing is lost with a star that is still flying.
class FixGameProgress : public scenes::SceneProgress {
public:
    // The goal clips that share a name. The save holds one id of a pair, and either stands for both.
    struct Pair {
        std::string name;
        std::vector<int> ids;
    };

    // A level that the save does not know is played on a record that is not kept.
    explicit FixGameProgress(const std::string& assetName);

    // Empty, so that the scene is not saved, where its repairs would not be.
    std::string ScenePath() const override;
    const DecodeLevelInfo& Info() const { return *info; }
    StarRule Rule() const;

    // Forgets the repairs; the hints and the pass stay.
    void Restart() override;
    void AddGoal(int id, const std::string& name);
    // Once the level's goals are known.
    void Begin();

    // In the order of the scene.
    const std::vector<Pair>& Pairs() const { return targetDic; }
    // Null for a clip that is no goal.
    const Pair* PairOf(int id) const;
    bool IsFound(const Pair& pair) const;
    int FoundCount() const;
    void RecordFind(int id, const std::string& spriteName);
    void Skip();

    // The hint that the magnifier shows next. Open repairs go first, and among them those not yet paid for. Once all is
    // repaired it is one of those paid for, or empty.
    std::string GetRandomTipTag() const;
    bool IsTipUnlocked(const std::string& name) const;
    void UnlockTip(const std::string& name);

    bool IsForbidden(int id) const;
    void Forbid(int id);
    void FreeAll();

private:
    std::string OrderKey() const { return "FixGame_GoalItemOrder_" + assetName; }
    void SetStarImage();
    void Pass();
    void Write() const;

    std::string assetName;
    std::shared_ptr<DecodeLevelInfo> info;
    bool isKept;
    std::vector<Pair> targetDic;
};

} // namespace vistrel
