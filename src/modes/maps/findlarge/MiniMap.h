#pragma once

#include "engine/draw/Camera.h"
#include "modes/maps/findlarge/MiniSpGuide.h"
#include "modes/maps/objects/SpineObject.h"

#include <set>

namespace vistrel::maps {

// Plays a mini-map: a small scene whose objects follow chains of steps. A chain waits for the player at taps, holds
// and drags, and for time at delays and tweens; at its end it yields its target. A chain that names an object which
// the scene lacks is left out.
class MiniMap : public Component {
public:
    using Kind = TriggerEvent::TriggerOperateType;

    // On the node that MapPackage has made. The chains keep their state in `data`; it and `targets` outlive the scene.
    void Init(MiniMapData& data, MapPackagePtr package, const std::map<std::string, TargetData>& targets,
              const Camera& camera);

    void OnTouchBegin(Vec2 screenPixel);
    void OnSwip(Vec2 screenPixel);
    void OnTouchEnd(Vec2 screenPixel);
    // Ends a drag or a hold as if the finger had lifted.
    void LetGo();
    // The topmost object there that takes touches; null when there is none.
    Node* ObjectAt(Vec2 screenPixel) const;

    // The step at which an object waits for the player; null when it does not.
    const TriggerEvent* WaitingStep(const Node& object) const;
    // A target that its chain has left to be tapped.
    bool IsCollectable(const Node& object) const { return revealed.contains(object.name); }
    // Once every target is found, turns the scene grey and answers true, once.
    bool CheckIsAllFound();

    // Starts a hint, which follows its chain until the target is collected. False when no chain is left
    // for one.
    bool ShowMiniSpTip();
    bool IsHintShowing() const { return hinted != nullptr; }

    void Update() override;

    // For an editor, which sets it before Init: the scene is laid out as its records say, and nothing in it plays.
    bool IsEdit = false;
    std::function<void(Node& object, const TargetData& record)> onCollect;
    std::vector<TargetData> GoalTarList;

    // Spares: nothing in the game calls these.

    // Back to how it began.
    void ResetPos();

private:
    // Owners that must all be dragged home before the key member's chain goes on.
    struct DragGroup {
        std::vector<MiniData*> members;
        std::set<const MiniData*> done;
        MiniData* key = nullptr;
        bool IsShowHint = false;

        bool IsAllDone() const { return done.size() == members.size(); }
    };

    // Null when there is none.
    Node* Find(const std::string& name) const;
    MiniData* ChainOf(const Node& owner) const;
    DragGroup* GroupOf(const MiniData& chain);
    MiniData* WaiterFor(const MiniData& chain) const;

    bool IsComplete(const MiniData& chain) const;
    bool IsFound(const std::string& targetName) const;
    void JoinGroups(MiniData& chain);
    void InitTar();
    void SetObjParam(Node& object) const;

    void TriggerNextStep(MiniData& chain);
    void RunStep(MiniData& chain, const TriggerEvent& step);
    void DragGroupCheck(MiniData& chain, DragGroup& group);
    void EndChain(MiniData& chain);
    void Collect(Node& target);

    // False when no target comes of that chain.
    bool BeginHint(MiniData& chain);
    // The chain that the player is to work on for this one; null when no target comes of it.
    MiniData* ChainToHint(MiniData& chain);
    void ShowEventHint();

    MiniMapData* MiniData_ = nullptr;
    MapPackagePtr package;
    const std::map<std::string, TargetData>* targets = nullptr;
    const Camera* camera = nullptr;

    std::map<std::string, Ref<Node>> ChildDic;
    std::vector<MiniData*> chains;
    std::vector<SpineObject*> SpineObjList;
    std::map<std::string, DragGroup> Dic_DragGroup;
    std::set<std::string> raisedTags;
    std::set<std::string> revealed;
    bool isFinished = false;

    Node* CurDragObj = nullptr;
    Node* CurPressObj = nullptr;
    float m_pressTime = 0;

    MiniSpGuide* MiniSpTip = nullptr;
    MiniData* hinted = nullptr;
    size_t hintTurn = 0; // which member of a drag group the hand shows next
};

} // namespace vistrel::maps
