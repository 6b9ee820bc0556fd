#pragma once

#include "engine/motion/Routine.h"
#include "modes/level/views/EntryBar.h"
#include "modes/level/views/SpriteClip.h"

namespace vistrel::challenge {

// The icons of a play's targets.
class TimedBar : public EntryBar {
public:
    // A target's entry has the target's id.
    void Show(const std::vector<std::pair<int, SpritePtr>>& targets);
    // Null when there is none.
    ShowingItem* GetShowingItemForID(int id) const;

private:
    std::vector<ShowingItem*> showingItems;
};

// A thing that rides the conveyor belt.
class PipeliningClip : public SpriteClip {
public:
    bool startRun = false; // it is on the belt when a play begins
    int startWayIndex = 0;

    bool IsOnBelt() const { return runing; }
    // The speed is in design units a sixtieth of a second.
    void SetWayPoints(std::vector<Vec2> points, float newSpeed);
    void Init();
    void StartRun();
    void PauseMove() { pause = true; }
    void ResumeMove() { pause = false; }

    void Wake() override;
    void Update() override;

    template <class F> friend void Describe(F& f, PipeliningClip& r) {
        f("startRun", r.startRun);
        f("startWayIndex", r.startWayIndex);
    }

private:
    void Recycle();

    std::vector<Vec2> wayPoints;
    Vec2 originPos;
    size_t wayIndex = 0;
    float speed = 1;
    bool runing = false;
    bool pause = false;
};

// A shell that keeps opening and closing. Its template shows it open.
class SpriteClipAnmaiton : public SpriteClip {
public:
    SpritePtr closeSprite;
    int groupID = 1; // the groups differ in when they first close

    bool IsOpen() const { return isOpen; }
    const SpritePtr& OpenSprite() const { return openSprite; }
    // Begins its rhythm anew.
    void Show();

    void Wake() override;

    template <class F> friend void Describe(F& f, SpriteClipAnmaiton& r) {
        f("closeSprite", r.closeSprite);
        f("groupID", r.groupID);
    }

private:
    Routine Cycle();
    void SetOpen(bool open);

    SpritePtr openSprite;
    bool isOpen = false;
};

} // namespace vistrel::challenge
