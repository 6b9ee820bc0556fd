#pragma once

#include "modes/level/StarRule.h"
#include "modes/scenes/goals/SceneProgress.h"

namespace vistrel {

// The saved side of a fix-game level.
class FixGameProgress : public scenes::HintedProgress {
public:
    // The goal clips that share a name. The save holds one id of a pair, and either stands for both.
    struct Pair {
        std::string name;
        std::vector<int> ids;
    };

    explicit FixGameProgress(const std::string& assetName);

    StarRule Rule() const;
    void AddGoal(int id, const std::string& name);
    // Once the level's goals are known.
    void Begin();

    // In the order of the scene.
    const std::vector<Pair>& Pairs() const { return targetDic; }
    // Null for a clip that is no goal.
    const Pair* PairOf(int id) const;
    bool IsFound(const Pair& pair) const;
    int FoundCount() const override;
    void RecordFind(int id, const std::string& spriteName);
    void Skip();

    // The hint that the magnifier shows next. Open repairs go first, and among them those not yet paid for.
    std::string GetRandomTipTag() const;

private:
    void SetStarImage();

    std::vector<Pair> targetDic;
};

} // namespace vistrel
