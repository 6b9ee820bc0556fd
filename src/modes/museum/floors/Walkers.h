#pragma once

// The figures that move on a floor. All are drawn facing right, and their places are those of the floor's lines.

#include "core/config/MuseumSaveRecords.h"
#include "core/config/ResidentRecords.h"
#include "engine/motion/Tween.h"
#include "modes/museum/income/Armatures.h"

namespace vistrel::museum {

class EventRect;

// From the middle of a floor to where figures come and go unseen.
constexpr float offstageX = 740;
// People are drawn to the centimetre; these are the floor's units for one.
constexpr float personScale = 1.65f;

// Comes in from one side, stops for a while, and leaves on the other.
class Walker {
public:
    enum State { Off = -1, WalkingIn, Stopped, WalkingOut };

    // `side` is -1 for the left and 1 for the right.
    void SetTarget(Node& line, int side, float stopX, float speed, float restSeconds);
    // True when its state has changed.
    bool TimeGo(float seconds);

    State state = Off;
    int curSide = -1;
    float restDrift = 0; // the speed at which it creeps on while it is stopped
    Ref<Node> rootRect;
    Skin skin;

private:
    float stop = 0;
    float moveSpeed = 0;
    float restLeft = 0;
};

struct VisitorDisplay : Walker {
    int artID = 0;
    VisitorConfig config;
    float idleRate = 1; // its speed, against the usual one of its kind
};

// A pet, or a member of the second staff.
struct Stroller : Walker {
    struct Looks {
        ArmaturePool* pool = nullptr;
        std::string key;
        float scale = personScale;
        const char* walk = "walk";
        const char* rest = "idle";
        float walkRate = 1;
    };

    int id = -1;
    Looks looks;
};

// A floor's supervisor: idles, does something now and then, and goes on patrol.
class AvatarDisplay : public Object {
public:
    enum State { Idle, Acting, Walking };

    // The root comes from the template "AvatarMasterRect". It changes between the three `lines`, which share one
    // origin.
    AvatarDisplay(Node& root, std::vector<Node*> lines, std::vector<Vec2> path, Action onStateChanged);

    // Null leaves the floor without one.
    void Refresh(const AvatarConfig* member);
    void TimeGo(float seconds);
    // The coins that this touches are collected while it walks.
    Rect Contact() const;

    Node& rootRect;
    std::optional<AvatarConfig> curAvaConfig;
    State state = Idle;
    Skin skin;

private:
    void ChangeState(State next);
    void GoHome();
    void BeginMove();
    void StepCall(int waypoint);

    std::vector<Node*> lines;
    std::vector<Vec2> curPathArray;
    Action ChangeStateCall;
    Tween tweener;
    float aniTimmer = 0;
    float moveTimmer = 0;
};

// The figure of a random event, as a floor sees it. The events own it and give it its behaviour.
class EventAvatarDisplay : public Object {
public:
    using StateCall = std::function<void(bool clicked)>;

    // The action is to be raised at every change of state, and with true at a tap. State -1 ends the walk.
    virtual void SetFloor(StateCall changeStateCall) = 0;
    // The path holds the x of its start, of a thief's stop, and of its end.
    virtual void SetTarget(float speed, Node& line, std::vector<float> path) = 0;
    // Its floor comes into view, or leaves it.
    virtual void SetRoot(bool shown) = 0;
    virtual void TimeGo() = 0;
    // Its entry in the events' save, whose `state` counts the taps.
    virtual MuseumEventData& CurEventData() = 0;

    MuseumEventConfig curConfig;
    Ref<EventRect> rootRect;
    int state = -1;
    int curSide = 0;
    int clickMax = 0;
    int brustCount = 1; // the showers that the next tap brings
    bool pause = false;
};

} // namespace vistrel::museum
