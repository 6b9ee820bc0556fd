#pragma once

#include "engine/motion/Routine.h"
#include "engine/motion/Tween.h"
#include "modes/stories/DetectiveManager.h"

namespace vistrel {
class BaseMenuRect;
class GuideBubble;
class HollowOutImage;
} // namespace vistrel

namespace vistrel::stories {

// The overlay of one step of the tutorial. However it is closed, it gives back what the step has locked.
class DetectiveTutorial : public Component {
public:
    // Step 1, which the list ends when a story is entered.
    void ShowListStep(BaseMenuRect& list, Node& firstCell);
    // Steps 2 to 5. The window closes the overlay before it lets go of its scene.
    void Show(DelTutorialStep step, DetectiveGameWindow& playWindow);
    void Hide();

    void Wake() override;
    void LateUpdate() override;

    // Spares: nothing in the game calls these.

    // A hand that bobs beside the target. The signs, 1 or -1, mirror it.
    void ShowClickImg(Node& target, Vec2 offset, Vec2 signs);

private:
    Routine Play(DelTutorialStep step);
    Routine Step2();
    Routine Step3();
    Routine Step4();
    Routine Step5();
    Routine PointAtPanel(std::string textKey);
    Routine AwaitSlide(int clipID, std::string textKey, Vec2 way);
    void ShowHallowAtBtn(Node& target, float endRadius);
    // With a way, the hand slides along it again and again.
    void ShowHand(Node& target, Vec2 way = {});
    void HideAll();

    Node* m_Mask = nullptr;
    HollowOutImage* m_Hallow = nullptr;
    GuideBubble* m_Dialog = nullptr;
    Node* m_Hand = nullptr;
    Node* m_Finger = nullptr;
    Node* m_Horizon = nullptr;
    Ref<Node> handTarget;
    DetectiveGameWindow* window = nullptr;
    Action restore;
};

} // namespace vistrel::stories
