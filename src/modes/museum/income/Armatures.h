#pragma once

#include "engine/scene/Node.h"

#include <deque>
#include <map>

namespace vistrel {
class Skeleton;
}

namespace vistrel::museum {

// The idle skeletons of one folder, by their names.
class ArmaturePool {
public:
    ArmaturePool(std::string folder, int limit) : folder(std::move(folder)), limit(limit) {}

    // At rest, on the parent's pivot. Null, and an error, when there is no such skeleton.
    Skeleton* Pop(const std::string& key, Node& parent);
    // It waits under `shelf`, unless more than the limit do already.
    void Push(Skeleton& skeleton, Node& shelf);
    // Destroys those that wait.
    void Clear();

private:
    std::string folder;
    int limit;
    std::map<std::string, std::deque<Ref<Skeleton>>> queues;
};

// A skeleton that is borrowed from a pool for as long as it is seen.
class Skin {
public:
    // Keeps the one that it wears already. Null, and an error, when there is no such skeleton.
    Skeleton* Wear(ArmaturePool& from, const std::string& key, Node& parent, float scale = 1);
    void Shed();
    Skeleton* Get() const;

    // Does nothing without a skeleton. Looped animations go on, and the others play once.
    void Play(std::string_view animation, float timeScale = 1, float blendSeconds = 0) const;
    bool IsPlaying() const;

private:
    ArmaturePool* pool = nullptr;
    Ref<Skeleton> skeleton;
};

} // namespace vistrel::museum
