#pragma once

#include "engine/motion/Routine.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

#include <string_view>

namespace vistrel {

class Button;
class ScrollView;
class UITutorialWindow;
struct TutorialContextData;

// The layer on which a lesson of the museum runs, in front of every window, and the steps that lessons are made of. It
// draws with the mask, hand and bubbles of the level guides. The hub makes one for each lesson.
//
// It takes every tap but those on the target of the current step. So that this traps nobody, a step ends its lesson
// early when the target does not come, goes, or lies out of reach. It waits for the player for as long as he likes, so
// a lesson asks for nothing that the game may refuse.
class UIFloorTutorialFirstWindow : public Component {
public:
    // Asked once a frame until it answers, since the control's window may still be on its way.
    template <class T> using Finder = std::function<T*()>;
    using Condition = std::function<bool()>;

    enum class Gesture { None, Tap, TapAnywhere, Stroke, Sweep, Drag };

    // How a step shows its target.
    struct Cue {
        float highlight = 0;    // the radius of the hole in the dimmed screen; 0 only lets taps through
        std::string_view say;   // in a bubble that points at the target
        bool mirrored = false;  // the hand comes from the left
        Node* handAt = nullptr; // in place of the target; the end of the way for a drag
        Gesture gesture = Gesture::Tap;
    };

    // What a step throws to end its lesson.
    struct EarlyEnd {};

    // The overlay has gone before the completion action runs, which may start the next lesson.
    void ShowWindow(const TutorialContextData& contextData);
    // Ends the lesson where it stands, and gives back the back key, the scrolling and the coins.
    void DestoryWindow();

    int Lesson() const { return lesson; }
    // What the player is asked to do just now.
    Gesture AskedGesture() const { return asked; }

    // The steps. Those that wait for the player take their hand and bubbles away afterwards.

    // Shows the target, for which a list is scrolled if need be, and lets the player at it until the condition holds.
    Routine Guide(Finder<Node> find, Cue cue, Condition isDone);
    // The same until the button has been clicked. Its own handler does the work.
    Routine Click(Finder<Button> find, Cue cue);
    // The speaker's card of that name: with a button it waits for that, else for so long.
    Routine Announce(std::string_view card, float seconds = 0);
    // The speaker's bubble, that many units above the middle of the screen. It stays for the next step.
    void Say(std::string_view key, float y);
    // For half a second in a bubble that points at the node, which goes when the next step's highlight has closed in.
    Routine Remark(std::string_view key, Node& subject);
    // The tap goes nowhere. Meanwhile the hand may point at something from the left.
    Routine WaitForAnyTap(float readSeconds, Node* pointAt = nullptr);
    // For what the game does by itself; ends the lesson when it takes longer.
    static Routine Await(Condition condition, double seconds);
    // As a depth step of this lesson.
    void Report(int step) const;

    bool mayLeaveThePage = false;

    void Wake() override;
    void LateUpdate() override;

private:
    Routine Run(Action callback);
    bool IsInReach(const Node& node) const;
    void BringIntoView(const Node& node);
    void ShowHand(const Cue& cue);
    // The way is given from the subject's middle, and goes along when that moves.
    void MoveHand(Node& subject, std::vector<Vec2> way, float seconds, LoopType loop);
    void EndStep();

    UITutorialWindow* stage = nullptr;
    int lesson = 0;
    Gesture asked = Gesture::None;
    Ref<Node> target;
    Ref<ScrollView> heldList; // the target must not be scrolled away
    Tween scrolling;
};

} // namespace vistrel
