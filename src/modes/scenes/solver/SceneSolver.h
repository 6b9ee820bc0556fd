#pragma once

#include "engine/data/Record.h"
#include "engine/script/Pilot.h"

namespace vistrel::scenes {

class ClipScene;
class ZuTrigger;

// The gestures that finish a level, as the content builder writes them from its script. Clips are named by their ids.
struct SceneSolution {
    struct Step {
        std::string gesture;
        std::string text; // where it stands in the script, and how it reads
        int clip = 0;
        int other = 0;
        std::vector<int> through;
        int times = 1;
        int fingers = 1;
        float x = 0; // in units of the drawing, y downward
        float y = 0;
        float amount = 0;
        float seconds = 0;

        template <class F> friend void Describe(F& f, Step& r) {
            f("gesture", r.gesture);
            f("text", r.text);
            f("clip", r.clip);
            f("other", r.other);
            f("through", r.through);
            f("times", r.times);
            f("fingers", r.fingers);
            f("x", r.x);
            f("y", r.y);
            f("amount", r.amount);
            f("seconds", r.seconds);
        }
    };

    std::vector<int> pauses; // clips that are shown while the script waits
    std::vector<Step> steps;

    // Of a level in that folder of content/levels. Throws when it has none.
    static SceneSolution Load(std::string_view folder, std::string_view asset);

    template <class F> friend void Describe(F& f, SceneSolution& r) {
        f("pauses", r.pauses);
        f("steps", r.steps);
    }
};

// Plays a solution through real input. What cannot be done throws std::runtime_error, with the step and the reason.
class SceneSolver {
public:
    SceneSolver(Pilot& pilot, ClipScene& scene, SceneSolution solution);

    // Runs after each step has settled, to answer what the window puts in the way.
    std::function<void()> afterStep;

    // From behind the last goal that is found already. With VISTREL_SOLVE_SHOTS=DIR it keeps a picture of each step.
    void PlayAll();
    // Returns as the finger lifts, with the scene still in motion.
    void Play(size_t step);
    // Lets the scene come to rest, and then runs afterStep.
    void Settle();
    size_t StepCount() const { return solution.steps.size(); }

private:
    using Step = SceneSolution::Step;

    ZuTrigger& Clip(int id) const;
    Vec2 Reach(int id);
    void ScrollTo(const Node& node);
    void Glide(Vec2 from, Vec2 to, int frames, int fingers = 1);
    Vec2 Carry(const Step& step);

    void Tap(const Step& step);
    void Drag(const Step& step);
    void Rub(const Step& step);
    void Hold(const Step& step);
    void Circle(const Step& step);
    void Pinch(const Step& step);
    void Draw(const Step& step);
    void Await(const Step& step) { Reach(step.clip); }
    void Wait(const Step& step) { pilot.Wait(step.seconds); }

    Pilot& pilot;
    Ref<ClipScene> scene;
    SceneSolution solution;
};

} // namespace vistrel::scenes
