#pragma once

#include "modes/museum/floors/Walkers.h"

namespace vistrel {
class Image;
}

namespace vistrel::museum {

// The rich man, the star or the thief on a floor: how each walks, and what a tap does. The floor plays the animation
// of each state that is announced to it, and throws the rich man's coins.
class EventVisitor : public EventAvatarDisplay {
public:
    static constexpr int Gone = -1;
    enum ThiefState { SneakingIn, Stealing, Fleeing, HitStanding, HitWalking };
    enum StarState { Disguised, Performing, Leaving = 4, Waiting };
    enum RichState { Strolling, Standing, Paying };

    EventVisitor();

    // Before each walk.
    void Reset(const MuseumEventConfig& config);
    bool IsOnFloor() const { return state != Gone && rootRect; }
    void BtnClick();
    // What the figure does when its offer is answered.
    void OnStarAnswer(bool accepted);
    void OnRichManAnswer(bool accepted);
    // The event's time is over.
    void AutoEnd();

    void SetFloor(StateCall changeStateCall) override;
    void SetTarget(float speed, Node& line, std::vector<float> path) override;
    void SetRoot(bool shown) override;
    void TimeGo() override;
    MuseumEventData& CurEventData() override;

private:
    Node& Root() const;
    int NextState() const;
    bool IsWalking() const;
    bool HasPassed(size_t point) const;
    bool HasStood(size_t duration) const { return idleTimmer >= curConfig.anniDurs.at(duration); }
    void UpdateSlider(int filled);

    // False when the tap changes nothing.
    bool HitThief(MuseumEventData& record);
    bool RecognizeStar(MuseumEventData& record);
    bool GreetRichMan(MuseumEventData& record);

    // Below the root.
    Node* avaBtn = nullptr;
    Node* headBtn = nullptr;
    Node* slider = nullptr;
    Image* sliderProcess = nullptr;
    Node* tutHand = nullptr;

    StateCall ChangeStateCall;
    std::vector<float> pathArray;
    float moveSpeed = 0;
    float idleTimmer = 0;
};

} // namespace vistrel::museum
