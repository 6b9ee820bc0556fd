#pragma once

#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "modes/maps/shell/UIBase1.h"

// The small moving parts of the find-large interface.

namespace vistrel::maps {

// A picture that is hidden at other times goes from one node to another of its panel, wherever those move meanwhile.
Tween FlyBetween(Node& flier, const Node& from, const Node& to, float seconds);

// The bubble over the place of a find.
class TargetTip : public UIBase1 {
public:
    // It stays on that point of the camera's world.
    void Show(const Camera& camera, Vec2 world, SpritePtr icon, int foundCount, int needCount);
    void Hide();

    void LateUpdate() override;

private:
    using UIBase1::Show;

    Ref<const Camera> camera;
    Vec2 place;
    bool IsShow = false;
};

// The clouds that close over a map while it loads. They take all taps, and show how far a download has come.
class Yun : public Component {
public:
    void Show(Action call);
    void Hide(Action call = {});

    void Update() override;

private:
    void Move(float cloudX, float alpha, float seconds, Action call);
};

class LevelFinishAni : public Component {
public:
    // For a finished level.
    void Show(bool flag);
    // For a finished mini-map.
    void ShowMiniFinsh(bool flag, Action call = {});

private:
    void Play(const char* skeleton, const char* animation, bool shown);
};

} // namespace vistrel::maps
