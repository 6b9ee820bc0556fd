#pragma once

// Events that wait: for time to pass, or for a finger to stay.

#include "engine/base/Time.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/EventsOf.h"
#include "modes/scenes/watchers/Watcher.h"

namespace vistrel::scenes::watch {

class None : public Watcher {
    void Step(ZuTrigger& trigger, Clause&, ActionType kind) override { trigger.Raise(kind, Rule::Strict); }
};

class WaitTime : public Watcher {
    void Step(ZuTrigger& trigger, Clause&, ActionType kind) override {
        condTimer += Time::Delta();
        if (condTimer < trigger.FirstEvent(kind)->waitTime)
            return;
        condTimer = 0;
        trigger.Raise(kind);
    }

    float condTimer = 0; // a clause that is left early hands its count on to the next
};

// Never takes effect.
class UVScroll : public Watcher {
    void Step(ZuTrigger& trigger, Clause&, ActionType kind) override {
        const ZuEvent& event = *trigger.FirstEvent(kind);
        Vec2& offset = trigger.Img().uvOffset;
        offset += Vec2{event.USpeed, event.VSpeed} * Time::Delta();
        offset = {std::fmod(offset.x, 1.f), std::fmod(offset.y, 1.f)};
    }
};

class Hold : public Watcher {
protected:
    void Keep(ZuTrigger& trigger) {
        if (hold.Keep())
            trigger.ClearConditionTimer();
    }

    void TestAll(ZuTrigger& trigger, Clause& clause, ActionType kind) {
        Keep(trigger);
        for (ZuEvent& event : EventsOf(clause, kind))
            trigger.Test(clause, event, Rule::Held);
    }

    Continuity hold;
};

class Press : public Hold {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override {
        if (trigger.operationState == ZuTrigger::Operation::Pressed)
            TestAll(trigger, clause, kind);
    }
};

class Drag : public Hold {
    void Step(ZuTrigger& trigger, Clause&, ActionType kind) override {
        if (trigger.operationState != ZuTrigger::Operation::Dragging)
            return;
        Keep(trigger);
        trigger.Raise(kind, Rule::Held);
    }
};

// Letting go too early is a failure.
class Touch : public Hold {
    void Step(ZuTrigger& trigger, Clause& clause, ActionType kind) override {
        if (trigger.operationState != ZuTrigger::Operation::Released)
            TestAll(trigger, clause, kind);
        else if (hold.End())
            trigger.Break(clause);
    }
};

} // namespace vistrel::scenes::watch
