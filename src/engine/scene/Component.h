#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Time.h"

#include <cstdint>
#include <string_view>

namespace vistrel {

class Node;
class Routine;
class RoutineHandle;
struct ComponentType;

// A behaviour or a look that hangs on a node. Its life: Wake (once, when its node is first active), OnEnable, Start
// (once, before its first Update), Update and LateUpdate each frame, OnDisable, OnDestroy (only if it woke). Parents
// wake before their children. An exception from any of these is logged and the frame goes on; a component whose Wake
// threw stays switched off.
class Component : public Object {
public:
    // What it means for drawing and taps, so that the walk over the scene need not ask for types.
    enum class Role : uint8_t { None, Graphic, SpriteRenderer, Canvas, CanvasGroup, RectClip, ImageMask };

    Component() = default;
    Component(const Component&) = delete;

    // Not yet known in the constructor.
    Node& GetNode() const { return *node; }
    Role GetRole() const { return role; }

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    // Enabled, on an active node.
    bool IsRunning() const { return running; }
    bool HasFailed() const { return failed; }
    // Game time has stopped for it.
    bool StandsStill() const { return Time::HasStopped(era); }

    // Shows or hides the whole node.
    void SetNodeActive(bool active) const;
    // Takes this component off its node at the end of the frame.
    void Remove();

    // Runs at once up to its first wait. It ends when the node becomes inactive, and does not begin on an inactive
    // one; Routines::Start makes a routine that does not mind.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    virtual void Wake() {}
    virtual void OnEnable() {}
    virtual void Start() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

protected:
    explicit Component(Role role) : role(role) {}

    // For Wake: a node below, or its component T, by path or by the template's "field" name. Never null: what is
    // missing is an error that names the template and the path. Defined in Node.h.
    template <class T = Node> T* Child(std::string_view path) const;
    template <class T = Node> T* Field(std::string_view name) const;

private:
    friend class Node;
    friend class Scene;
    friend class Templates;

    // Brings the callbacks in line with the flags.
    void Refresh();
    void Finish();
    bool Call(void (Component::*step)());

    Node* node = nullptr;
    mutable const ComponentType* type = nullptr;
    int updateSlot = -1;
    int lateSlot = -1;
    int era = 0; // of its last start to run: see Time
    Role role = Role::None;
    bool enabled = true;
    bool running = false;
    bool woken = false;
    bool started = false;
    bool failed = false;
    bool finished = false;
    bool hasRoutines = false;
    bool hasUpdate = false;
    bool hasLateUpdate = false;
};

} // namespace vistrel
