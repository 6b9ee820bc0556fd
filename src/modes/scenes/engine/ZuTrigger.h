#pragma once

#include "engine/input/Pointer.h"
#include "engine/motion/Tween.h"
#include "modes/scenes/engine/DragList.h"
#include "modes/scenes/format/Kinds.h"

#include <span>

namespace vistrel {
class ScrollView;
}

namespace vistrel::scenes {

class BaseAnimation_Trigger;
class ClipImage;
class ClipScene;
class Watcher;
struct Clause;
struct ContactCheckTrigger;
struct DecodeClipData;
struct TriggerInfo;
struct TriggerResult;
struct ZuEvent;
using Results = std::vector<TriggerResult>;

enum class ConditionState { Success, Runing, Fail };

// How the outcome of its conditions decides an event's fate.
enum class Rule {
    Lenient, // takes effect unless they fail; a failure leads on in a clause with failBreak
    Strict,  // as Lenient, but waits for durations
    Held,    // as Strict, but a failure never leads on
};

// What scripts and animations change about a clip.
struct ClipPose {
    Vec2 position;
    Vec3 rotation;
    Vec3 scale{1, 1, 1};
    Color color;
};

// The script of one clip, running. One clause is current; an event of it that takes effect runs its results and leads
// to the next clause. Pointer events are in ZuTrigger.Pointer.cpp, and the kinds that are looked for in every frame
// are in watchers/.
class ZuTrigger : public Component, public PressHandler, public DragHandler {
public:
    enum class Operation { Released = -1, Pressed, Dragging };

    // The memory of rubbing, which a press and a release restart.
    struct Rubbing {
        Vec2 checkDrag; // the last sample
        float eratimmer = 0;
        int lastVertical = 0; // the sign of the last stroke
        int lastHorizontal = 0;
    };

    // Its node has a ClipImage.
    ZuTrigger(ClipScene& scene, ClipImage& image);
    ~ZuTrigger();

    // Takes the script, and resumes it where it was saved.
    void Load(TriggerInfo newScript, const DecodeClipData* saved);

    const TriggerInfo& Script() const { return *script; }
    int Id() const;
    ClipScene& Scene() const { return scene; }
    ClipImage& Img() const { return image; }
    // Empty when it has no sprite.
    std::string GetSpriteName() const;
    // Those that the clip has at the first call are all that it ever finds. While the clip is being built it has none.
    BaseAnimation_Trigger* FindAnimation(int animID);

    std::string clipName;  // of its record; an animation may show another sprite
    int curentLogicID = 0; // beyond the clauses, it is idle
    int stateValue = 0;
    bool found = false;
    bool isTappedByHost = false; // who calls CheckAction_Click, so that a release neither taps nor finds
    Action tempClickAction;      // runs once, at its next click
    Ref<Node> home;              // the parent that the level gives it, in whose units it is saved

    // The clip

    bool IsShown() const { return GetNode().IsActiveSelf(); }
    // Its Hide event runs while it is still there.
    void HideItem();
    // Never a goal that has been found.
    void ShowItem();

    ClipPose Pose() const;
    void SetPose(const ClipPose& pose);
    Vec3 Scale() const { return {GetNode().Scale().x, GetNode().Scale().y, scaleZ}; }
    void ChangePosition(Vec3 position, bool increment = false, bool inWorld = false);
    void ChangeRotate(Vec3 euler, bool increment = false);
    void ChangeScale(Vec3 scale, bool increment = false);
    void ChangeColor(Color color);
    // A goal that has been found never does.
    void ChangeRaycast(bool takesTaps);
    Vec3 GetTransformValue(TransformType type) const;
    bool IsUnder(Vec2 screenPixel) const;
    // Whether something hangs on the finger that is on it.
    bool IsCarrying() const;

    // Calls from the window

    // A forced click needs no press.
    void CheckAction_Click(bool forceClick);
    void CheckAction_Reset() { Raise(ActionType::Reset); }
    void CheckAction_BackRoom() { Raise(ActionType::BackRoom); }
    void CheckAction_LeaveRoom() { Raise(ActionType::LeaveRoom); }
    // The id on whose behalf the video was shown.
    void CheckAction_IncentiveVideo(int triggerId);
    // A volume key, "++" or "--".
    void CheckAction_KeyKey(std::string_view key);
    void GameCallBack();
    void EndCreate();
    // Ends the press that is under way as its release would, but without a click.
    void LetGo();

    // The clause machine

    // Below 1: the next clause. So the first one is reached only by looping.
    void ChangeLogicID(int value);
    // Null when it is idle.
    Clause* CurrentClause();
    // Null when the current clause has none.
    ZuEvent* FirstEvent(ActionType kind);
    // Lets the event take effect if its conditions allow.
    void Test(const Clause& clause, ZuEvent& event, Rule rule = Rule::Lenient);
    // Tests the current clause's first event of that kind.
    void Raise(ActionType kind, Rule rule = Rule::Lenient);
    // A gesture has gone wrong.
    void Break(const Clause& clause);
    // Advances the timers of durations, and collects the results of the checks that hold. In Conditions.cpp.
    ConditionState CheckCondition(const ZuEvent& event, std::vector<const Results*>& pending);
    // In Results.cpp.
    void TriggerResultHandle(const Results& results);
    // For a new hold: restarts the short timer when the clause's durations count from there.
    void ClearConditionTimer();

    // What the kinds of events, conditions and results share

    Operation operationState = Operation::Released;
    float conditionTimer = 0;    // restarts with each clause and each failure
    float conditionTimerPro = 0; // restarts only when a script says so
    Vec3 previousAcc;            // at the last test for a shake
    Rubbing rubbing;
    DragList dragList;
    Tween shakeTween;
    std::optional<float> restAngle; // of what it shakes

    void Update() override;
    void OnPress(const PointerEvent&) override;
    void OnRelease(const PointerEvent&) override;
    void OnDragBegin(const PointerEvent&) override;
    void OnDrag(const PointerEvent&) override;
    void OnDragEnd(const PointerEvent&) override;

    // Spares: nothing in the game calls these.

    // A contact test by ray casts, which no kind of condition uses: the first check whose other clips all lie under
    // the pivot or the middle of its first one. Null when there is none.
    const ContactCheckTrigger* CheckCondition_ContactCheck1(std::span<const ContactCheckTrigger> checks) const;

private:
    bool Awaits(ActionType kind) const;
    bool IsOpenGoal() const;
    // Unless it may not be found now.
    bool FindGoal();
    void CountClick();
    void ExpireClicks();
    void CheckSlide();

    ClipScene& scene;
    ClipImage& image;
    std::unique_ptr<TriggerInfo> script;
    std::vector<KindSet<ActionType>> kinds; // of each clause
    std::vector<std::pair<ActionType, std::unique_ptr<Watcher>>> watchers;
    std::optional<std::vector<BaseAnimation_Trigger*>> anims;
    bool heedsDrags = false;
    Ref<ScrollView> scrolled; // by the drag that is under way
    float scaleZ = 1;         // nothing shows it, but scripts can test it

    Vec2 beginPos; // in screen pixels
    double pressDownTime = 0;
    int currentClickCount = 0;
    float duralbeClickTimer = 0;
};

// Any other axis gives 0.
float ComponentOf(Vec3 vector, Axis axis);

} // namespace vistrel::scenes
