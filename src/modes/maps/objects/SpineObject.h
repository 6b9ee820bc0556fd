#pragma once

#include "modes/maps/data/MapPackage.h"
#include "modes/maps/objects/TargetObject.h"

namespace vistrel::maps {

struct SpineAnimationDef {
    static constexpr const char* Animation_Idle = "idle";
    static constexpr const char* Animation_Walk = "walk";
    static constexpr const char* Animation_Special = "special";
    static constexpr const char* Animation_Off = "off";
    static constexpr const char* Animation_On = "on";
    static constexpr const char* Animation_Stop = "stop";
    static constexpr const char* Animation_Stop2 = "stop2";
};

// A character of a map, made of one or more skeletons. It stands, walks to and fro, answers a tap, or hides a target:
// it then plays "off" until it is tapped, "on" and "stop", and "stop2" once the target is there.
class SpineObject : public Component, private SpineAnimationDef {
public:
    // What has become of the target that it hides, if it has one.
    enum class Past { Waiting, Found, FromOtherLevel };

    // A new one, placed as its record says and on its parent's layer. Its template is "maps/TargetTriggerObj".
    static SpineObject& Create(const SpineData& data, const MapPackage& package, Node& parent, Past past = {});

    bool HasTriggerTar() const { return Data.TargetData && !Data.TargetData->ResName.empty(); }
    void SetPos();

    // On every skeleton that has it. An empty name means the one of its type.
    void Play(std::string_view ani, bool loop);
    void PlayDefault();
    void PlayIdle();

    // It has been tapped.
    void ClickCheck();
    // Once its target is there, the mark is the target's.
    void ShowHint(bool flag);

    bool CheckWalk() const { return !Data.MovePoints.empty() && !First().WalkName().empty(); }
    // A frame of its walk. Whoever made it calls this.
    void OnUpdate();

    SpineData Data;
    std::vector<Skeleton*> Skeletons; // the first is on its own node
    BoxCollider* Box = nullptr;
    Ref<TargetObject> TargetObj; // none once that has been found
    bool isTriggerAni = false;   // between the tap and the target's appearance

    // Spares: nothing in the game calls these.

    // The same with pauses of two seconds, turning only at the ends of its path.
    void Walk(float timeDelta);
    // For authoring: writes its places back into its record. True when it has a target.
    bool SaveConfig();

private:
    const SpineData::AnimationConfig& First() const { return Data.AnimationConfigs.front(); }
    void Init(const MapPackage& package);
    void SpawnTarget(const MapPackage& package);
    void CanClick();
    void OnTriggerClick();
    void OnNormalClick();
    void OnAnimationComplete(const std::string& name);
    void PlayWalk();
    // False past an end of its path.
    bool StepAlongPath(float seconds);
    // True when the pause is over, and it has turned round.
    bool Rest(float seconds, float pauseSeconds);

    Past past = Past::Waiting;
    int MoveIndex = 0;
    float IdleTime = 0; // left of the pause
    float ScaleX = 1;   // with which it faces left
    bool Revese = false;
    bool IsWalk = false;
    bool IsPlaySpecial = false;
};

} // namespace vistrel::maps
