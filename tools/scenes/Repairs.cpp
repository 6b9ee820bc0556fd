/*
 * Joins each goal to one other clip: both get the goal's name as their pair name and the same
 * trigger keys, and a last pass looks for goals left alone.
 */
#include "scenes/Repairs.h"

#include "base/Files.h"

namespace vistrel::tools {

// Has to run after the script is read, which marks the goals, and before the clips are written.
void PairGoals(Scene& scene) {
    for (const Sentence& sentence : scene.foreign) {
        Words words(sentence);
        words.Take("pair");
        SceneClip& goal = scene.Clip(words);
        if (!words.Take("with"))
            throw words.Expected("with");
        SceneClip& part = scene.Clip(words);
        words.ExpectEnd();
        // Naming one clip twice fails here too, as it cannot be both a goal and none.
        if (!goal.isGoal || part.isGoal || !goal.pairName.empty() || !part.pairName.empty())
            throw words.Error("a pair is a goal and a clip that is none, and neither is in another pair");
        for (SceneClip* clip : {&goal, &part}) {
            clip->pairName = goal.name;
            clip->trigger.Set("goalItem", true);
            clip->trigger.Set("isOperateTarget", true);
        }
    }
    for (const SceneClip* goal : scene.goals)
        if (goal->pairName.empty())
            throw ContentError(scene.soundFolder.string() + ".scene", 0, "the goal \"" + goal->name + "\" has no pair");
}

} // namespace vistrel::tools
