#pragma once

#include "engine/motion/Routine.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

#include <optional>
#include <string>
#include <string_view>

namespace vistrel {

class Button;
class GuideBubble;
class HollowOutImage;
class IZoomLessonHost;
class Image;
class Label;
struct TutorialContextData;

// The layer on which a first-time guide runs, in front of every window: it dims all but one thing, points, speaks and
// waits. The hub makes it (GetTutorialWindow); it is no managed window. While a guide runs, the back key and offers
// wait. Guides are listed in the GuideTable.
class UITutorialWindow : public Component {
public:
    // A rectangle grown by a radius: a circle has no corner size.
    struct Hole {
        float radius = 0;
        Vec2 cornerSize;
    };
    // How long the player gets to read before a tap counts.
    static constexpr float readSeconds = 1;

    // Runs that guide and goes when it is over; at once, for an id that has none.
    void ShowWindow(const TutorialContextData& contextData);
    // Both end the guide where it stands, without its completion action.
    void HideWindow();
    void DestoryWindow();

    // The steps that guides are made of. Those that point at a node follow it.

    // Ends the guide before its next step once that is hidden or gone, so the guide may keep pointers to it and to what
    // holds it.
    void EndWith(Node& subject) { lifeline = subject; }
    // For a guide whose last hints leave the player free.
    void ReleaseBackKey();

    // The mask with the hole. It takes every tap but those on its pass-through target.

    // Makes it invisible.
    void Veil(Node* passThrough = nullptr);
    // These three dim the screen, and end when the hole has closed in.
    Routine Spotlight(Node& subject, Node* passThrough = nullptr);
    Routine Spotlight(Node& subject, Hole from, Hole to, float seconds, Node* passThrough = nullptr);
    Routine ButtonSpotlight(Node& button, float seconds, float fromRadius = 300, float toRadius = 150);
    // Leaves the hole where it is.
    void PassThrough(Node* target);
    void HideHole();

    // The plain mask, which takes every tap.
    enum class Shade { Clear, Dim };
    void ShowMask(Shade shade);
    void HideMask();

    // A bubble that points at what is in the spotlight, if anything is.
    void Say(std::string_view key);
    void SayAt(std::string_view key, Node& subject);
    // The large bubble of the guide character, that many units above the middle of the screen.
    void SayLarge(std::string text, float y, bool festive = false);
    void HideBubbles();

    // On what is in the spotlight.
    void HandPulse();
    void HandPulse(Node& subject, bool mirrored = false);
    // Again and again, until the hand gets something else to do. It is turned by `degrees`.
    void HandSlide(Node& from, Node& to, float seconds = 1, float degrees = 0);
    // A hand that stands at that place of the screen, for the guide to move.
    Node& ShowHand(Vec2 position);
    void HideHand();
    // Without ending what it does.
    void SetHandActive(bool active) { handImg->SetActive(active); }

    // "Pinch to zoom", or the text of that key, with two fingers that spread and close while the picture follows.
    Routine PinchDemonstration(IZoomLessonHost& level, std::string_view key = "TwoTouch");
    // Takes bubbles, hand and fingers away.
    void Hush();

    // Anywhere on the screen, also where a mask takes it.
    static Routine WaitForTap();
    // Gives the player time to read first.
    static Routine ReadAndTap();
    // The click does what it always does. The wait also ends when the button has gone.
    static Routine WaitForClick(Ref<Button> button);
    // The same for the trigger of a scene, whose `tempClickAction` it borrows.
    template <class Trigger> static Routine WaitForTriggerClick(Ref<Trigger> trigger);

    void Wake() override;
    void LateUpdate() override;

private:
    Routine Run(int guideId);
    void Finish();

    HollowOutImage* hoImg = nullptr;
    Color hoNormalColor;
    Image* m_Mask = nullptr;
    GuideBubble* dialog = nullptr;
    Node* m_HeadDialog = nullptr;
    Node* m_ChristmasHeadDialog = nullptr;
    Label* m_HeadDialogText = nullptr;
    Node* handImg = nullptr;
    Node* zoomAim = nullptr;
    Ref<Node> focus;
    Ref<Node> handTarget;
    Tween handtwe;
    std::optional<Ref<Node>> lifeline;
    bool isBehind = false; // of what interrupts the guide
    Action callback;
};

template <class Trigger> Routine UITutorialWindow::WaitForTriggerClick(Ref<Trigger> trigger) {
    const Object waiting;
    bool clicked = false;
    if (trigger)
        trigger->tempClickAction = WhileAlive(waiting, [&clicked] { clicked = true; });
    co_await WaitUntil([&] { return clicked || !trigger; });
    if (trigger)
        trigger->tempClickAction = {};
}

} // namespace vistrel
