#pragma once

#include "engine/base/Signal.h"
#include "engine/ui/BoxCollider.h"
#include "engine/ui/SpriteRenderer.h"
#include "modes/maps/data/TargetData.h"

namespace vistrel::maps {

// How a find pops up and flies to its icon. Durations are in seconds.
constexpr float Tar_UpScaleRate = 2.5f;
constexpr float Tar_UpScaleDuration = 0.15f;
constexpr Ease Tar_UpScaleEase = Ease::OutSine;
constexpr float Tar_UpScalePause = 0.15f;
constexpr float Tar_UpHeight = 2;
constexpr float Tar_UpDuration = 0.1f;
constexpr Ease Tar_UpMoveEase = Ease::Linear;
constexpr float Tar_ScrollDuration = 0.2f;
constexpr float Tar_PauseDuration = 0.1f;
constexpr float Tar_DownScaleRate = 0.5f;
constexpr float Tar_DownDuration = 0.35f;
constexpr Ease Tar_DownScaleEase = Ease::InSine;
constexpr Ease Tar_MoveEase = Ease::InSine;
constexpr float UI_IconScale = 1.5f;
constexpr float UI_IconScaleDuration = 0.15f;
constexpr Ease UI_ScaleEase = Ease::OutSine;

// One placed sprite with a hit box and a hint mark: a target, or a piece of decor. Its template is "maps/GoalObj".
class TargetObject : public Component {
public:
    // A new one, on its parent's layer. The caller gives it its picture, and places it.
    static TargetObject& Create(const TargetData& data, Node& parent);

    void Init(const TargetData& data);
    // Places and names it as its record says.
    void SetParam();
    // It cannot be seen or tapped until it has faded in, after that time.
    void SetShowTime(int seconds);
    // Does not call onAppeared.
    void ShowImmediately();
    void ShowHint(bool flag);

    SpriteRenderer* Image = nullptr;
    BoxCollider* Box = nullptr;
    TargetData Data;
    bool IsUsing = false; // for pools
    // At the end of SetShowTime's wait.
    Signal<> onAppeared;

    // Spares: nothing in the game calls these.

    // Makes the hit box that many times the picture.
    void SetTarSize(float rateX, float rateY);
    // For authoring: writes its place back into its record, and takes its wave from a parent named "wave_N".
    void SaveConfig();

private:
    void Appear();

    Tween m_fadeTween;
};

} // namespace vistrel::maps
