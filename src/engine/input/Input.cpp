#include "engine/input/Input.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/DrawOrder.h"

namespace vistrel {

template class Single<Input>;
namespace {

// A component that handles one kind of event, for as long as it lives.
template <class Handler> class Receiver {
public:
    Receiver() = default;

    // The nearest running one, on the node or above it.
    explicit Receiver(const Node* node) {
        for (; node; node = node->Parent())
            for (const auto& candidate : node->Components())
                if (candidate->IsRunning() && (handler = dynamic_cast<Handler*>(candidate.get()))) {
                    component = candidate.get();
                    return;
                }
    }

    bool IsRunning() const { return component && component->IsRunning(); }
    Handler* operator->() const { return handler; }
    bool operator==(const Receiver& other) const { return component == other.component; }

    template <class Method, class... Arguments> void Send(Method method, const Arguments&... arguments) const {
        // Even a component that destroys itself stays in memory until the frame ends.
        if (Component* live = component.Get())
            try {
                (handler->*method)(arguments...);
            } catch (...) {
                Log::CaughtException(live->GetNode().Path());
            }
    }

private:
    Ref<Component> component;
    Handler* handler = nullptr;
};

DrawOrder::Hit FrontHit(Vec2 screenPixel) {
    const std::vector<DrawOrder::Hit> hits = DrawOrder::I().RayCast(screenPixel);
    return hits.empty() ? DrawOrder::Hit{} : hits.front();
}

PointerEvent EventAt(int finger, Vec2 screenPixel, const DrawOrder::Hit& hit) {
    const Vec2 world = WorldToPixel(hit.camera).Inverse().Point(screenPixel);
    return {finger, screenPixel, world, {}, world, hit.node};
}

} // namespace

// One finger from its press to its release, and the components that hear of it.
class Input::Gesture {
public:
    Gesture(int finger, Vec2 screenPixel, const DrawOrder::Hit& hit)
        : event(EventAt(finger, screenPixel, hit)), camera(hit.camera), pressPixel(screenPixel),
          reportedPixel(screenPixel), press(hit.node), click(hit.node), drag(hit.node) {}

    int Finger() const { return event.finger; }
    Vec2 Pixel() const { return event.screenPixel; }
    void ForbidClick() { click = {}; }
    bool TakesQuickClicks() const { return click.IsRunning() && click->TakesQuickClicks(); }

    void Begin() {
        press.Send(&PressHandler::OnPress, event);
        Enter(event.pressed.Get());
    }

    void MoveTo(Vec2 screenPixel) {
        const Affine pixelToWorld = WorldToPixel(camera.Get()).Inverse();
        event.screenPixel = screenPixel;
        event.world = pixelToWorld.Point(screenPixel);
        event.worldDelta = pixelToWorld.Vector(screenPixel - reportedPixel);

        if (!strayed && (screenPixel - pressPixel).Length() > DragThreshold()) {
            strayed = true;
            if (drag.IsRunning() || !click.IsRunning() || !click->ForgivesStraying())
                ForbidClick();
            if (!drag.IsRunning())
                drag = {};
            drag.Send(&DragHandler::OnDragBegin, event);
        }
        if (strayed) {
            reportedPixel = screenPixel;
            if (drag.IsRunning())
                drag.Send(&DragHandler::OnDrag, event);
        }
        Enter(FrontHit(screenPixel).node);
    }

    void End() {
        // Something may have come up in front of it since the press.
        if (click.IsRunning() && Receiver<ClickHandler>(FrontHit(Pixel()).node) != click &&
            (strayed || !IsStillUncovered()))
            ForbidClick();
        event.worldDelta = {};
        press.Send(&PressHandler::OnRelease, event);
        if (click.IsRunning())
            click.Send(&ClickHandler::OnClick, event);
        if (strayed)
            drag.Send(&DragHandler::OnDragEnd, event);
    }

private:
    void Enter(const Node* node) {
        const Receiver<EnterHandler> now(node);
        if (std::exchange(entered, now) != now)
            now.Send(&EnterHandler::OnEnter, event);
    }

    // A button that shrinks under the finger may slip out from under it, and must still click.
    bool IsStillUncovered() const {
        const Node* pressed = event.pressed.Get();
        if (!pressed)
            return false;
        const Vec2 middle = WorldToPixel(camera.Get()).Point(pressed->WorldBounds().Center());
        return Receiver<ClickHandler>(FrontHit(middle).node) == click;
    }

    PointerEvent event;
    Ref<Camera> camera;
    Vec2 pressPixel;
    Vec2 reportedPixel;
    Receiver<PressHandler> press;
    Receiver<ClickHandler> click;
    Receiver<DragHandler> drag;
    Receiver<EnterHandler> entered;
    bool strayed = false;
};

Input::Input() = default;

Input::~Input() = default;

float Input::DragThreshold() {
    constexpr float designUnits = 24;
    constexpr float leastPixels = 14;
    return std::max(designUnits * Screen::I().PixelsPerUnit(), leastPixels);
}

bool Input::WasTakenAway(int finger) const {
    const auto touch = std::ranges::find(touches, finger, &Touch::finger);
    return touch != touches.end() && touch->phase == TouchPhase::Cancelled;
}

bool Input::WasKeyPressed(Key key) const {
    return std::ranges::find(keys, key) != keys.end();
}

bool Input::IsSecondClick(Vec2 screenPixel) const {
    return Time::UnscaledNow() - lastClick < doubleClickSeconds &&
           (screenPixel - lastClickPixel).Length() <= DragThreshold();
}

bool Input::IsInSecondClick() const {
    return std::ranges::any_of(touches, &Touch::isSecondClick);
}

double Input::IdleSeconds() const {
    return Time::UnscaledNow() - lastInput;
}

std::vector<Node*> Input::RayCast(Vec2 screenPixel) const {
    std::vector<Node*> nodes;
    for (const DrawOrder::Hit& hit : DrawOrder::I().RayCast(screenPixel))
        nodes.push_back(hit.node);
    return nodes;
}

void Input::FeedPress(int finger, Vec2 screenPixel) {
    fed.push_back([=, this] { Press(finger, screenPixel); });
}

void Input::FeedMove(int finger, Vec2 screenPixel) {
    fed.push_back([=, this] { Move(finger, screenPixel); });
}

void Input::FeedRelease(int finger, Vec2 screenPixel) {
    FeedMove(finger, screenPixel);
    fed.push_back([=, this] { Lift(finger, TouchPhase::Ended); });
}

void Input::FeedCancel() {
    fed.push_back([this] {
        while (!gestures.empty())
            Lift(gestures.back()->Finger(), TouchPhase::Cancelled);
    });
}

void Input::FeedWheel(Vec2 screenPixel, float steps) {
    fed.push_back([=, this] { Wheel(screenPixel, steps); });
}

void Input::FeedKey(Key key) {
    fed.push_back([=, this] { keys.push_back(key); });
}

void Input::FeedText(std::string text) {
    fed.push_back([text = std::move(text), this] {
        typedText += text;
        composition.clear();
    });
}

void Input::FeedComposition(std::string text) {
    fed.push_back([text = std::move(text), this] { composition = text; });
}

void Input::Dispatch() {
    keys.clear();
    typedText.clear();
    wheelSteps = 0;
    pointerPressed = false;
    AgeTouches();
    if (!fed.empty() || !gestures.empty())
        lastInput = Time::UnscaledNow();
    for (const Action& event : std::exchange(fed, {}))
        event();
}

void Input::AgeTouches() {
    std::erase_if(touches, std::mem_fn(&Touch::HasLifted));
    for (Touch& touch : touches) {
        touch.phase = FindGesture(touch.finger) ? TouchPhase::Stationary : TouchPhase::Ended;
        touch.pixelDelta = {};
    }
}

void Input::Press(int finger, Vec2 screenPixel) {
    Lift(finger, TouchPhase::Cancelled);
    if (!multiTouch && !gestures.empty())
        return;
    const bool isSecondClick = IsSecondClick(screenPixel);
    if (gestures.empty()) {
        pointerPressed |= !isSecondClick;
        pointerPixel = screenPixel;
    }
    std::erase_if(touches, [finger](const Touch& touch) { return touch.finger == finger; });
    touches.push_back({finger, TouchPhase::Began, screenPixel, {}, isSecondClick});

    if (!isSecondClick) {
        lastClickPixel = screenPixel;
        lastClick = Time::UnscaledNow();
    }
    gestures.push_back(std::make_unique<Gesture>(finger, screenPixel, FrontHit(screenPixel)));
    if (gestures.size() > 1 || (isSecondClick && !gestures.back()->TakesQuickClicks()))
        for (const auto& gesture : gestures)
            gesture->ForbidClick();
    gestures.back()->Begin();
}

void Input::Move(int finger, Vec2 screenPixel) {
    if (finger == (gestures.empty() ? 0 : gestures.front()->Finger()))
        pointerPixel = screenPixel;
    Gesture* gesture = FindGesture(finger);
    if (!gesture || gesture->Pixel() == screenPixel)
        return;
    Touch& touch = TouchOf(finger);
    touch.pixelDelta += screenPixel - touch.screenPixel;
    touch.screenPixel = screenPixel;
    if (touch.phase == TouchPhase::Stationary)
        touch.phase = TouchPhase::Moved;
    gesture->MoveTo(screenPixel);
}

void Input::Lift(int finger, TouchPhase phase) {
    const auto slot = std::ranges::find(gestures, finger, &Gesture::Finger);
    if (slot == gestures.end())
        return;
    const std::unique_ptr<Gesture> gesture = std::move(*slot);
    gestures.erase(slot);
    if (Touch& touch = TouchOf(finger); touch.phase != TouchPhase::Began || phase == TouchPhase::Cancelled)
        touch.phase = phase;
    if (phase == TouchPhase::Cancelled)
        gesture->ForbidClick();
    gesture->End();
}

void Input::Wheel(Vec2 screenPixel, float steps) {
    wheelSteps += steps;
    if (gestures.empty())
        pointerPixel = screenPixel;
    const DrawOrder::Hit hit = FrontHit(screenPixel);
    Receiver<WheelHandler>(hit.node).Send(&WheelHandler::OnWheel, EventAt(0, screenPixel, hit), steps);
}

Input::Gesture* Input::FindGesture(int finger) const {
    const auto found = std::ranges::find(gestures, finger, &Gesture::Finger);
    return found == gestures.end() ? nullptr : found->get();
}

// Every gesture has one.
Touch& Input::TouchOf(int finger) {
    return *std::ranges::find(touches, finger, &Touch::finger);
}

} // namespace vistrel
