/*
 * Keeps a component's callbacks in step with its flags. A change of enabled, node activity or
 * finished leads to Refresh, which wakes the component if needed, compares the wanted running
 * state with the last one and reports a difference through Call, where exceptions are caught.
 */
#include "engine/scene/Component.h"

#include "engine/base/Log.h"
#include "engine/motion/Routine.h"
#include "engine/scene/Scene.h"

namespace vistrel {

void Component::SetEnabled(bool value) {
    enabled = value;
    if (node)
        Refresh();
}

void Component::SetNodeActive(bool active) const {
    node->SetActive(active);
}

void Component::Remove() {
    Scene::I().doomedComponents.emplace_back(this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!node->IsActive())
        return {};
    hasRoutines = true;
    return Routines::I().Start(this, std::move(routine), Routines::Until::OwnerIsHidden);
}

void Component::StopRoutines() {
    if (std::exchange(hasRoutines, false))
        Routines::I().Stop(this, Routines::Until::OwnerIsHidden);
}

bool Component::Call(void (Component::*step)()) {
    try {
        (this->*step)();
        return true;
    } catch (...) {
        Log::CaughtException(node->Path());
        return false;
    }
}

void Component::Refresh() {
    if (node->IsActive() && !finished && !std::exchange(woken, true))
        failed = !Call(&Component::Wake);
    if (!node->IsActive() || finished)
        StopRoutines();

    const bool shouldRun = enabled && node->IsActive() && !failed && !finished;
    // The new state is stored before the callback runs, so a SetEnabled made inside OnEnable or
    // OnDisable is compared with it.
    if (std::exchange(running, shouldRun) == shouldRun)
        return;
    if (running)
        Scene::I().Enlist(*this);
    else
        Scene::I().Delist(*this);
    Call(running ? &Component::OnEnable : &Component::OnDisable);
}

void Component::Finish() {
    if (std::exchange(finished, true))
        return;
    // With finished set, this switches a running component off, so OnDisable comes before
    // OnDestroy.
    Refresh();
    if (woken && !failed)
        Call(&Component::OnDestroy);
}

} // namespace vistrel
