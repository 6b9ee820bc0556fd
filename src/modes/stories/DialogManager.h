#pragma once

#include "engine/motion/Routine.h"
#include "engine/scene/Node.h"

namespace vistrel {
class Image;
class Label;
} // namespace vistrel

namespace vistrel::scenes {
class ZuTrigger;
}

namespace vistrel::stories {

struct Question {
    int id = 0;
    std::vector<scenes::ZuTrigger*> goals;
};

// The panel below the scene: the question with a slot for each piece of evidence, or a hint in their place. In a wide
// window it is a column beside the scene, with the hint below the slots.
class DialogManager : public Component {
public:
    void RefreshShow(const Question& question, std::string text);
    void ShowFound(const scenes::ZuTrigger& goal);
    // Of a goal of the question that is shown.
    Vec2 SlotPosition(const scenes::ZuTrigger& goal) const;
    void ShowTip(std::string text);
    void HideTip();
    void Hide();
    // Shows the stamp on a question that has been answered.
    Routine ShowComplete();

    // It skips the question.
    Node& GetTipBackBtn() const { return *m_BackBtn; }
    // The place of the hint while that is shown, and else of the question.
    Node& GetTulRt() const { return m_Tip->IsActiveSelf() ? *m_Tip->Child("Panel") : *m_TulRt; }

    void Wake() override;
    void Update() override { MakeRoomForTip(); }

private:
    void MakeRoomForTip();

    Node* m_Asking = nullptr;
    Label* m_QestionText = nullptr;
    Node* m_AnswersRoot = nullptr;
    Node* m_Tip = nullptr;
    Label* m_DesText = nullptr;
    Node* m_BackBtn = nullptr;
    Node* m_TulRt = nullptr;
    Image* m_CompleteIcon = nullptr;
    std::map<int, Node*> slots; // by the goal's id
};

} // namespace vistrel::stories
