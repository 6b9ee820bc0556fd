#include "modes/maps/objects/SpineObject.h"

#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "modes/maps/objects/HintMark.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/SoundEffectDef.h"

namespace vistrel::maps {
namespace {

constexpr int usualOrder = 500;
constexpr std::pair<std::string_view, Vec2> fixedHintPlaces[] = {{"bingzhui", {1.06f, 2.56f}},
                                                                 {"fengling", {0, -0.35f}}};

} // namespace

SpineObject& SpineObject::Create(const SpineData& data, const MapPackage& package, Node& parent, Past past) {
    Node& node = CommonUtils::Instantiate("TargetTriggerObj", parent);
    node.name = data.ResName;
    SpineObject& group = node.GetOrAdd<SpineObject>();
    group.Data = data.Copy();
    group.past = past;
    group.Init(package);
    node.SetLayers(parent.layer);
    return group;
}

void SpineObject::Init(const MapPackage& package) {
    if (Data.AnimationConfigs.empty())
        Data.AnimationConfigs.emplace_back();
    for (const SpineData::AnimationConfig& config : Data.AnimationConfigs) {
        Node& node = Skeletons.empty() ? GetNode() : GetNode().AddChild(config.SpinePath);
        Skeleton& skeleton = node.GetOrAdd<Skeleton>();
        skeleton.sortingOrder = config.Layer        ? config.Layer
                                : Skeletons.empty() ? usualOrder
                                                    : Skeletons[0]->sortingOrder;
        package.Dress(skeleton, config.SpinePath);
        Skeletons.push_back(&skeleton);
        if (past != Past::Waiting)
            break;
    }
    Box = &GetNode().GetOrAdd<BoxCollider>();
    SetPos();
    ScaleX = std::abs(GetNode().Scale().x) * (Data.LookRight ? -1 : 1);
    Skeletons.back()->onComplete.Add(this, [this](const std::string& name) { OnAnimationComplete(name); });
    if (past == Past::Waiting && HasTriggerTar())
        SpawnTarget(package);
    CanClick();
    PlayDefault();
}

void SpineObject::SpawnTarget(const MapPackage& package) {
    Data.TargetData->tType = TargetType::TargetType_Target;
    TargetObject& target = TargetObject::Create(*Data.TargetData, GetNode());
    target.Data.ObtainType = TargetObtainType::TargetGetType_Trigger;
    package.Dress(*target.Image, target.Data.ResName);
    target.Image->sortingOrder = usualOrder + 1;
    target.SetParam();
    target.SetNodeActive(false);
    TargetObj = target;
}

void SpineObject::SetPos() {
    Node& node = GetNode();
    node.SetPosition(Data.MovePoints.empty() ? Data.Pos : Data.MovePoints.front());
    node.SetEuler(Data.Rotation);
    if (Data.Scale != Vec2{})
        node.SetScale(Data.Scale);
    for (size_t i = 1; i < Skeletons.size(); ++i)
        Skeletons[i]->GetNode().SetPosition(Data.AnimationConfigs[i].Pos);
}

// Animations

void SpineObject::Play(std::string_view ani, bool loop) {
    if (ani.empty() && Data.SpType == SpineData::SpineType::Normal)
        ani = Animation_Idle;
    else if (ani.empty() && Data.SpType == SpineData::SpineType::Trigger)
        ani = past == Past::FromOtherLevel && HasTriggerTar() ? Animation_Stop : Animation_Off;
    for (size_t i = 0; i < Skeletons.size(); ++i)
        if (Data.AnimationConfigs[i].Has(ani))
            Skeletons[i]->Play(ani, loop ? Skeleton::forEver : 1);
}

void SpineObject::PlayDefault() {
    if (Data.MovePoints.empty())
        PlayIdle();
    else
        PlayWalk();
}

void SpineObject::PlayWalk() {
    Play(CheckWalk() ? First().WalkName() : Animation_Walk, true);
}

void SpineObject::PlayIdle() {
    if (HasTriggerTar())
        Play(past == Past::Waiting ? "" : Animation_Stop, true);
    else if (!First().DefaultAnim.empty())
        Play(First().DefaultAnim, true);
    else
        Play(First().Has(Animation_Idle) ? Animation_Idle : Animation_Off, true);
}

void SpineObject::OnAnimationComplete(const std::string& name) {
    if (name == Animation_On) {
        Play(Animation_Stop, false);
    } else if (name == Animation_Stop) {
        if (TargetObj)
            TargetObj->ShowImmediately();
        isTriggerAni = false;
        for (size_t i = 1; i < Skeletons.size(); ++i)
            Skeletons[i]->SetNodeActive(false);
        Play(Animation_Stop2, false);
    } else if (name == Animation_Special) {
        IsPlaySpecial = false;
        Play(Animation_Idle, true);
    }
}

// Taps and hints

void SpineObject::CanClick() {
    Box->SetEnabled(TargetObj || First().Has(Animation_Special) || Data.ResName == "niu");
}

void SpineObject::ClickCheck() {
    if (TargetObj)
        OnTriggerClick();
    else if (!IsWalk)
        OnNormalClick();
}

void SpineObject::OnTriggerClick() {
    Box->SetEnabled(false);
    ShowHint(false);
    isTriggerAni = true;
    Play(Animation_On, false);
}

void SpineObject::OnNormalClick() {
    if (First().Has(Animation_Special)) {
        if (std::exchange(IsPlaySpecial, true))
            return;
        Play(Animation_Special, false);
    }
    SoundEffectDef::PlayCharEff(Data.ResName);
}

void SpineObject::ShowHint(bool flag) {
    Data.IsShowHint = flag;
    if (TargetObj && TargetObj->GetNode().IsActiveSelf())
        return TargetObj->ShowHint(flag);
    HintMark& mark = *Child<HintMark>(HintMark::nodeName);
    Vec2 place{0, Box->LocalRect().Size().y / 2};
    for (const auto& [name, fixed] : fixedHintPlaces)
        if (name == Data.ResName)
            place = fixed;
    mark.GetNode().SetPosition(place);
    mark.Show(flag);
}

// Walking

void SpineObject::OnUpdate() {
    if (Data.MovePoints.empty())
        return;
    Node& node = GetNode();
    const float x = node.Position().x;
    if (!StepAlongPath(Time::Delta()))
        Rest(Time::Delta(), IsWalk ? Random::Range(3, 6) : 0);
    else if (node.Position().x != x)
        node.SetScale({node.Position().x < x ? ScaleX : -ScaleX, node.Scale().y});
}

// At one unit a second.
bool SpineObject::StepAlongPath(float seconds) {
    if (MoveIndex < 0 || MoveIndex >= std::ssize(Data.MovePoints))
        return false;
    IsWalk = true;
    const Vec2 goal = Data.MovePoints[MoveIndex];
    const Vec2 way = goal - GetNode().Position();
    const bool arrives = way.Length() <= seconds;
    GetNode().SetPosition(arrives ? goal : GetNode().Position() + way * (seconds / way.Length()));
    if (arrives)
        MoveIndex += Revese ? -1 : 1;
    return true;
}

bool SpineObject::Rest(float seconds, float pauseSeconds) {
    if (std::exchange(IsWalk, false)) {
        IdleTime = pauseSeconds;
        PlayIdle();
    }
    if ((IdleTime -= seconds) > 0)
        return false;
    Revese = MoveIndex >= 0;
    MoveIndex = Revese ? static_cast<int>(Data.MovePoints.size()) - 1 : 0;
    IsPlaySpecial = false;
    PlayWalk();
    return true;
}

// Spares: nothing in the game calls these.
void SpineObject::Walk(float timeDelta) {
    if (CheckWalk() && !StepAlongPath(timeDelta) && Rest(timeDelta, 2))
        GetNode().SetScale(GetNode().Scale() * Vec2{-1, 1});
}

bool SpineObject::SaveConfig() {
    Data.Pos = GetNode().Position();
    Data.Rotation = GetNode().Euler();
    Data.Scale = GetNode().Scale();
    for (size_t i = 0; i < Skeletons.size(); ++i) {
        Data.AnimationConfigs[i].Pos = Skeletons[i]->GetNode().Position();
        Data.AnimationConfigs[i].Layer = Skeletons[i]->sortingOrder;
    }
    if (!TargetObj)
        return false;
    TargetObj->SaveConfig();
    Data.TargetData = std::make_shared<TargetData>(TargetObj->Data);
    return true;
}

} // namespace vistrel::maps
