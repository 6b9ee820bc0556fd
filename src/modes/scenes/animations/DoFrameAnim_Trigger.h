#pragma once

#include "engine/draw/Sprite.h"
#include "modes/scenes/animations/BaseAnimation_Trigger.h"

namespace vistrel::scenes {

// Runs through sprites. In the first run the clip's own sprite stands for the first of them.
class DoFrameAnim_Trigger : public BaseAnimation_Trigger {
public:
    DoFrameAnim_Trigger(ZuTrigger& clip, const anim::Frames& entry);

    void Update() override;
    void PlayAnimation(Action onComplete) override;
    // Calls the last play's completion, also when that has run before.
    void StopAnimation() override;
    void KillAnimation() override;
    void PauseAnimation() override { play = false; }
    void ResumeAnimation() override { play = true; }
    bool IsPending() const override;
    void Finish() override;
    void RestartValue() override { spriteAtlas.clear(); }

    // Spares: nothing in the game calls these.
    ClipAnimationInfo GetClipAnimation() const override;

private:
    anim::Frames entry;
    std::vector<SpritePtr> spriteAtlas; // null where a sprite is missing
    SpritePtr startSprite;
    Action tempAct;
    float timer = 0;
    size_t index = 0;
    int runCount = 0;
    bool play = false;
    bool startFrame = true;
};

} // namespace vistrel::scenes
