#pragma once

#include "core/config/LevelRecords.h"
#include "modes/level/StarRule.h"
#include "shell/windows/contexts/LevelContexts.h"

#include <map>
#include "modes/scenes/goals/SceneProgress.h"

namespace vistrel {

// The saved side of a decode or festival level: finds, stars, the pass, hints and forbidden goals, with the tasks and
// messages that go with them. All is written at once, so that nothing is lost with a star that is still flying.
class DecodeProgress : public scenes::SceneProgress {
public:
    // A level that the save does not know is played on a record that is not kept.
    explicit DecodeProgress(const LevelContextData& level);

    static bool IsFestival(const LevelContextData& level);
    std::string ScenePath() const override;
    const DecodeLevelInfo& Info() const { return *info; }

    // Forgets the finds; hints and stars stay.
    void Restart() override;
    void AddGoal(int id, std::string clipName) { goalNames.try_emplace(id, std::move(clipName)); }
    // Once the level's goals are known.
    void Begin(StarRule starRule);

    bool IsFound(int id) const;
    // Also when another goal of that name has been found.
    bool IsNameFound(const std::string& clipName) const;
    // Goals of one name count once.
    int FoundCount() const;
    void RecordFind(int id);
    void Skip();
    void GiveFullMarks();

    bool IsTipUnlocked(const std::string& clipName) const;
    void UnlockTip(const std::string& clipName);
    bool IsForbidden(int id) const;
    void Forbid(int id);
    void FreeAll();

    // Sends an attribution token, once in the life of an install.
    static void AdjustDecodeVideoCode(const std::string& code);

private:
    std::string OrderKey() const;
    void CountFind(int id, bool isFirstEver);
    void AwardStars(int stars);
    void Pass();
    void CheckAdjustCode() const;
    void Write() const;

    LevelContextData level;
    bool isFestival;
    std::shared_ptr<DecodeLevelInfo> info;
    bool isKept;
    StarRule rule;
    std::map<int, std::string> goalNames;
};

} // namespace vistrel
