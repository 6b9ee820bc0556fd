// What each kind of result does. None waits for what it starts.

#include "engine/base/Random.h"
#include "engine/ui/RectClip.h"
#include "modes/scenes/animations/BaseAnimation_Trigger.h"
#include "modes/scenes/engine/ClipScene.h"
#include "shell/ads/AdManager.h"

#include <limits>

namespace vistrel::scenes {
namespace {

constexpr float shakeDegrees = 10;
constexpr float shakeSeconds = 0.15f;
constexpr int shakeSwings = 4;

int Changed(int state, const result::ChangeState& r) {
    switch (r.operationType) {
    case OperationType::Minus:
        return static_cast<int>(int64_t{state} - r.stateValue);
    case OperationType::Add:
        return static_cast<int>(int64_t{state} + r.stateValue);
    case OperationType::Set:
        return r.stateValue;
    case OperationType::Random:
        return Random::Range(r.stateValue, std::min(r.maxRandomValue, std::numeric_limits<int>::max() - 1) + 1);
    }
    return state;
}

struct Runner {
    // Animations

    void operator()(const result::Animation& r) const {
        BaseAnimation_Trigger* animation = OrSelf(r.animItemID).FindAnimation(r.animID);
        if (!animation)
            return;
        switch (r.animOpeType) {
        case AnimationOperationType::Play:
            return animation->PlayAnimation([&scene = scene, id = r.callItemID] {
                if (ZuTrigger* clip = scene.GetTriggerScriptByID(id))
                    clip->ShowItem();
            });
        case AnimationOperationType::Stop:
            return animation->StopAnimation();
        case AnimationOperationType::Pause:
            return animation->PauseAnimation();
        case AnimationOperationType::Resume:
            return animation->ResumeAnimation();
        case AnimationOperationType::Kill:
            return animation->KillAnimation();
        }
    }

    void operator()(const result::AnimationChange& r) const {
        BaseAnimation_Trigger* animation = OrSelf(r.animItemID).FindAnimation(r.animID);
        // No kind of animation stops by name.
        if (!animation || r.animOpeType == AnimationOperationType::Stop)
            return;
        if (r.animOpeType == AnimationOperationType::Play)
            animation->PlayNamed(r.animName, r.loop);
        else
            (*this)(static_cast<const result::Animation&>(r));
    }

    void operator()(const result::ShakeItemAnim& r) const {
        self.shakeTween.Kill();
        With(r.shakeAnimItemID, [&](ZuTrigger& clip) {
            Node& node = clip.GetNode();
            self.restAngle = self.restAngle.value_or(node.WorldRotation());
            node.SetWorldRotation(*self.restAngle);
            self.shakeTween = tween::Rotate(node, shakeDegrees - node.Parent()->WorldRotation(), shakeSeconds)
                                  .SetEase(Ease::Linear)
                                  .SetLoops(shakeSwings, LoopType::Yoyo);
        });
    }

    // How clips look and where they are

    void operator()(const result::ChangeSprite& r) const {
        for (const int id : r.showItemsID)
            if (scene.budget.Spend())
                With(id, &ZuTrigger::ShowItem);
        for (const int id : r.hideItemsID)
            if (scene.budget.Spend())
                With(id, &ZuTrigger::HideItem);
    }

    void operator()(const result::ChangeColor& r) const { OrSelf(r.colorTargetGoID).ChangeColor(r.targetColor); }
    void operator()(const result::ChangeRayCast& r) const { OrSelf(r.raycastItemID).ChangeRaycast(r.enable); }

    void operator()(const result::ChangePosition& r) const {
        With(r.tsfItemID, &ZuTrigger::ChangePosition, r.endValue, r.increment, r.isWorldPosition);
    }

    void operator()(const result::ChangeScale& r) const {
        With(r.tsfItemID, &ZuTrigger::ChangeScale, r.endValue, r.increment);
    }

    void operator()(const result::ChangeRotate& r) const {
        With(r.tsfItemID, &ZuTrigger::ChangeRotate, r.endValue, r.increment);
    }

    void operator()(const result::ChangeSibling& r) const {
        OrSelf(r.sibingItemID).GetNode().SetSiblingIndex(r.sibingindex);
    }

    void operator()(const result::ChangeParent& r) const {
        const ZuTrigger* child = Find(r.targetObjectID);
        const ZuTrigger* parent = Find(r.targetParentID);
        if (!child || !parent || parent->GetNode().IsWithin(child->GetNode()))
            return;
        child->GetNode().SetParent(parent->GetNode(), Node::Keep::World);
        child->GetNode().MoveToBack();
    }

    void operator()(const result::RectMask2D& r) const {
        With(r.maskId, [&](ZuTrigger& clip) { clip.GetNode().GetOrAdd<RectClip>().SetEnabled(r.isEnabled); });
    }

    void operator()(const result::AddToDragList& r) const {
        With(r.dragItemID, [&](ZuTrigger& clip) { self.dragList.Add(clip, r); });
    }

    void operator()(const result::RemoveTpDragList& r) const {
        With(r.noDragItemID, [&](ZuTrigger& clip) { self.dragList.Remove(clip); });
    }

    // The state of scripts

    void operator()(const result::ChangeState& r) const {
        int& state = OrSelf(r.stateTargetGoID).stateValue;
        state = Changed(state, r);
    }

    void operator()(const result::ExchangeStateValue& r) const {
        if (Find(r.firstItemID) && Find(r.secondItemID))
            std::swap(Find(r.firstItemID)->stateValue, Find(r.secondItemID)->stateValue);
    }

    void operator()(const result::ChangeLogicID& r) const { OrSelf(r.logicItemID).ChangeLogicID(r.logicid); }

    void operator()(const result::ResetDurTimmer& r) const {
        With(r.durTarID, [](ZuTrigger& clip) { clip.conditionTimerPro = 0; });
    }

    // The stage

    void operator()(const result::ChangeRoom& r) const { scene.ChangeRoom(r.roomMessage); }
    void operator()(const result::TheScrollActive& r) const { scene.ActiveScroll(r.activeScroll); }
    void operator()(const result::TutorialRecover&) const { scene.RecoverTutorialTrigger(); }

    void operator()(const result::FocusWithScroll& r) const {
        const ScrollFocus& focus = r.scrollFocus;
        With(focus.focusTriId, [&](ZuTrigger& clip) { scene.FocusWithTrigger(clip, focus.moveSp, focus.ease); });
    }

    void operator()(const result::Tutorial& r) const {
        scene.RecoverTutorialTrigger();
        for (const int id : r.tutorialsId)
            if (scene.budget.Spend())
                With(id, [&](ZuTrigger& clip) { scene.Tutorial(clip); });
    }

    // The window and the device

    void operator()(const result::ShowingItemForbid& r) const { scene.host.ShowingItemForbid(r.showingItemID); }
    void operator()(const result::ShowingItemFree&) const { scene.host.ShowingItemFree(); }
    void operator()(const result::Blink& r) const { scene.host.Blink(r.blinkDurtime); }
    void operator()(const result::MobileVibration& r) const { scene.Vibrate(r.vibCount); }

    // The next one only after a touch, or a script could ask for one after the other and never let the player go.
    void operator()(const result::IncentiveVideo& r) const {
        if (std::exchange(scene.mayAskForVideo, false))
            AdManager::I().OpenDecodeIncentiveVideo(r.incentiveId);
    }

    void operator()(const result::PlaySound& r) const {
        if (r.soundOpeType == AnimationOperationType::Play)
            scene.host.PlaySound(r.soundName, r.soundLoop);
        else
            scene.host.OperateSound(r.soundName, r.soundOpeType);
    }

    void operator()(const result::InvokeAction& r) const {
        if (r.actionTriggerId > 0)
            scene.host.InvokeAction(r);
    }

    void operator()(const result::TargetComplete& r) const {
        With(r.completeTargetID, [&](ZuTrigger& clip) {
            clip.HideItem();
            scene.host.FixgameGoalItemFound(clip);
        });
    }

    void operator()(const result::Immovable& r) const {
        With(r.immovableItemId, [&](ZuTrigger& clip) { scene.host.SetImmovableItem(clip); });
    }

    // These are only kept in the files.
    void operator()(const result::ShowTip&) const {}
    void operator()(const result::GetProps&) const {}
    void operator()(const UnknownKind&) const {}

    // When an id names no clip, some kinds act on their own clip and the others do nothing.
    ZuTrigger* Find(int id) const { return scene.GetTriggerScriptByID(id); }
    ZuTrigger& OrSelf(int id) const { return Find(id) ? *Find(id) : self; }

    template <class Step, class... Arguments> void With(int id, Step step, Arguments... arguments) const {
        if (ZuTrigger* clip = Find(id))
            std::invoke(step, *clip, arguments...);
    }

    ZuTrigger& self;
    ClipScene& scene;
};

} // namespace

void ZuTrigger::TriggerResultHandle(const Results& results) {
    const ScriptBudget::Call call(scene.budget);
    for (const TriggerResult& result : results)
        if (!scene.dialect.idleResults.Has(result.Type()) && scene.budget.Spend())
            std::visit(Runner{*this, scene}, result.effect);
}

} // namespace vistrel::scenes
