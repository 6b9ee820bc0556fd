/*
 * Keeps the tree of nodes: look-ups, copies, moves, destruction and the spread of activity. A new,
 * cloned or moved node gets its parent through Adopt and loses it through Detach, which keep the
 * count of doomed children right; Adopt also recomputes activity, and that wakes components.
 * Destroy only marks and queues a node, while DestroyNow switches the subtree off, finishes its
 * components, ends their lives and hands the memory to the scene's graveyard. Look-ups by name or
 * field skip doomed children.
 */
#include "engine/scene/Node.h"

#include "engine/base/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"

#include <cxxabi.h>
#include <stdexcept>

namespace vistrel {

std::string TypeName(const std::type_info& type) {
    // The demangled name is allocated with malloc, hence free as the deleter. It is null on
    // failure, and then the raw name is used.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return ReplaceAll(name ? name.get() : type.name(), "vistrel::", "");
}

void Node::SetLayers(int newLayer) {
    layer = newLayer;
    for (const auto& child : children)
        child->SetLayers(newLayer);
}

std::string Node::Path() const {
    return parent && !parent->name.empty() ? parent->Path() + "/" + name : name;
}

bool Node::IsWithin(const Node& ancestor) const {
    return this == &ancestor || (parent && parent->IsWithin(ancestor));
}

Node* Node::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    // Namesakes are tried in turn: for "A/B", when the first A has no B, the search goes on in the
    // next A.
    for (const auto& child : children)
        if (!child->doomed && child->name == path.substr(0, slash))
            if (Node* found = slash == path.npos ? child.get() : child->Find(path.substr(slash + 1)))
                return found;
    return nullptr;
}

Node* Node::FindBelow(std::string_view wanted) const {
    for (const auto& child : children)
        if (!child->doomed)
            if (Node* found = child->name == wanted ? child.get() : child->FindBelow(wanted))
                return found;
    return nullptr;
}

Node* Node::FindField(std::string_view wanted) const {
    // Level by level, so that a window's own field wins over a namesake in one of its rows.
    std::vector<const Node*> queue{this};
    // Walks by index because push_back may move the queue's storage.
    for (size_t next = 0; next < queue.size(); ++next)
        for (const auto& child : queue[next]->children) {
            if (child->doomed)
                continue;
            if (child->field == wanted)
                return child.get();
            queue.push_back(child.get());
        }
    // The node itself comes last, so a match below it wins.
    return field == wanted ? const_cast<Node*>(this) : nullptr;
}

Node& Node::Require(std::string_view path) const {
    Node* found = path.empty() ? const_cast<Node*>(this) : Find(path);
    if (!found)
        ThrowMissing(Concat("child \"", path, "\""));
    return *found;
}

Node& Node::RequireField(std::string_view wanted) const {
    Node* found = FindField(wanted);
    if (!found)
        ThrowMissing(Concat("field \"", wanted, "\""));
    return *found;
}

// A template's root is named after it, so the path tells the template too.
void Node::ThrowMissing(std::string_view what) const {
    throw std::runtime_error(Concat(Path(), " has no ", what));
}

void* Node::FindComponent(Cast cast) const {
    for (const auto& component : components)
        if (void* found = cast(*component))
            return found;
    return nullptr;
}

void* Node::RequireComponent(Cast cast, const std::type_info& wanted) const {
    void* found = FindComponent(cast);
    if (!found)
        ThrowMissing(TypeName(wanted));
    return found;
}

Node& Node::AddChild(std::string childName) {
    return Adopt(std::make_unique<Node>(std::move(childName)));
}

Node& Node::Clone(Node& newParent) const {
    return newParent.Adopt(Copy());
}

// The copy has no parent and is inactive, so no callback runs while it is built. Adopt later wakes
// the subtree when all of it is in place.
std::unique_ptr<Node> Node::Copy() const {
    auto copy = std::make_unique<Node>(name);
    copy->tag = tag;
    copy->layer = layer;
    copy->field = field;
    copy->place = place;
    copy->activeSelf = activeSelf;
    copy->components.reserve(components.size());
    for (const auto& component : components)
        if (std::unique_ptr<Component> twin = Templates::I().Copy(*component)) {
            twin->node = copy.get();
            copy->components.push_back(std::move(twin));
        }
    copy->children.reserve(children.size());
    for (const auto& child : children)
        if (!child->doomed)
            copy->children.emplace_back(child->Copy())->parent = copy.get();
    return copy;
}

Component& Node::Attach(std::unique_ptr<Component> component) {
    Component& added = *components.emplace_back(std::move(component));
    added.node = this;
    added.Refresh();
    return added;
}

Node& Node::Adopt(std::unique_ptr<Node> child) {
    Node& added = *children.emplace_back(std::move(child));
    added.parent = this;
    doomedChildren += added.doomed;
    added.Unsettle();
    added.RefreshActive();
    return added;
}

// Needs a parent. Activity is left as it was, since the caller either adopts the node again or has
// already switched it off.
std::unique_ptr<Node> Node::Detach() {
    const auto slot = parent->children.begin() + Slot();
    parent->doomedChildren -= doomed;
    std::unique_ptr<Node> self = std::move(*slot);
    std::exchange(parent, nullptr)->children.erase(slot);
    return self;
}

void Node::SetParent(Node& newParent, Keep keep) {
    if (!parent || newParent.IsWithin(*this)) {
        Log::Error(Path(), " cannot move under ", newParent.Path());
        return;
    }
    // World values must be read before the move, because afterwards they follow the new parent.
    const Affine oldWorld = World();
    const Vec2 oldSize = Size();
    const float oldRotation = WorldRotation();
    const Affine oldFrame = parent->World();
    newParent.Adopt(Detach());
    // Adopt may run callbacks, and one that calls DestroyNow on this node leaves it without a
    // parent.
    if (keep == Keep::Local || !parent)
        return;

    const Affine& frame = parent->World();
    // Scale makes up for the difference between the parents: from an axis length of 2 to one of 4,
    // a scale of 1 becomes 0.5. A flattened parent with determinant 0 would mean dividing by zero,
    // so scale is then left alone.
    if (frame.Determinant() != 0)
        SetScale(Scale() *
                 Vec2{oldFrame.xAxis.Length() / frame.xAxis.Length(), oldFrame.yAxis.Length() / frame.yAxis.Length()});
    SetSize(oldSize);
    SetWorldRotation(oldRotation);
    SetWorldPosition(oldWorld.origin);
}

size_t Node::SlotOf(int index) const {
    if (doomedChildren == 0)
        return index;
    // The index counts down on live children only. With a, doomed b and c, index 1 gives slot 2.
    // Past the last live child the result is the list's size.
    size_t slot = 0;
    while (slot < children.size() && (children[slot]->doomed || index-- != 0))
        ++slot;
    return slot;
}

ptrdiff_t Node::Slot() const {
    return std::ranges::find(parent->children, this, &std::unique_ptr<Node>::get) - parent->children.begin();
}

int Node::SiblingIndex() const {
    if (!parent)
        return 0;
    const auto first = parent->children.begin();
    return static_cast<int>(std::count_if(first, first + Slot(), [](const auto& sibling) { return !sibling->doomed; }));
}

void Node::SetSiblingIndex(int index) {
    if (!parent)
        return;
    const auto from = parent->children.begin() + Slot();
    const auto to = index < 0 || index >= parent->ChildCount() ? parent->children.end() - 1
                                                               : parent->children.begin() + parent->SlotOf(index);
    // Rotating shifts the siblings between the two places by one and keeps their order: moving b
    // to index 3 in a, b, c, d gives a, c, d, b.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

// False when it was doomed already.
bool Node::Doom() {
    if (std::exchange(doomed, true))
        return false;
    if (parent)
        ++parent->doomedChildren;
    return true;
}

void Node::Destroy() {
    // Only the first call queues the node, so repeated calls in one frame do no harm. The children
    // list is unchanged, which lets DestroyChildren walk it.
    if (Doom())
        Scene::I().doomedNodes.emplace_back(this);
}

void Node::DestroyChildren() {
    for (const auto& child : children)
        child->Destroy();
}

void Node::DestroyNow() {
    // The finished flag also stops a callback below from starting the same destruction again.
    if (!parent || std::exchange(finished, true))
        return;
    Doom();
    // Three passes, so that OnDisable and OnDestroy still find the whole subtree and live handles to it.
    SetActive(false);
    // Gathered into a list first, so that an OnDestroy which adds nodes or components does not
    // disturb the walk.
    std::vector<Component*> all;
    CollectComponents(all);
    for (Component* component : all)
        component->Finish();
    EndLives();
    Scene::I().graveyard.push_back(Detach());
}

void Node::CollectComponents(std::vector<Component*>& all) const {
    for (const auto& component : components)
        all.push_back(component.get());
    for (const auto& child : children)
        child->CollectComponents(all);
}

void Node::EndLives() {
    doomed = finished = true;
    EndLife();
    for (const auto& component : components)
        component->EndLife();
    for (const auto& child : children)
        child->EndLives();
}

void Node::SetActive(bool value) {
    if (std::exchange(activeSelf, value) != value)
        RefreshActive();
}

void Node::RefreshActive() {
    // All flags first: a callback may look at, or change, any part of the tree.
    std::vector<Component*> touched;
    SpreadActive(touched);
    for (Component* component : touched)
        component->Refresh();
}

void Node::SpreadActive(std::vector<Component*>& touched) {
    // A node without a parent counts as inactive here. The parent's flag is already up to date,
    // because the walk goes from the top down.
    const bool shouldBe = activeSelf && !finished && parent && parent->active;
    // Nodes below depend on this one only through its active flag, so when that stays the same the
    // whole subtree can be skipped. Parents enter the list before their children, which gives the
    // order of waking.
    if (std::exchange(active, shouldBe) == shouldBe)
        return;
    for (const auto& component : components)
        touched.push_back(component.get());
    for (const auto& child : children)
        child->SpreadActive(touched);
}

} // namespace vistrel
