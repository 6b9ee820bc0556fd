#pragma once

#include "engine/base/Single.h"
#include "engine/draw/Sprite.h"

#include <span>

namespace vistrel {
struct SublevelSet;
}

namespace vistrel::challenge {

// One find that an opponent is going to make.
struct DifferentAIClip {
    float time = 0; // seconds after its last find, or after the round's start
    int count = 0;  // its finds in the round after this one
};

struct DifferentAI {
    std::string aiName = "unknown";
    std::string head = "defualt";
    std::vector<std::vector<DifferentAIClip>> clips; // for each round
};

// Somebody who takes part in a race.
struct AIPerson {
    static constexpr int playerId = 0;

    bool IsPlayer() const { return id == playerId; }
    std::string Name() const;
    // Null when there is no such picture.
    SpritePtr Head() const;

    int id = playerId;
    DifferentAI aiCore; // of an opponent
    int star = 3;
    int score = 0;
    int foundItemCount = 0; // in this round
};

// The field of the present race, the rules of its rounds, and what is remembered from race to race.
class PVPAIHelper : public Single<PVPAIHelper> {
public:
    static constexpr int mostOpponents = 3;

    // A picture of the race, as the opponents see it.
    struct Stage {
        int round = 0;
        const SublevelSet* times = nullptr;
        int targetCount = 0;
    };

    // The player first, until a round has been decided; then by that round's finds.
    std::vector<AIPerson> activedAIPersons;
    std::optional<AIPerson> eliminatedAIPerson;

    // Null when there is none.
    AIPerson* GetAIPerson(int id);
    int GetFoundItemCount(int id);
    void SetFoundItemCount(int id, int count);
    void AddFind(int id) { SetFoundItemCount(id, GetFoundItemCount(id) + 1); }
    void ClearAllFoundItemCount();
    void CreateNewAIPersons(int aiCount);
    // Draws every opponent's finds for the whole race.
    void SetClipToAIPersons(std::span<const Stage> stages, float difficultyCoe);
    // The last drops out, all but the leader lose a star, and those who stay score. Of equals, the lower id is ahead.
    void DecideRound(int round);

    static int GetLevelID();
    // Below 0: the next one.
    static void SetLevelID(int id);
    static int GetContinuousFailuresAmount();
    static void AddContinuousFailuresAmount();
    static void ClearContinuousFailuresAmount();
};

} // namespace vistrel::challenge
