#include "engine/scene/Scene.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"

namespace vistrel {

template class Single<Scene>;

Scene::Scene() {
    root.active = true;
    root.SetSizeDelta({});
}

void Scene::Enlist(Component& component) {
    component.era = Time::Era();
    if (!component.started)
        newcomers.push_back(&component);
    if (component.hasUpdate) {
        component.updateSlot = static_cast<int>(updating.size());
        updating.push_back(&component);
    }
    if (component.hasLateUpdate) {
        component.lateSlot = static_cast<int>(lateUpdating.size());
        lateUpdating.push_back(&component);
    }
}

void Scene::Delist(Component& component) {
    if (component.hasUpdate)
        updating[component.updateSlot] = nullptr;
    if (component.hasLateUpdate)
        lateUpdating[component.lateSlot] = nullptr;
}

void Scene::StartNewcomers() {
    for (size_t i = 0; i < newcomers.size(); ++i)
        if (Component& component = *newcomers[i]; component.running && !std::exchange(component.started, true))
            component.Call(&Component::Start);
    newcomers.clear();
}

void Scene::Step(std::vector<Component*>& list, int Component::* slot, void (Component::*step)()) {
    StartNewcomers();
    bool hasHoles = false;
    // Those who join meanwhile wait for the next frame.
    for (size_t i = 0, count = list.size(); i < count; ++i) {
        Component* component = list[i];
        hasHoles |= !component;
        if (!component)
            continue;
        Time::Enter(component->era);
        try {
            (component->*step)();
        } catch (...) {
            Log::CaughtException(component->node->Path());
        }
    }
    Time::LeaveEra();
    if (!hasHoles)
        return;
    std::erase(list, nullptr);
    for (size_t i = 0; i < list.size(); ++i)
        list[i]->*slot = static_cast<int>(i);
}

void Scene::SetRightToLeft(bool rightToLeft) {
    if (std::exchange(Screen::I().rightToLeft, rightToLeft) != rightToLeft)
        Root().Unsettle();
}

void Scene::Update() {
    Step(updating, &Component::updateSlot, &Component::Update);
}

void Scene::LateUpdate() {
    Step(lateUpdating, &Component::lateSlot, &Component::LateUpdate);
}

void Scene::DestroyDoomed() {
    // OnDestroy, and even a destructor, may doom more.
    while (!doomedNodes.empty() || !doomedComponents.empty() || !graveyard.empty()) {
        for (const Ref<Node>& node : std::exchange(doomedNodes, {}))
            if (node)
                node->DestroyNow();
        for (const Ref<Component>& doomed : std::exchange(doomedComponents, {}))
            if (Component* component = doomed.Get()) {
                component->Finish();
                component->EndLife();
                auto& siblings = component->node->components;
                const auto slot = std::ranges::find(siblings, component, &std::unique_ptr<Component>::get);
                graveyard.push_back(std::move(*slot));
                siblings.erase(slot);
            }
        std::erase_if(newcomers, [](const Component* component) { return !component->running; });
        std::exchange(graveyard, {});
    }
}

void Scene::Clear() {
    while (!root.children.empty()) {
        root.children.back()->DestroyNow();
        if (root.children.empty())
            DestroyDoomed();
    }
    DestroyDoomed();
}

} // namespace vistrel
