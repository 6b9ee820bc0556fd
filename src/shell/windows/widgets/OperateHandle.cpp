#include "shell/windows/widgets/OperateHandle.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/ScrollView.h"

namespace vistrel {
namespace {

constexpr float gradualSpeedFactor = 5;
constexpr float wheelStepFactor = 1.2f;
constexpr float wheelEaseRate = 18;    // of the way that is left, per second
constexpr float wheelRestGap = 0.002f; // close enough to the wheel's scale to stop

ScrollView* ScrollViewOf(const Node& picture) {
    auto* view = picture.GetAbove<ScrollView>();
    return view && &view->Content() == &picture ? view : nullptr;
}

void KeepInView(Node& picture) {
    if (ScrollView* view = ScrollViewOf(picture)) {
        view->StopMovement();
        picture.SetPosition(view->Clamped(picture.Position()));
    }
}

std::vector<Vec2> FingersDown() {
    std::vector<Vec2> pixels;
    for (const Touch& touch : Input::I().Touches())
        if (!touch.HasLifted())
            pixels.push_back(touch.screenPixel);
    return pixels;
}

} // namespace

void OperateHandle::SetTargets(std::vector<Ref<Node>> pictures) {
    EndZoom();
    targets = std::move(pictures);
    for (const Ref<Node>& picture : targets)
        if (ScrollView* view = ScrollViewOf(*picture))
            view->wheel = false;
}

void OperateHandle::SetInfo(float min, float max, float speed) {
    minScale = min;
    maxScale = std::max(min, max);
    zoomSpeed = speed;
}

void OperateHandle::SetAction(Owner owner, Action onStart, Action onEnd) {
    onZoomStart = WhileAlive(owner, [onStart] { Invoke(onStart); });
    onZoomEnd = WhileAlive(owner, [onEnd] { Invoke(onEnd); });
}

void OperateHandle::Update() {
    if (!allowZoom)
        return EndZoom();
    const std::vector<Vec2> fingers = FingersDown();
    if (!zoomed || (gesture == Gesture::Pinch && fingers.size() < 2))
        EndZoom();

    if (fingers.size() >= 2)
        return Pinch(fingers[0], fingers[1]);
    if (const float steps = Input::I().WheelSteps(); steps != 0)
        TurnWheel(steps);
    if (gesture == Gesture::Wheel)
        EaseToWheelScale();
}

void OperateHandle::Pinch(Vec2 firstPixel, Vec2 secondPixel) {
    const Vec2 middle = (firstPixel + secondPixel) / 2;
    const float distance = std::max((firstPixel - secondPixel).Length(), 1.f);
    if (gesture == Gesture::Pinch) {
        const float scale = zoomed->Scale().x;
        const int direction = (distance > fingerPixels) - (distance < fingerPixels);
        Zoom(Mode == gradual ? scale + direction * zoomSpeed * gradualSpeedFactor * Time::UnscaledDelta()
                             : scale * distance / fingerPixels,
             focusPixel, middle);
    } else if (!BeginZoom(Gesture::Pinch, firstPixel) && !BeginZoom(Gesture::Pinch, secondPixel)) {
        return;
    }
    focusPixel = middle;
    fingerPixels = distance;
}

void OperateHandle::TurnWheel(float steps) {
    const bool wasTurning = gesture == Gesture::Wheel;
    if (!BeginZoom(Gesture::Wheel, Input::I().PointerPixel()))
        return;
    focusPixel = Input::I().PointerPixel();
    const float from = wasTurning ? wheelScale : zoomed->Scale().x;
    wheelScale = std::clamp(from * std::pow(wheelStepFactor, steps), minScale, maxScale);
}

void OperateHandle::EaseToWheelScale() {
    const float gap = (zoomed->Scale().x - wheelScale) * std::exp(-wheelEaseRate * Time::UnscaledDelta());
    const bool arrived = std::abs(gap) < wheelRestGap;
    Zoom(arrived ? wheelScale : wheelScale + gap, focusPixel, focusPixel);
    if (arrived)
        EndZoom();
}

bool OperateHandle::BeginZoom(Gesture kind, Vec2 screenPixel) {
    Node* picture = PictureAt(screenPixel);
    if (!picture)
        return false;
    zoomed = picture;
    if (std::exchange(gesture, kind) == Gesture::None)
        Invoke(onZoomStart);
    return gesture == kind;
}

void OperateHandle::EndZoom() {
    if (std::exchange(gesture, Gesture::None) != Gesture::None)
        Invoke(onZoomEnd);
}

Node* OperateHandle::PictureAt(Vec2 screenPixel) const {
    const std::vector<Node*> hits = Input::I().RayCast(screenPixel);
    if (hits.empty())
        return nullptr;
    for (const Ref<Node>& picture : targets) {
        if (!picture)
            continue;
        const ScrollView* view = ScrollViewOf(*picture);
        if (hits.front()->IsWithin(*picture) || (view && hits.front() == &view->Viewport()))
            return picture.Get();
    }
    return nullptr;
}

void OperateHandle::Zoom(float scale, Vec2 fromPixel, Vec2 toPixel) {
    Node& picture = *zoomed;
    const Vec2 held = picture.ToLocal(Screen::I().ToWorld(fromPixel));
    picture.SetScale(std::clamp(scale, minScale, maxScale));
    picture.SetWorldPosition(picture.WorldPosition() + Screen::I().ToWorld(toPixel) - picture.ToWorld(held));
    KeepInView(picture);
    Follow(picture);
}

void OperateHandle::Follow(const Node& leader) {
    for (const Ref<Node>& picture : targets) {
        if (!picture || picture == &leader)
            continue;
        picture->SetScale(leader.Scale());
        picture->SetPosition(leader.Position());
        if (ScrollView* view = ScrollViewOf(*picture))
            view->StopMovement();
    }
}

void OperateHandleThird::SetTargetRects(Node& first, Node& second) {
    SetTargets({&first, &second});
    Follow(first);
    sharedPosition = first.Position();
}

// The picture under a finger leads, else the one that has moved further.
void OperateHandleThird::LateUpdate() {
    Node* leader = nullptr;
    float furthest = 0;
    for (const Ref<Node>& picture : targets) {
        if (!picture)
            continue;
        if (const ScrollView* view = ScrollViewOf(*picture); view && view->IsDragging()) {
            leader = picture.Get();
            break;
        }
        if (const float moved = (picture->Position() - sharedPosition).Length(); moved > furthest) {
            leader = picture.Get();
            furthest = moved;
        }
    }
    if (leader) {
        Follow(*leader);
        sharedPosition = leader->Position();
    }
}

// Spares: nothing in the game calls these.
void OperateHandle::Initialize() {
    EndZoom();
    for (const Ref<Node>& picture : targets)
        if (picture) {
            picture->SetScale(1);
            KeepInView(*picture);
        }
}

} // namespace vistrel
