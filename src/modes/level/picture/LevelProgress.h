#pragma once

#include "modes/level/StarRule.h"
#include "modes/level/picture/PictureTraits.h"

#include <memory>
#include <vector>

namespace vistrel {

// The saved side of a picture level: finds, stars and the pass, with the tasks and messages that go with them. It is
// settled and written at the moment of a find, so that neither leaving nor a crash can lose what is still flying.
class LevelProgress {
public:
    // Drops finds of what is no target, and catches up on stars and the pass. A level that the save does not know is
    // played on a record that is not kept.
    LevelProgress(const PictureTraits& traits, const LevelContextData& level, StarRule rule,
                  const std::vector<int>& targetIDs);

    void RecordFind(int id);

    bool IsFound(int id) const;
    int FoundCount() const;
    bool IsComplete() const { return FoundCount() >= rule.maxClipCount; }
    bool IsPassed() const;
    int SavedStars() const;
    int StarsAtOpening() const { return starsAtOpening; }
    // Whether the button Next leads on.
    bool GetInteractable() const;

private:
    void Settle();
    void AwardStars(int stars);
    void Pass();

    const PictureTraits& traits;
    int chapterID;
    int levelID;
    StarRule rule;
    LevelSave save;
    int starsAtOpening = 0;
};

} // namespace vistrel
