#pragma once

#include "modes/level/StarRule.h"
#include "modes/scenes/goals/SceneProgress.h"
#include "shell/windows/contexts/LevelContexts.h"

#include <map>

namespace vistrel {

// The saved side of a decode or festival level, with the tasks and messages that go with a find.
class DecodeProgress : public scenes::HintedProgress {
public:
    explicit DecodeProgress(const LevelContextData& level);

    void AddGoal(int id, std::string clipName) { goalNames.try_emplace(id, std::move(clipName)); }
    // Once the level's goals are known.
    void Begin(StarRule starRule);

    // Also when another goal of that name has been found.
    bool IsNameFound(const std::string& clipName) const;
    // Goals of one name count once.
    int FoundCount() const override;
    void RecordFind(int id);
    void Skip();
    void GiveFullMarks();

    // Spares: nothing in the game calls these.

    // Sends an attribution token, once in the life of an install.
    static void AdjustDecodeVideoCode(const std::string& code);

private:
    void CountFind(int id, bool isFirstEver);
    void AwardStars(int stars);
    void CheckAdjustCode() const;

    LevelContextData level;
    bool isFestival;
    StarRule rule;
    std::map<int, std::string> goalNames;
};

} // namespace vistrel
