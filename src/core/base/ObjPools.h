#pragma once

#include "engine/scene/Scene.h"

#include <deque>

namespace vistrel {

// Idle copies of a model node that carries a T, handed out oldest first. Hiding and resetting them is up to the caller.
template <class T> class ObjPools {
public:
    ObjPools(Node& model, int poolMax) : obj(model), poolMax(poolMax) {}

    // A new copy is made under `parent`; an idle item stays where it is.
    T& PopOne(Node& parent = Scene::Root()) {
        while (!queue.empty()) {
            T* item = queue.front().Get();
            queue.pop_front();
            if (item)
                return *item;
        }
        return *obj->Clone(parent).template Get<T>();
    }

    // The pool takes one more than poolMax.
    void PushOne(T& item) {
        if (std::ssize(queue) > poolMax)
            item.GetNode().Destroy();
        else
            queue.emplace_back(item);
    }

    // Spares: nothing in the game calls these.
    void ClearAll() {
        for (const Ref<T>& item : std::exchange(queue, {}))
            if (item)
                item->GetNode().Destroy();
    }

private:
    Ref<Node> obj;
    int poolMax;
    std::deque<Ref<T>> queue;
};

} // namespace vistrel
