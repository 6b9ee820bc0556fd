#include "modes/museum/income/Armatures.h"

#include "engine/base/Log.h"
#include "engine/skeleton/Skeleton.h"
#include "modes/museum/income/ProfitManager.h"

namespace vistrel::museum {

Skeleton* ArmaturePool::Pop(const std::string& key, Node& parent) {
    for (auto& queue = queues[key]; !queue.empty();) {
        Skeleton* waiting = queue.front().Get();
        queue.pop_front();
        if (waiting) {
            waiting->GetNode().SetParent(parent);
            waiting->GetNode().SetLocalPosition({});
            return waiting;
        }
    }
    SkeletonDataPtr data = SkeletonData::Load(Concat(folder, "/", key));
    if (!data) {
        Log::Error("The museum has no skeleton ", folder, "/", key);
        return nullptr;
    }
    Skeleton& made = parent.AddChild(key).Add<Skeleton>();
    made.SetData(std::move(data));
    made.GetNode().SetLocalPosition({});
    return &made;
}

void ArmaturePool::Push(Skeleton& skeleton, Node& shelf) {
    auto& queue = queues[skeleton.GetNode().name];
    tween::KillAll(skeleton.GetNode());
    skeleton.Reset();
    skeleton.timeScale = 1;
    skeleton.GetNode().SetParent(shelf);
    if (std::ssize(queue) > limit)
        skeleton.GetNode().Destroy();
    else
        queue.emplace_back(skeleton);
}

void ArmaturePool::Clear() {
    for (const auto& [key, queue] : std::exchange(queues, {}))
        for (const Ref<Skeleton>& waiting : queue)
            if (waiting)
                waiting->GetNode().Destroy();
}

Skeleton* Skin::Wear(ArmaturePool& from, const std::string& key, Node& parent, float scale) {
    if (skeleton && skeleton->GetNode().name == key)
        return skeleton.Get();
    Shed();
    pool = &from;
    skeleton = from.Pop(key, parent);
    if (skeleton)
        skeleton->GetNode().SetScale(scale);
    return skeleton.Get();
}

void Skin::Shed() {
    Skeleton* worn = std::exchange(skeleton, {}).Get();
    if (Node* shelf = worn ? ProfitManager::I().tempParent.Get() : nullptr)
        pool->Push(*worn, *shelf);
}

Skeleton* Skin::Get() const {
    return skeleton.Get();
}

void Skin::Play(std::string_view animation, float timeScale, float blendSeconds) const {
    if (!skeleton)
        return;
    skeleton->timeScale = timeScale;
    skeleton->Play(animation, {.blendSeconds = skeleton->Current().empty() ? 0 : blendSeconds});
}

bool Skin::IsPlaying() const {
    return skeleton && skeleton->IsPlaying();
}

} // namespace vistrel::museum
