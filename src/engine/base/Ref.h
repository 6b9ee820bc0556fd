#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

namespace vistrel {

using Action = std::function<void()>;

// Something that others may outlive: nodes, components, managers. It can be pointed at by a Ref and can own
// callbacks. A copy is another object, with a life of its own.
class Object {
public:
    Object() = default;
    Object(const Object&) {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object() { EndLife(); }

protected:
    // Makes every Ref read as null and ends all that the object owns, ahead of its destructor.
    void EndLife();

private:
    friend class Owner;
    mutable std::shared_ptr<bool> alive; // made on demand: most objects are never pointed at
};

// The object on whose behalf a callback, tween, routine or request is registered; all of those end with it.
// Pass `this`. An Owner may be carried through another thread, but is made and asked on the main thread only.
class Owner {
public:
    Owner(const Object& object);
    Owner(const Object* object);

    // For what must run whoever asked for it, such as a payout.
    static Owner None() { return {}; }

    bool IsAlive() const { return !alive || *alive; }
    bool operator==(const Owner&) const = default;

private:
    template <class T> friend class Ref;
    Owner() = default;

    std::shared_ptr<bool> alive;
};

// A weak handle that reads as null once its object is gone. Use it for everything kept beyond a call,
// except a component's own node and the children bound from its template.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object(object), life(object ? Owner(object) : Owner()) {}
    Ref(T& object) : Ref(&object) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : object(other.Get()), life(other.life) {}

    T* Get() const { return life.IsAlive() ? object : nullptr; }
    T* operator->() const { return &**this; }
    // Throws when the object is gone, so that a slip is a logged error and not a crash.
    T& operator*() const;
    explicit operator bool() const { return Get() != nullptr; }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }

private:
    template <class U> friend class Ref;

    T* object = nullptr;
    Owner life;
};

[[noreturn]] void ThrowNullRef();

template <class T> T& Ref<T>::operator*() const {
    T* live = Get();
    if (!live)
        ThrowNullRef();
    return *live;
}

// Wraps a callback so that it does nothing once its owner is gone: for handing `this` to those who take no Owner.
template <class F> auto WhileAlive(Owner owner, F callback) {
    return [owner = std::move(owner), callback = std::move(callback)](auto&&... arguments) mutable {
        if (owner.IsAlive())
            callback(std::forward<decltype(arguments)>(arguments)...);
    };
}

// Calls a callback that may be empty. It calls a copy, because callbacks like to replace themselves.
template <class... Parameters, class... Arguments>
void Invoke(std::function<void(Parameters...)> callback, Arguments&&... arguments) {
    if (callback)
        callback(std::forward<Arguments>(arguments)...);
}

// A slot for one action, which ends with its owner.
class OwnedAction {
public:
    void Set(Owner owner, Action newAction) { action = WhileAlive(std::move(owner), std::move(newAction)); }
    void Clear() { action = {}; }
    void Run() const { Invoke(action); }

private:
    Action action;
};

} // namespace vistrel
