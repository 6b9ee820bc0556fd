#include "modes/scenes/engine/ZuTrigger.h"

#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "modes/scenes/animations/BaseAnimation_Trigger.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/engine/EventsOf.h"
#include "modes/scenes/watchers/Watcher.h"

#include <limits>

namespace vistrel::scenes {
namespace {

// All that begins with a press and may go on until the release.
constexpr KindSet<ActionType> wayOfAFinger{
    ActionType::PressDown,     ActionType::Press,      ActionType::PressUp,
    ActionType::BeginDrag,     ActionType::Drag,       ActionType::EndDrag,
    ActionType::Touch,         ActionType::Slide,      ActionType::MultiFinger,
    ActionType::MultiSlide,    ActionType::MultiPress, ActionType::DoubleFingerZoom,
    ActionType::Rotate,        ActionType::Erasure,    ActionType::DoubleFingerZoomPro,
    ActionType::ErasureTarget, ActionType::DrawLine};

// Ends also when a result throws, or the clip would be deaf from then on.
struct Firing {
    explicit Firing(ZuEvent& event) : event(event) { event.isFiring = true; }
    Firing(const Firing&) = delete;
    ~Firing() { event.isFiring = false; }

    ZuEvent& event;
};

bool LacksSensorFor(ActionType kind) {
    constexpr KindSet<ActionType> motions{ActionType::Shake, ActionType::Overturn, ActionType::Gyroscope,
                                          ActionType::GyroscopePro, ActionType::GyroAttitude};
    if (motions.Has(kind))
        return !Device::I().hasGyroscope;
    return kind == ActionType::PhoneCharging && Device::I().batteryStatus == BatteryStatus::Unknown;
}

} // namespace

float ComponentOf(Vec3 vector, Axis axis) {
    return axis == Axis::X ? vector.x : axis == Axis::Y ? vector.y : axis == Axis::Z ? vector.z : 0;
}

ZuTrigger::ZuTrigger(ClipScene& scene, ClipImage& image)
    : scene(scene), image(image), script(std::make_unique<TriggerInfo>()) {}

ZuTrigger::~ZuTrigger() = default;

int ZuTrigger::Id() const {
    return script->id;
}

void ZuTrigger::Load(TriggerInfo newScript, const DecodeClipData* saved) {
    *script = std::move(newScript);
    if (saved) {
        curentLogicID = saved->logicID;
        stateValue = saved->stateValue;
    }

    kinds.clear();
    KindSet<ActionType> all;
    for (Clause& clause : script->clauses) {
        KindSet<ActionType>& own = kinds.emplace_back();
        for (ZuEvent& event : clause.events) {
            if (LacksSensorFor(event.actionType)) {
                event.actionType = ActionType::Click;
                image.takesTaps = image.takesTaps || scene.dialect.opensForSensors;
            }
            if (!scene.dialect.unknownEvents.Has(event.actionType))
                own.Add(event.actionType);
        }
        all = all.With(own);
    }
    watchers = MakeWatchers(all);
    heedsDrags = all.HasAnyOf(wayOfAFinger);

    if (scene.dialect.firesCreate)
        EndCreate();
}

std::string ZuTrigger::GetSpriteName() const {
    return image.sprite ? image.sprite->name : "";
}

BaseAnimation_Trigger* ZuTrigger::FindAnimation(int animID) {
    if (!anims)
        anims = AnimationsOf(GetNode());
    const auto found = std::ranges::find(*anims, animID, &BaseAnimation_Trigger::animID);
    return found == anims->end() ? nullptr : *found;
}

// The clause machine

Clause* ZuTrigger::CurrentClause() {
    return static_cast<size_t>(curentLogicID) < script->clauses.size() ? &script->clauses[curentLogicID] : nullptr;
}

bool ZuTrigger::Awaits(ActionType kind) const {
    return static_cast<size_t>(curentLogicID) < kinds.size() && kinds[curentLogicID].Has(kind);
}

ZuEvent* ZuTrigger::FirstEvent(ActionType kind) {
    return Awaits(kind) ? &EventsOf(*CurrentClause(), kind).front() : nullptr;
}

void ZuTrigger::ChangeLogicID(int value) {
    conditionTimer = 0;
    if (value > 0) {
        curentLogicID = value;
        return;
    }
    if (curentLogicID < std::numeric_limits<int>::max())
        ++curentLogicID;
    if (script->loopLogic && !CurrentClause())
        curentLogicID = 0;
}

void ZuTrigger::Test(const Clause& clause, ZuEvent& event, Rule rule) {
    // Or a clip that hides itself in its Hide event would never be done.
    if (event.isFiring)
        return;
    std::vector<const Results*> pending;
    const ConditionState state = CheckCondition(event, pending);
    if (state == ConditionState::Fail) {
        if (rule != Rule::Held)
            Break(clause);
    } else if (state == ConditionState::Success || rule == Rule::Lenient) {
        {
            const Firing firing(event);
            for (const Results* results : pending)
                TriggerResultHandle(*results);
            TriggerResultHandle(event.results);
        }
        ChangeLogicID(0);
    }
}

void ZuTrigger::Raise(ActionType kind, Rule rule) {
    if (ZuEvent* event = FirstEvent(kind))
        Test(*CurrentClause(), *event, rule);
}

void ZuTrigger::Break(const Clause& clause) {
    if (clause.failBreak)
        ChangeLogicID(0);
}

void ZuTrigger::ClearConditionTimer() {
    const Clause* clause = CurrentClause();
    if (!clause)
        return;
    const auto hold = std::ranges::find_if(clause->events, [](const ZuEvent& event) {
        return event.actionType == ActionType::Touch || event.actionType == ActionType::MultiPress;
    });
    if (hold == clause->events.end())
        return;
    for (const ConditionTrigger& condition : hold->conditions)
        if (const auto* duration = std::get_if<condition::DurationTime>(&condition.test))
            if (duration->perspective)
                conditionTimer = 0;
}

void ZuTrigger::Update() {
    if (scene.StandsStill())
        return;
    dragList.MoveSceneCanvas();
    ExpireClicks();
    // Each looks at the clause that is current by then.
    for (const auto& [kind, watcher] : watchers)
        if (Awaits(kind) && IsRunning())
            watcher->Step(*this, *CurrentClause(), kind);
}

// Calls from the window

void ZuTrigger::EndCreate() {
    if (IsShown())
        Raise(ActionType::Create);
}

void ZuTrigger::GameCallBack() {
    if (IsShown())
        Raise(ActionType::GameCallBack, Rule::Strict);
}

void ZuTrigger::CheckAction_IncentiveVideo(int triggerId) {
    if (triggerId == Id())
        Raise(ActionType::IncentiveVideo);
}

void ZuTrigger::CheckAction_KeyKey(std::string_view key) {
    Clause* clause = CurrentClause();
    if (!clause || (key != "++" && key != "--"))
        return;
    for (ZuEvent& event : EventsOf(*clause, ActionType::NativeKeyDown)) {
        if (event.nativeKey != (key == "++" ? NativeKey::soundPlus : NativeKey::soundMinus))
            return;
        Test(*clause, event);
    }
}

// The clip

void ZuTrigger::HideItem() {
    if (!IsShown())
        return;
    Raise(ActionType::Hide);
    SetNodeActive(false);
}

void ZuTrigger::ShowItem() {
    if (IsShown() || (script->goalItem && found))
        return;
    SetNodeActive(true);
    Raise(ActionType::Show);
}

ClipPose ZuTrigger::Pose() const {
    return {GetNode().Position(), GetNode().Euler(), Scale(), image.color};
}

void ZuTrigger::SetPose(const ClipPose& pose) {
    GetNode().SetPosition(pose.position);
    ChangeRotate(pose.rotation);
    ChangeScale(pose.scale);
    ChangeColor(pose.color);
}

void ZuTrigger::ChangePosition(Vec3 position, bool increment, bool inWorld) {
    Node& node = GetNode();
    const Vec2 value{position.x, position.y};
    if (inWorld)
        node.SetWorldPosition(increment ? node.WorldPosition() + value : value);
    else
        node.SetPosition(increment ? node.Position() + value : value);
}

void ZuTrigger::ChangeRotate(Vec3 euler, bool increment) {
    GetNode().SetEuler(increment ? GetNode().Euler() + euler : euler);
}

void ZuTrigger::ChangeScale(Vec3 scale, bool increment) {
    if (increment)
        scale = scale + Scale();
    GetNode().SetScale({scale.x, scale.y});
    scaleZ = scale.z;
}

void ZuTrigger::ChangeColor(Color color) {
    image.color = color;
}

void ZuTrigger::ChangeRaycast(bool takesTaps) {
    image.takesTaps = takesTaps && !(script->goalItem && found);
}

Vec3 ZuTrigger::GetTransformValue(TransformType type) const {
    const Vec3 euler = GetNode().Euler();
    const auto signedAngle = [](float degrees) { return degrees > 180 ? degrees - 360 : degrees; };
    switch (type) {
    case TransformType::Position:
        return {GetNode().Position().x, GetNode().Position().y, 0};
    case TransformType::Rotation:
        return euler;
    case TransformType::Scale:
        return Scale();
    case TransformType::RotationIn360:
        return {signedAngle(euler.x), signedAngle(euler.y), signedAngle(euler.z)};
    }
    return {};
}

bool ZuTrigger::IsUnder(Vec2 screenPixel) const {
    return std::ranges::count(Input::I().RayCast(screenPixel), &GetNode()) > 0;
}

} // namespace vistrel::scenes
