#include "modes/maps/findlarge/MiniMap.h"

#include "engine/base/Time.h"
#include "engine/ui/RectClip.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/shell/AppStart.h"

namespace vistrel::maps {
namespace {

using Kind = MiniMap::Kind;
using TargetGet = MiniData::TargetGet;

bool IsDrag(Kind kind) {
    return kind == Kind::Drag || kind == Kind::DragGroup;
}

bool IsForPlayer(Kind kind) {
    return kind == Kind::Touch || kind == Kind::Press || IsDrag(kind);
}

// Large enough for a finger.
void MakeTappable(Node& object) {
    BoxCollider& box = object.GetOrAdd<BoxCollider>();
    const Vec2 size = box.LocalRect().Size();
    box.size = Vec2{std::max(size.x, 1.35f), std::max(size.y, 1.2f)};
    box.SetEnabled(true);
}

} // namespace

// Setting up

void MiniMap::Init(MiniMapData& data, MapPackagePtr mapPackage, const std::map<std::string, TargetData>& levelTargets,
                   const Camera& miniMapCamera) {
    MiniData_ = &data;
    package = std::move(mapPackage);
    targets = &levelTargets;
    camera = &miniMapCamera;

    Node& scene = GetNode();
    scene.SetLayers(MapLayer::MiniGame);
    scene.SetSize(MapPackage::miniMapSize);
    scene.Add<RectClip>();
    if (IsEdit)
        return;
    for (const SpineData& figure : data.SpineObjList)
        SpineObjList.push_back(&SpineObject::Create(figure, *package, scene));
    for (const auto& child : scene.Children())
        ChildDic.emplace(child->name, *child);
    MiniSpTip = &MiniSpGuide::Create(scene);

    std::set<std::string> listed;
    for (MiniData& chain : data.MiniDatas) {
        if (!IsComplete(chain))
            continue;
        chains.push_back(&chain);
        JoinGroups(chain);
        if (!chain.TargetName.empty() && listed.insert(chain.TargetName).second)
            GoalTarList.push_back(targets->at(chain.TargetName));
    }
    InitTar();
}

bool MiniMap::IsComplete(const MiniData& chain) const {
    const auto isKnown = [this](const std::string& name) { return name.empty() || Find(name); };
    return Find(chain.ChildName) && isKnown(chain.TargetName) &&
           std::ranges::all_of(chain.TriggerEvents, [&](const TriggerEvent& step) {
               return isKnown(step.ChildName) && (step.OpTyps != Kind::ParentChange || Find(step.ParentName));
           });
}

// The key member is the one with a target, or else one that has more to do.
void MiniMap::JoinGroups(MiniData& chain) {
    for (const TriggerEvent& step : chain.TriggerEvents) {
        if (step.OpTyps != Kind::DragGroup)
            continue;
        DragGroup& group = Dic_DragGroup[step.GroupName];
        group.members.push_back(&chain);
        const bool goesOn = &step != &chain.TriggerEvents.back() || !chain.EventTag.empty();
        if (!chain.TargetName.empty() || (!group.key && goesOn))
            group.key = &chain;
    }
}

void MiniMap::InitTar() {
    for (BoxCollider* box : GetNode().GetAll<BoxCollider>())
        box->SetEnabled(false);
    for (MiniData* chain : chains) {
        chain->EventStepIndex = 0;
        Node& owner = *Find(chain->ChildName);
        MakeTappable(owner);
        if (Node* target = Find(chain->TargetName); target && chain->GType != TargetGet::None)
            target->SetActive(chain->DefaultState == MiniData::TargetStartState::Show);
        const auto animated = std::ranges::find(chain->TriggerEvents, Kind::AnimatorAnimation, &TriggerEvent::OpTyps);
        if (Skeleton* skeleton = owner.Get<Skeleton>(); skeleton && animated != chain->TriggerEvents.end())
            skeleton->Play(animated->AnimationNameDefault);
    }
    // Of what was found on an earlier visit, nothing is left to do.
    for (const MiniData* chain : chains) {
        const DragGroup* group = GroupOf(*chain);
        if (IsFound(chain->TargetName)) {
            Find(chain->TargetName)->SetActive(false);
            raisedTags.insert(chain->EventTag);
        }
        if (IsFound(chain->TargetName) || (group && group->key && IsFound(group->key->TargetName)))
            Find(chain->ChildName)->SetActive(false);
    }
}

void MiniMap::SetObjParam(Node& object) const {
    if (SpineObject* figure = object.Get<SpineObject>())
        return figure->SetPos();
    for (const TargetDataPtr& layout : MiniData_->Children)
        if (layout->Name == object.name) {
            SpriteRenderer& renderer = *object.Get<SpriteRenderer>();
            package->Dress(renderer, layout->ResName);
            renderer.sortingOrder = layout->Layer;
            object.SetPosition(layout->Pos);
            object.SetEuler(layout->Rotation);
            object.SetScale(layout->Scale);
        }
}

// Looking up

Node* MiniMap::Find(const std::string& name) const {
    const auto found = ChildDic.find(name);
    return found == ChildDic.end() ? nullptr : found->second.Get();
}

MiniData* MiniMap::ChainOf(const Node& owner) const {
    const auto found = std::ranges::find(chains, owner.name, &MiniData::ChildName);
    return found == chains.end() ? nullptr : *found;
}

MiniMap::DragGroup* MiniMap::GroupOf(const MiniData& chain) {
    const auto step = std::ranges::find(chain.TriggerEvents, Kind::DragGroup, &TriggerEvent::OpTyps);
    return step == chain.TriggerEvents.end() ? nullptr : &Dic_DragGroup.at(step->GroupName);
}

MiniData* MiniMap::WaiterFor(const MiniData& chain) const {
    const auto found = std::ranges::find(chains, chain.EventTag, &MiniData::EventTagCheck);
    return chain.EventTag.empty() || found == chains.end() ? nullptr : *found;
}

bool MiniMap::IsFound(const std::string& targetName) const {
    return targets->contains(targetName) && MapSaveManager::I().IsFound(targets->at(targetName));
}

const TriggerEvent* MiniMap::WaitingStep(const Node& object) const {
    const MiniData* chain = ChainOf(object);
    const TriggerEvent* step = chain ? chain->CurEvent() : nullptr;
    if (!step || !IsForPlayer(step->OpTyps))
        return nullptr;
    const bool isGated = !chain->EventTagCheck.empty() && !raisedTags.contains(chain->EventTagCheck);
    const bool isHome = step->OpTyps == Kind::DragGroup && Dic_DragGroup.at(step->GroupName).done.contains(chain);
    return isGated || isHome ? nullptr : step;
}

Node* MiniMap::ObjectAt(Vec2 screenPixel) const {
    const Vec2 world = camera->ToWorld(screenPixel);
    const bool isInScene = GetNode().WorldBounds().Contains(world);
    const BoxCollider* box = isInScene ? BoxCollider::TopAt(world, 1 << MapLayer::MiniGame) : nullptr;
    return box ? &box->GetNode() : nullptr;
}

// The steps

void MiniMap::TriggerNextStep(MiniData& chain) {
    const TriggerEvent* step = chain.CurEvent();
    if (!step)
        return;
    if (step->OpTyps != Kind::DragGroup || Dic_DragGroup.at(step->GroupName).IsAllDone())
        ++chain.EventStepIndex;
    if (const TriggerEvent* next = chain.CurEvent())
        RunStep(chain, *next);
    else
        EndChain(chain);
    if (hinted && (hinted == &chain || (GroupOf(chain) && GroupOf(chain) == GroupOf(*hinted))))
        ShowEventHint();
}

void MiniMap::RunStep(MiniData& chain, const TriggerEvent& step) {
    Node& object = *Find(step.ChildName.empty() ? chain.ChildName : step.ChildName);
    SpriteRenderer& renderer = *object.Get<SpriteRenderer>();
    const Vec2 value{step.Vec3.x, step.Vec3.y};
    // A timer of its own, since a target that is collected meanwhile loses its tweens. It runs in a closed scene too.
    const auto advanceIn = [&](float seconds) {
        tween::Delay(this, seconds, [this, &chain] { TriggerNextStep(chain); });
    };

    switch (step.OpTyps) {
    case Kind::DragGroup:
        return DragGroupCheck(chain, Dic_DragGroup.at(step.GroupName));
    case Kind::Delay:
        return advanceIn(step.DelayTime);
    case Kind::Rotate:
        tween::Rotate(object, step.Vec3, step.Duration);
        return advanceIn(step.Duration);
    case Kind::Position:
        tween::Move(object, value, step.Duration);
        return advanceIn(step.Duration);
    case Kind::Scale:
        tween::Scale(object, value, step.Duration);
        return advanceIn(step.Duration);
    case Kind::Fade:
        tween::Fade(renderer, step.Fade, step.Duration);
        return advanceIn(step.Duration);
    case Kind::AnimatorAnimation:
        if (Skeleton* skeleton = object.Get<Skeleton>())
            skeleton->Play(step.AnimationName);
        break;
    case Kind::ChangeSprite:
        package->Dress(renderer, step.SpriteName);
        break;
    case Kind::ParentChange:
        object.SetParent(*Find(step.ParentName), Node::Keep::World);
        break;
    case Kind::Show:
        object.SetActive(step.Show);
        break;
    case Kind::LayerChange:
        break;
    default: // the player's steps wait; Callback and Display stop the chain for good
        return;
    }
    TriggerNextStep(chain);
}

void MiniMap::DragGroupCheck(MiniData& chain, DragGroup& group) {
    if (&chain != group.key)
        Find(chain.ChildName)->Get<BoxCollider>()->SetEnabled(false);
    if (group.done.insert(&chain).second && group.IsAllDone() && group.key)
        TriggerNextStep(*group.key);
}

void MiniMap::EndChain(MiniData& chain) {
    Find(chain.ChildName)->Get<BoxCollider>()->SetEnabled(false);
    raisedTags.insert(chain.EventTag);
    Node* target = Find(chain.TargetName);
    if (!target || chain.GType == TargetGet::None || IsFound(chain.TargetName))
        return;
    target->SetActive(true);
    if (chain.GType == TargetGet::Direct)
        return Collect(*target);
    target->GetOrAdd<BoxCollider>().SetEnabled(true);
    revealed.insert(target->name);
}

void MiniMap::Collect(Node& target) {
    revealed.erase(target.name);
    Invoke(onCollect, target, targets->at(target.name));
    if (hinted && hinted->TargetName == target.name) {
        hinted = nullptr;
        ShowEventHint();
    }
}

bool MiniMap::CheckIsAllFound() {
    if (IsEdit || isFinished ||
        !std::ranges::all_of(*targets, [this](const auto& entry) { return IsFound(entry.first); }))
        return false;
    for (SpriteRenderer* renderer : GetNode().GetAll<SpriteRenderer>())
        renderer->grey = true;
    return isFinished = true;
}

// Touches

void MiniMap::OnTouchBegin(Vec2 screenPixel) {
    LetGo();
    Node* object = ObjectAt(screenPixel);
    const TriggerEvent* step = object ? WaitingStep(*object) : nullptr;
    if (step && IsDrag(step->OpTyps))
        CurDragObj = object;
    else if (step && step->OpTyps == Kind::Press)
        CurPressObj = object;
}

void MiniMap::OnSwip(Vec2 screenPixel) {
    if (CurDragObj)
        CurDragObj->SetWorldPosition(camera->ToWorld(screenPixel));
}

void MiniMap::Update() {
    const TriggerEvent* step = CurPressObj ? WaitingStep(*CurPressObj) : nullptr;
    if (step && step->OpTyps == Kind::Press && (m_pressTime += Time::Delta()) >= step->PressTime) {
        m_pressTime = 0;
        TriggerNextStep(*ChainOf(*CurPressObj));
    }
    for (SpineObject* figure : SpineObjList)
        figure->OnUpdate();
}

// What lies under the finger as it lifts has been tapped, wherever the touch began.
void MiniMap::OnTouchEnd(Vec2 screenPixel) {
    if (CurDragObj || CurPressObj)
        return LetGo();
    Node* touched = ObjectAt(screenPixel);
    const TriggerEvent* step = touched ? WaitingStep(*touched) : nullptr;
    if (step && step->OpTyps == Kind::Touch)
        TriggerNextStep(*ChainOf(*touched));
    else if (touched && IsCollectable(*touched))
        Collect(*touched);
}

void MiniMap::LetGo() {
    m_pressTime = 0;
    Node* dragged = std::exchange(CurDragObj, nullptr);
    Node* held = dragged ? dragged : std::exchange(CurPressObj, nullptr);
    const TriggerEvent* step = held ? WaitingStep(*held) : nullptr;
    if (!step)
        return;
    MiniData& chain = *ChainOf(*held);
    if (dragged) {
        const bool isHome = (held->Position() - step->DragPoint_End).Length() < std::max(step->Drage_Range, 1.f);
        held->SetPosition(isHome ? step->DragPoint_End : step->DragPoint_Start);
        if (isHome)
            TriggerNextStep(chain);
    } else if (step->OpTyps == Kind::Press && !step->GroupName.empty()) {
        chain.EventStepIndex = 0;
        SetObjParam(*held);
    }
}

// Hints

bool MiniMap::ShowMiniSpTip() {
    for (MiniData* chain : chains) {
        const DragGroup* group = GroupOf(*chain);
        if (hinted || chain->IsShowHint || !chain->EventTagCheck.empty() || (group && group->IsShowHint) ||
            !BeginHint(*chain))
            continue;
        return true;
    }
    return false;
}

bool MiniMap::BeginHint(MiniData& chain) {
    hinted = ChainToHint(chain);
    if (!hinted)
        return false;
    chain.IsShowHint = true;
    if (DragGroup* group = GroupOf(chain))
        group->IsShowHint = true;
    ShowEventHint();
    return true;
}

MiniData* MiniMap::ChainToHint(MiniData& chain) {
    MiniData* firstOpen = nullptr;
    MiniData* link = &chain;
    // No more links than chains, should tags go round in a circle.
    for (size_t links = 0; link && links < chains.size(); ++links, link = WaiterFor(*link)) {
        if (const DragGroup* group = GroupOf(*link); group && group->key)
            link = group->key;
        if (!firstOpen && link->CurEvent())
            firstOpen = link;
        // A helper that is done may name the target of the chain that waits for it.
        const bool isDoneHelper = !firstOpen && link->GType == TargetGet::None;
        if (!link->TargetName.empty() && !IsFound(link->TargetName) && !isDoneHelper)
            return firstOpen ? firstOpen : link;
    }
    return nullptr;
}

// Shows what the hinted chain waits for now, and again after each movement of the hand.
void MiniMap::ShowEventHint() {
    const MiniData* before = hinted;
    hinted = hinted ? ChainToHint(*hinted) : nullptr;
    const TriggerEvent* step = hinted ? hinted->CurEvent() : nullptr;
    const auto placeOf = [this](const std::string& name) { return GetNode().ToLocal(Find(name)->WorldPosition()); };
    if (hinted && Find(hinted->TargetName) && (!step || (hinted != before && step->IsTarClick)))
        return MiniSpTip->ShowTarget(placeOf(hinted->TargetName));
    if (!step || !IsForPlayer(step->OpTyps))
        return MiniSpTip->Hide();

    const Action again = [this] { ShowEventHint(); };
    if (!IsDrag(step->OpTyps))
        return MiniSpTip->ShowTap(placeOf(hinted->ChildName), again);
    const MiniData* mover = hinted;
    if (step->OpTyps == Kind::DragGroup) {
        const DragGroup& group = Dic_DragGroup.at(step->GroupName);
        std::vector<MiniData*> left = group.members;
        std::erase_if(left, [&](const MiniData* member) { return group.done.contains(member) || !member->CurEvent(); });
        if (!left.empty())
            mover = left[hintTurn++ % left.size()];
    }
    const Affine toScene = GetNode().World().Inverse() * Find(mover->ChildName)->Parent()->World();
    MiniSpTip->ShowDrag(toScene.Point(mover->CurEvent()->DragPoint_Start),
                        toScene.Point(mover->CurEvent()->DragPoint_End), again);
}

// Spares: nothing in the game calls these.
void MiniMap::ResetPos() {
    LetGo();
    tween::KillAll(this);
    for (const auto& [name, object] : ChildDic)
        if (object && object->IsWithin(GetNode())) {
            tween::KillAll(*object);
            object->SetParent(GetNode());
            SetObjParam(*object);
        }
    for (auto& [name, group] : Dic_DragGroup)
        group.done.clear();
    raisedTags.clear();
    revealed.clear();
    InitTar();
    if (!IsEdit)
        ShowEventHint();
}

} // namespace vistrel::maps
