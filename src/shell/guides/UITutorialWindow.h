#pragma once

#include "engine/motion/Routine.h"
#include "engine/scene/Node.h"

namespace vistrel {

class GuideBubble;
class HollowOutImage;
struct TutorialContextData;

// The layer on which a first-time guide runs, in front of every window: it dims all but one thing, points, speaks and
// waits. The hub makes it (GetTutorialWindow); it is no managed window. While a guide runs, the back key and offers
// wait. Its button "Skip" ends any guide, so none can hold the player. The guides are in GuideTable.h.
class UITutorialWindow : public Component {
public:
    // Runs that guide and goes when it is over; at once, for an id that has none.
    void ShowWindow(const TutorialContextData& contextData);
    // Both end the guide where it stands, without its completion action.
    void HideWindow();
    void DestoryWindow();

    // The steps that guides are made of. Those that point at a node follow it.

    // Ends the guide before its next step once that is hidden or gone, so the guide may keep pointers to it and to what
    // holds it.
    void EndWith(Node& subject) { lifeline = subject; }
    // Unseen, and takes every tap.
    void Veil();
    // Ends when the hole has closed in. Only taps on `passThrough` reach the game.
    Routine Spotlight(Node& subject, Node* passThrough = nullptr);
    // Points at what is in the spotlight, if anything is.
    void Say(std::string_view key);
    void HandPulse();
    // Two fingers, which then spread and close again.
    void ShowPinch();
    void PlayPinch(float seconds);
    // Takes bubble, hand and fingers away.
    void Hush();
    // Anywhere on the screen, also where the mask takes it.
    static Routine WaitForTap();

    void Wake() override;
    void LateUpdate() override;

private:
    Routine Run(int guideId);
    void Finish();

    HollowOutImage* hoImg = nullptr;
    Color hoNormalColor;
    GuideBubble* dialog = nullptr;
    Node* handImg = nullptr;
    Node* zoomAim = nullptr;
    Ref<Node> focus;
    std::optional<Ref<Node>> lifeline;
    Action callback;
};

} // namespace vistrel
