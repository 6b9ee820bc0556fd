#pragma once

// What the windows of both pet systems have on their stage: the pet, and its speech bubble.

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {
class Label;
class Skeleton;
} // namespace vistrel

namespace vistrel::museum {

// Lets the skeleton on its child "Body" walk on the spot and rest by turns.
class PetFigure : public Component {
public:
    struct Habits {
        const char* walk = "";
        const char* rest = "";
        float restSeconds = 0;
    };

    // Ends the phase that is under way. A name without a skeleton leaves the stage empty.
    void Show(std::string_view skeletonName, Habits newHabits);
    void Hide() { Show({}, {}); }
    // Interrupts it for so long, after which it rests. What is playing already only gets more time.
    void PlayAnim(std::string_view animName, float duration, Action complete = {});
    // From its feet to the tip of its nose.
    float Reach() const;

    void Wake() override;
    void Update() override;

private:
    void BeginPhase(std::string_view animName, float duration);

    Skeleton* component = nullptr;
    Habits habits;
    float secondsLeft = 0;
    bool restsNext = true;
    Action animCompleteAction;
};

// Now and then shows a line that suits the pet's mood in its child "Bubble".
class PetSpeech : public Component {
public:
    enum State { Stroked, Happy, Content, Sad };
    static State StateOf(int mood, bool isPressed);

    // While this gives no state, the pet says nothing.
    std::function<std::optional<State>()> getState;
    float dialogInterval = 3; // until the next line

    void CloseDialog();

    void Wake() override;
    void Update() override;

    template <class F> friend void Describe(F& f, PetSpeech& r) { f("dialogInterval", r.dialogInterval); }

private:
    void Say(State state);

    Node* m_Dialog = nullptr;
    Label* m_DialogText = nullptr;
    float dialogTimer = 0;
    Tween showing;
};

} // namespace vistrel::museum
