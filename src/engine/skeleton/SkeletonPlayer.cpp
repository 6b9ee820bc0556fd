#include "engine/skeleton/SkeletonPlayer.h"

namespace vistrel {

void SkeletonPlayer::SetData(SkeletonDataPtr newData) {
    Reset();
    data = std::move(newData);
}

bool SkeletonPlayer::Load(std::string_view path) {
    SetData(SkeletonData::Load(path));
    if (!data)
        Log::Error("the skeleton \"", path, "\" is missing or broken");
    return data != nullptr;
}

bool SkeletonPlayer::Play(std::string_view name, const Manner& manner) {
    const SkeletonData::Animation* animation = data ? data->FindAnimation(name) : nullptr;
    if (!animation)
        return false;
    if (manner.blendSeconds > 0) {
        TakePose();
        blendFrom = pose;
    }
    blendLeft = blendSeconds = manner.blendSeconds;
    tracks[manner.track] = {animation, 0, manner.times < 0 ? animation->times : manner.times, true};
    return true;
}

bool SkeletonPlayer::StopAt(std::string_view name, float seconds) {
    if (!Play(name))
        return false;
    Track& track = tracks[0];
    track.seconds = std::clamp(seconds, 0.f, track.animation->seconds);
    track.playing = false;
    return true;
}

bool SkeletonPlayer::StopAtProgress(std::string_view name, float share) {
    const SkeletonData::Animation* animation = data ? data->FindAnimation(name) : nullptr;
    return animation && StopAt(name, share * animation->seconds);
}

void SkeletonPlayer::Stop(int track) {
    if (const auto found = tracks.find(track); found != tracks.end())
        found->second.playing = false;
}

void SkeletonPlayer::Reset() {
    tracks.clear();
    blendLeft = 0;
}

bool SkeletonPlayer::IsPlaying(int track) const {
    const auto found = tracks.find(track);
    return found != tracks.end() && found->second.playing;
}

bool SkeletonPlayer::IsGoingToEnd(int track) const {
    return IsPlaying(track) && tracks.at(track).passesLeft != forEver;
}

std::string_view SkeletonPlayer::Current(int track) const {
    const auto found = tracks.find(track);
    return found == tracks.end() ? std::string_view() : found->second.animation->name;
}

void SkeletonPlayer::Advance(float seconds) {
    seconds *= std::max(timeScale, 0.f);
    blendLeft -= std::min(blendLeft, seconds);

    // Listeners may play something else, so they hear of it only when every track has moved.
    std::vector<std::pair<std::string, bool>> passes;
    for (auto& [number, track] : tracks) {
        if (!track.playing)
            continue;
        const float length = track.animation->seconds;
        track.seconds += seconds;
        if (track.seconds < length)
            continue;
        track.playing = track.passesLeft == forEver || --track.passesLeft > 0;
        track.seconds = track.playing ? std::fmod(track.seconds, length) : length;
        passes.emplace_back(track.animation->name, !track.playing);
    }
    for (const auto& [name, wasLast] : passes) {
        onPass.Emit(name);
        if (wasLast)
            onComplete.Emit(name);
    }
}

void SkeletonPlayer::TakePose() {
    pose.assign(data->parts.size(), SkeletonData::restPose);
    for (size_t part = 0; part < pose.size(); ++part)
        pose[part][SkeletonData::Alpha] = data->parts[part].alpha;
    for (const auto& [number, track] : tracks)
        for (const SkeletonData::Keys& keys : track.animation->keys)
            pose[keys.part][keys.channel] = keys.At(track.seconds / track.animation->seconds);
    if (blendLeft <= 0)
        return;
    const float share = Evaluate(Ease::InOutSine, 1 - blendLeft / blendSeconds);
    for (size_t part = 0; part < pose.size(); ++part)
        for (size_t channel = 0; channel < SkeletonData::ChannelCount; ++channel)
            pose[part][channel] = Lerp(blendFrom[part][channel], pose[part][channel], share);
}

Affine SkeletonPlayer::Mirror(float unit) const {
    return {{flipX ? -unit : unit, 0}, {0, flipY ? -unit : unit}, {}};
}

void SkeletonPlayer::PlaceParts(float unit) {
    using enum SkeletonData::Channel;
    TakePose();
    placed.resize(pose.size());
    for (size_t index = 0; index < pose.size(); ++index) {
        const SkeletonData::Part& part = data->parts[index];
        const SkeletonData::PartPose& own = pose[index];
        const Vec2 along{std::cos(Radians(own[Turn])), std::sin(Radians(own[Turn]))};
        Affine local{along * own[ScaleX], Vec2{-along.y, along.x} * own[ScaleY], {}};
        local.origin = part.joint + Vec2{own[X], own[Y]} - local.Vector(part.joint);

        const PlacedPart parent = part.parent < 0 ? PlacedPart{Mirror(unit)} : placed[part.parent];
        placed[index] = {parent.transform * local, parent.alpha * Clamp01(own[Alpha])};
    }
}

void SkeletonPlayer::Paint(DrawList& list, DrawList::Material material, Color color, float unit) {
    if (!data)
        return;
    PlaceParts(unit);
    material.texture = data->texture.get();
    for (const auto& [part, place, uv] : data->pictures) {
        const auto& [transform, alpha] = placed[part];
        if (alpha <= 0)
            continue;
        const Color tint = color.WithAlpha(color.a * alpha);
        const Vertex corners[]{{transform.Point({place.min.x, place.max.y}), uv.min, tint},
                               {transform.Point(place.max), {uv.max.x, uv.min.y}, tint},
                               {transform.Point({place.max.x, place.min.y}), uv.max, tint},
                               {transform.Point(place.min), {uv.min.x, uv.max.y}, tint}};
        static constexpr int triangles[]{0, 1, 2, 0, 2, 3};
        list.AddMesh(material, corners, triangles);
    }
}

Rect SkeletonPlayer::RestBounds(float unit) const {
    return data ? Mirror(unit).Bounds(data->bounds) : Rect{};
}

std::optional<Vec2> SkeletonPlayer::Joint(std::string_view part, float unit) {
    const int index = data ? data->FindPart(part) : -1;
    if (index < 0)
        return std::nullopt;
    PlaceParts(unit);
    return placed[index].transform.Point(data->parts[index].joint);
}

} // namespace vistrel
