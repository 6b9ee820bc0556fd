#pragma once

#include "engine/base/Single.h"
#include "engine/scene/Node.h"

namespace vistrel {

// The one tree of nodes, and the lists through which the engine steps its running components.
class Scene : public Single<Scene> {
public:
    Scene();

    static Node& Root() { return I().root; }

    // Whether the nodes that ask for it are mirrored: see Node::Mirror.
    static void SetRightToLeft(bool rightToLeft);

    // The engine's steps of a frame. Components are stepped in the order in which they were enabled.
    void Update();
    void LateUpdate();
    void DestroyDoomed();
    // Destroys every node.
    void Clear();

private:
    friend class Component;
    friend class Node;

    void Enlist(Component& component);
    void Delist(Component& component);
    void StartNewcomers();
    void Step(std::vector<Component*>& list, int Component::* slot, void (Component::*step)());

    Node root;
    std::vector<Component*> newcomers;
    std::vector<Component*> updating; // with holes where a component has left
    std::vector<Component*> lateUpdating;
    std::vector<Ref<Node>> doomedNodes;
    std::vector<Ref<Component>> doomedComponents;
    std::vector<std::unique_ptr<Object>> graveyard;
};
extern template class Single<Scene>;

} // namespace vistrel
