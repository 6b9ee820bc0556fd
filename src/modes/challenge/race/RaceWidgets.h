#pragma once

#include "engine/base/Signal.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "modes/challenge/race/PVPAIHelper.h"

namespace vistrel {
class Label;
}

namespace vistrel::challenge {

// Shows that picture in the node's child "Portrait", of the template "challenge/Portrait".
void ShowHead(const Node& holder, SpritePtr head);

// The card of somebody in the race. An opponent's card also plays for it: it follows its schedule, hurries once a
// round when it trails the player, and rests once a round when it leads.
class PVPDifferentPersonItem : public Component {
public:
    // The opponent has found all of the round's differences.
    Signal<> onRoundFinished;

    int Id() const { return aiID; }
    void Init(const AIPerson& person);
    void SetNeedFindItemCount(int count);
    void ShowFinds();
    void CheckFollowLogic();
    void NextRound();
    void Stop();
    void Hold(bool hold) { isHeld = hold; }

    void Update() override;

private:
    void BeginRound();
    // Empty when it has none for this round.
    std::span<DifferentAIClip> Clips() const;
    int LeadOverPlayer() const;
    void CheckSchedule();
    void CheckWaitLogic();
    void SetScore(int count);
    void Shake(int missing);

    Label* m_Score = nullptr;
    int aiID = AIPerson::playerId;
    size_t round = 0;
    int needFindItemCount = 10;
    size_t currentClipIndex = 0;
    int waitInterval = 1;
    bool active = false;
    bool isHeld = false;
    bool followLogic = true;
    bool waitLogic = true;
    float timer = 0;
    float stepTimer = 0;
    Tween tweener;
};

// The row of cards, with the player's first.
class PersonItems : public Component {
public:
    Signal<> onOpponentFinished;

    // For the field of PVPAIHelper. The opponents begin at once.
    void Init();
    void Clear();
    void ShowPlayerFinds();
    void SetNeedFindItemCount(int count);
    // Drops the card of who is out, and begins the next round.
    void RefreshItems();
    void Stop();
    // Nobody finds anything meanwhile.
    void Hold(bool hold);

private:
    void ResetPosition();

    std::vector<PVPDifferentPersonItem*> items;
};

// A slot for each difference of the picture. Its children are the slots.
class PVPDifferentFoundItemsBar : public Component {
public:
    void SetActiveItemCount(int activeCount);
    void Show(int count);
    // In world units: the slot of the next find, or else the last one.
    Vec2 GetNextItemPos() const;

    // Spares: nothing in the game calls these.
    bool IsComplete() const { return foundItemCount >= slotCount; }

private:
    int slotCount = 0;
    int foundItemCount = 0;
};

} // namespace vistrel::challenge
