#include "engine/skeleton/SkeletonData.h"

#include "engine/data/Record.h"
#include "engine/io/Resources.h"

namespace vistrel {
namespace {

constexpr float shortestSeconds = 0.01f;

struct Cache : Single<Cache>, Object {
    Cache() {
        Resources::I().onReload.Add(this, [this] { skeletons.clear(); });
    }

    std::map<std::string, SkeletonDataPtr, std::less<>> skeletons;
};

Rect ReadRect(const Json& json, Vec2 scale = {1, 1}) {
    const Vec2 corner{json.At(0).AsFloat(), json.At(1).AsFloat()};
    return {corner * scale, (corner + Vec2{json.At(2).AsFloat(), json.At(3).AsFloat()}) * scale};
}

bool IsIndex(int index, size_t count) {
    return index >= 0 && static_cast<size_t>(index) < count;
}

bool ReadKeys(const Json& json, size_t partCount, SkeletonData::Keys& keys) {
    const int channel = json["channel"].AsInt(-1);
    if (!IsIndex(channel, SkeletonData::ChannelCount))
        return false;
    keys.part = json["part"].AsInt(-1);
    keys.channel = static_cast<SkeletonData::Channel>(channel);
    FromJson(json["between"], keys.between);
    FromJson(json["points"], keys.curve.points);
    const std::vector<Vec2>& points = keys.curve.points;
    return IsIndex(keys.part, partCount) && !points.empty() &&
           std::ranges::adjacent_find(points, std::greater_equal{}, &Vec2::x) == points.end();
}

} // namespace

float SkeletonData::Keys::At(float share) const {
    if (between == Between::Smooth)
        return curve.Evaluate(share);
    const auto next = std::ranges::upper_bound(curve.points, share, {}, &Vec2::x);
    if (next == curve.points.begin())
        return next->y;
    const Vec2 last = next[-1];
    if (next == curve.points.end() || between == Between::Jump)
        return last.y;
    return Lerp(last.y, next->y, (share - last.x) / (next->x - last.x));
}

const SkeletonData::Animation* SkeletonData::FindAnimation(std::string_view name) const {
    const auto found = std::ranges::find(animations, name, &Animation::name);
    return found == animations.end() ? nullptr : &*found;
}

int SkeletonData::FindPart(std::string_view name) const {
    const auto found = std::ranges::find(parts, name, &Part::name);
    return found == parts.end() ? -1 : static_cast<int>(found - parts.begin());
}

SkeletonDataPtr SkeletonData::Parse(std::string_view text, TexturePtr texture) {
    const Json json = Json::Parse(text).value_or(Json());
    if (!texture || json["parts"].Items().empty())
        return nullptr;

    auto data = std::make_shared<SkeletonData>();
    data->bounds = ReadRect(json["bounds"]);
    for (const Json& part : json["parts"].Items()) {
        const int parent = part["parent"].AsInt(-1);
        if (parent != -1 && !IsIndex(parent, data->parts.size()))
            return nullptr;
        data->parts.push_back(
            {part["name"].AsString(), parent, FromJson<Vec2>(part["joint"]), part["alpha"].AsFloat(1)});
    }
    const Vec2 texel{1 / texture->Size().x, 1 / texture->Size().y};
    for (const Json& picture : json["pictures"].Items()) {
        const int part = picture["part"].AsInt(-1);
        if (!IsIndex(part, data->parts.size()))
            return nullptr;
        data->pictures.push_back({part, ReadRect(picture["place"]), ReadRect(picture["area"], texel)});
    }
    for (const Json& entry : json["animations"].Items()) {
        Animation& animation = data->animations.emplace_back();
        animation.name = entry["name"].AsString();
        animation.seconds = std::max(entry["seconds"].AsFloat(), shortestSeconds);
        animation.times = std::max(entry["times"].AsInt(1), 0);
        for (const Json& keys : entry["keys"].Items())
            if (!ReadKeys(keys, data->parts.size(), animation.keys.emplace_back()))
                return nullptr;
    }
    data->texture = std::move(texture);
    return data;
}

SkeletonDataPtr SkeletonData::Load(std::string_view path) {
    auto& skeletons = Cache::I().skeletons;
    if (const auto known = skeletons.find(path); known != skeletons.end())
        return known->second;
    const std::optional<std::string> text = Resources::I().Read(Concat(path, "_ske"));
    const SpritePtr picture = text ? Sprite::Load(Concat(path, "_tex")) : nullptr;
    return skeletons.emplace(path, picture ? Parse(*text, picture->texture) : nullptr).first->second;
}

bool ReadJson(const Json& json, SkeletonDataPtr& data) {
    const SkeletonDataPtr found = SkeletonData::Load(json.AsString());
    if (found)
        data = found;
    return found != nullptr;
}

} // namespace vistrel
