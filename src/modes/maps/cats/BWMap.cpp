#include "modes/maps/cats/BWMap.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/ui/BoxCollider.h"
#include "engine/ui/SpriteRenderer.h"

namespace vistrel::maps {
namespace {

// These are unseen until a magnifier has pointed at them once.
constexpr std::string_view hiddenCats[] = {"bw1_10", "bw1_13", "bw1_72", "bw2_12", "bw2_60", "bw3_49", "bw4_10",
                                           "bw4_20", "bw4_51", "bw5_93", "bw5_96", "bw6_92", "bw7_26"};

constexpr float cloudSpeedStep = 0.06f; // world units a second
constexpr float cloudRange = 25;

} // namespace

void BWTar::SetFound(bool found) {
    isFound = found;
    ShowObj->Get<SpriteRenderer>()->SetAlpha(found ? 1 : 0);
    TarObj->Get<SpriteRenderer>()->SetAlpha(found ? 0 : 1);
    TarObj->GetOrAdd<BoxCollider>().SetEnabled(!found);
    if (found && Hint)
        Hint->Destroy();
}

void BWTar::SetSeen(bool seen) const {
    for (Node* layer : {TarObj, ShowObj})
        if (layer)
            layer->SetActive(seen);
}

void BWMap::LoadMap(const MapConfig& config, BWMapJson& saved) {
    for (const auto& layer : GetNode().Children()) {
        if (layer->name.starts_with("cloud_"))
            layer->Add<BWCloudMove>(layer->name.starts_with("cloud_left"));
        const std::optional<CatLayer> cat = CatLayer::Of(layer->name);
        if (!cat)
            continue;
        BWTar* tar = FindRow(Dic_Tars, &BWTar::ID, cat->id);
        if (!tar)
            tar = &Dic_Tars.emplace_back(BWTar{.ID = cat->id});
        (cat->isOutline ? tar->TarObj : tar->ShowObj) = layer.get();
    }

    for (BWTar& tar : std::exchange(Dic_Tars, {})) {
        const BWMapTarJson* entry = tar.TarObj && tar.ShowObj ? saved.Find(tar.TarObj->name) : nullptr;
        const std::string key = RevealedKey(config.ID, tar);
        const bool isHidden = std::ranges::count(hiddenCats, key) > 0 && KeyValueUtils::GetInt(key) != 1;
        tar.SetSeen(entry && (entry->IsFound || !isHidden));
        if (entry)
            Dic_Tars.emplace_back(tar).SetFound(entry->IsFound);
    }
}

BWTar* BWMap::TarAt(Vec2 world) {
    const BoxCollider* box = BoxCollider::TopAt(world);
    return box ? FindRow(Dic_Tars, &BWTar::TarObj, &box->GetNode()) : nullptr;
}

BWCloudMove::BWCloudMove(bool toLeft) : speed(Random::Range(1, 6) * (toLeft ? -cloudSpeedStep : cloudSpeedStep)) {}

void BWCloudMove::Update() {
    const float x = GetNode().Position().x + speed * Time::Delta();
    GetNode().SetX(std::abs(x) > cloudRange ? std::copysign(cloudRange, -x) : x);
}

} // namespace vistrel::maps
