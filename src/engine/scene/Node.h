#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <optional>
#include <typeinfo>
#include <vector>

namespace vistrel {

// An object of the scene: a named rectangle with components and children, which it owns. Later siblings are drawn in
// front. The rectangle hangs on two anchors, given as fractions of the parent's rectangle; where they differ, it
// stretches with the parent. Local space has its origin at the pivot.
class Node final : public Object {
public:
    explicit Node(std::string name = {}) : name(std::move(name)) {}
    Node(const Node&) = delete;

    std::string name;
    std::string tag;
    int layer = 0; // 0 to 31: outside a canvas, it decides which cameras show the node

    // Of this node and all below it.
    void SetLayers(int newLayer);

    // The tree

    Node* Parent() const { return parent; }
    // Do not move or add siblings while walking this; Destroy is safe. Only this list has the doomed children, which
    // have been destroyed and go at the end of the frame: counts, indices and look-ups skip them.
    const std::vector<std::unique_ptr<Node>>& Children() const { return children; }
    int ChildCount() const { return static_cast<int>(children.size()) - doomedChildren; }
    Node& ChildAt(int index) const { return *children.at(SlotOf(index)); }
    // From the top of the scene, such as "Canvas/Top/UIPauseWindow".
    std::string Path() const;
    bool IsWithin(const Node& ancestor) const;

    // Null when there is none. Inactive nodes are found too.
    Node* Find(std::string_view path) const;
    Node* FindBelow(std::string_view name) const;
    // Like Component::Child and Component::Field: never null, throws when missing.
    template <class T = Node> T* Child(std::string_view path) const { return Require(path).As<T>(); }
    template <class T = Node> T* Field(std::string_view name) const { return RequireField(name).As<T>(); }
    Node* FindField(std::string_view name) const;

    Node& AddChild(std::string childName);
    // Copies the subtree under `newParent`: the nodes, and of each component the fields that a template can set.
    Node& Clone(Node& newParent) const;

    enum class Keep { Local, World };
    // Becomes the last child. A move into its own subtree is refused.
    void SetParent(Node& newParent, Keep keep = Keep::Local);
    int SiblingIndex() const;
    // An index outside the list means last.
    void SetSiblingIndex(int index);
    void MoveToFront() { SetSiblingIndex(-1); }
    void MoveToBack() { SetSiblingIndex(0); }

    // At the end of the frame, so that a button may destroy its own window.
    void Destroy();
    void DestroyChildren();
    // Leaves the scene at once; its memory still stays until the frame ends.
    void DestroyNow();
    bool IsDoomed() const { return doomed; }

    void SetActive(bool value);
    bool IsActiveSelf() const { return activeSelf; }
    // Active itself, and so is everything above it.
    bool IsActive() const { return active; }

    // Components

    // On an active node it has woken when this returns.
    template <class T, class... Arguments> T& Add(Arguments&&... arguments) {
        return static_cast<T&>(Attach(Make<T>(std::forward<Arguments>(arguments)...)));
    }
    // T may also be an interface that a component implements.
    template <class T> T* Get() const;
    template <class T> T& GetOrAdd();
    // On this node or the nearest one above.
    template <class T> T* GetAbove() const;
    // On this node and below, depth first.
    template <class T> std::vector<T*> GetAll(bool includeInactive = true) const;
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // Placement

    Vec2 AnchorMin() const { return place.anchorMin; }
    Vec2 AnchorMax() const { return place.anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 Pivot() const { return place.pivot; }
    void SetPivot(Vec2 pivot) { Change(place.pivot, pivot); }

    // The anchored position: of the pivot, from the anchors, in the parent's units.
    Vec2 Position() const { return place.position; }
    void SetPosition(Vec2 position) { Change(place.position, position); }
    void SetX(float x) { SetPosition({x, place.position.y}); }
    void SetY(float y) { SetPosition({place.position.x, y}); }
    // Of the pivot, from the parent's pivot.
    Vec2 LocalPosition() const;
    void SetLocalPosition(Vec2 position);
    Vec2 WorldPosition() const { return World().origin; }
    void SetWorldPosition(Vec2 position);

    // How much larger the rectangle is than the span of its anchors.
    Vec2 SizeDelta() const { return place.sizeDelta; }
    void SetSizeDelta(Vec2 delta) { Change(place.sizeDelta, delta); }
    Vec2 Size() const { return Settled().size; }
    void SetSize(Vec2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }
    // How far the edges lie inside the anchors.
    Insets GetInsets() const;
    void SetInsets(Insets insets);
    // Fills the parent.
    void Stretch(Insets insets = {});

    Vec2 Scale() const { return place.scale; }
    void SetScale(Vec2 scale) { Change(place.scale, scale); }
    void SetScale(float scale) { SetScale({scale, scale}); }
    // Degrees in [0, 360), anticlockwise.
    float Rotation() const { return place.euler.z; }
    void SetRotation(float degrees) { SetEuler({place.euler.x, place.euler.y, degrees}); }
    // Turns about x and y show as foreshortening.
    Vec3 Euler() const { return place.euler; }
    void SetEuler(Vec3 degrees);
    float WorldRotation() const;
    void SetWorldRotation(float degrees);

    // In a right-to-left language, a node with `mirror` true is reflected about its middle with all that is below it,
    // so code and templates always think from left to right. False exempts a subtree, such as a picture; unset, it
    // does as its parent does. Graphics still read the right way round: see Graphic::Flips.
    std::optional<bool> Mirror() const { return place.mirror; }
    void SetMirror(std::optional<bool> mirror);
    bool IsMirrored() const { return Settled().mirrored; }

    Rect LocalRect() const;
    // The upright rectangle around it, in world units.
    Rect WorldBounds() const { return World().Bounds(LocalRect()); }
    const Affine& World() const { return Settled().world; }
    Vec2 ToWorld(Vec2 local) const { return World().Point(local); }
    Vec2 ToLocal(Vec2 worldPoint) const { return World().Inverse().Point(worldPoint); }

private:
    friend class Scene;
    friend class Templates;

    struct Placement {
        Vec2 anchorMin{0.5f, 0.5f};
        Vec2 anchorMax{0.5f, 0.5f};
        Vec2 pivot{0.5f, 0.5f};
        Vec2 position;
        Vec2 sizeDelta{100, 100};
        Vec2 scale{1, 1};
        Vec3 euler;
        Affine turn; // of euler
        std::optional<bool> mirror;
    };

    template <class T>
    static constexpr bool inheritsUpdate = requires {
        { &T::Update } -> std::same_as<void (Component::*)()>;
    };
    template <class T>
    static constexpr bool inheritsLateUpdate = requires {
        { &T::LateUpdate } -> std::same_as<void (Component::*)()>;
    };

    // Most components have no frame step; knowing that here keeps them off the scene's lists.
    template <class T, class... Arguments> static std::unique_ptr<Component> Make(Arguments&&... arguments) {
        std::unique_ptr<Component> component(new T(std::forward<Arguments>(arguments)...));
        component->hasUpdate = !inheritsUpdate<T>;
        component->hasLateUpdate = !inheritsLateUpdate<T>;
        return component;
    }

    // How Get looks through the components for every T with the same code.
    using Cast = void* (*)(Component&);
    template <class T> static void* CastTo(Component& component) { return dynamic_cast<T*>(&component); }
    void* FindComponent(Cast cast) const;
    void* RequireComponent(Cast cast, const std::type_info& wanted) const;

    template <class T> T* As();
    template <class T> void Collect(std::vector<T*>& found, bool includeInactive) const;
    Node& Require(std::string_view path) const;
    Node& RequireField(std::string_view name) const;
    [[noreturn]] void ThrowMissing(std::string_view what) const;

    // Places in `children`: of the live child with that index, and of this node among its siblings.
    size_t SlotOf(int index) const;
    ptrdiff_t Slot() const;
    bool Doom();

    Component& Attach(std::unique_ptr<Component> component);
    Node& Adopt(std::unique_ptr<Node> child);
    std::unique_ptr<Node> Detach();
    std::unique_ptr<Node> Copy() const;
    void RefreshActive();
    void SpreadActive(std::vector<Component*>& touched);
    // Also of what was destroyed before.
    void CollectComponents(std::vector<Component*>& all) const;
    void EndLives();

    void Change(Vec2& value, Vec2 newValue);
    void Unsettle();
    void Settle() const;
    const Node& Settled() const {
        if (unsettled)
            Settle();
        return *this;
    }

    Node* parent = nullptr;
    std::vector<std::unique_ptr<Node>> children;
    std::vector<std::unique_ptr<Component>> components;
    std::string field;
    Placement place;
    mutable Affine world;
    mutable Vec2 size;
    mutable bool unsettled = true;
    mutable bool mirrored = false;
    int doomedChildren = 0;
    bool activeSelf = true;
    bool active = false;
    bool doomed = false;
    bool finished = false;
};

template <class T> T* Node::Get() const {
    return static_cast<T*>(FindComponent(CastTo<T>));
}

template <class T> T& Node::GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
}

template <class T> T* Node::GetAbove() const {
    for (const Node* node = this; node; node = node->parent)
        if (T* found = node->Get<T>())
            return found;
    return nullptr;
}

template <class T> std::vector<T*> Node::GetAll(bool includeInactive) const {
    std::vector<T*> found;
    Collect(found, includeInactive);
    return found;
}

template <class T> void Node::Collect(std::vector<T*>& found, bool includeInactive) const {
    if (!includeInactive && !active)
        return;
    for (const auto& component : components)
        if (T* match = dynamic_cast<T*>(component.get()))
            found.push_back(match);
    for (const auto& child : children)
        if (!child->doomed)
            child->Collect(found, includeInactive);
}

template <class T> T* Node::As() {
    if constexpr (std::same_as<T, Node>)
        return this;
    else
        return static_cast<T*>(RequireComponent(CastTo<T>, typeid(T)));
}

template <class T> T* Component::Child(std::string_view path) const {
    return node->Child<T>(path);
}
template <class T> T* Component::Field(std::string_view name) const {
    return node->Field<T>(name);
}

// A type's name as people write it.
std::string TypeName(const std::type_info& type);

} // namespace vistrel
