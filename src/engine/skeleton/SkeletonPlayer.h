#pragma once

#include "engine/base/Signal.h"
#include "engine/draw/DrawList.h"
#include "engine/skeleton/SkeletonData.h"

#include <map>

namespace vistrel {

// Poses a skeleton by its animations. Several may play at once on numbered tracks; where two move the same thing, the
// higher track wins. What no animation moves is at rest.
class SkeletonPlayer {
public:
    static constexpr int ownCount = -1; // as often as the animation itself says
    static constexpr int forEver = 0;

    struct Manner {
        int times = ownCount;
        float blendSeconds = 0; // from the present pose into the animation
        int track = 0;
    };

    float timeScale = 1;
    bool flipX = false;
    bool flipY = false;

    // With the animation's name: at the end of each pass, and once after the last.
    Signal<const std::string&> onPass;
    Signal<const std::string&> onComplete;

    const SkeletonDataPtr& Data() const { return data; }
    // Ends all animations.
    void SetData(SkeletonDataPtr newData);
    // By resource path, as SkeletonData::Load. One that is missing is logged as an error and gives false.
    bool Load(std::string_view path);

    // From its start; the last pose stays when it is over. False, and nothing changes, when there is no such animation.
    bool Play(std::string_view name, int times = ownCount) { return Play(name, Manner{.times = times}); }
    bool Play(std::string_view name, const Manner& manner);
    // Shows one moment of an animation and stands still.
    bool StopAt(std::string_view name, float seconds);
    bool StopAtProgress(std::string_view name, float share);
    // Stands still in the present pose, without completing.
    void Stop(int track = 0);
    // Ends all animations and takes the rest pose.
    void Reset();

    bool IsPlaying(int track = 0) const;
    // Playing, and not for ever.
    bool IsGoingToEnd(int track = 0) const;
    // What the track plays or last played; empty when nothing.
    std::string_view Current(int track = 0) const;

    void Advance(float seconds);

protected:
    // `unit` is the size of a unit of the drawing in the node's space.
    void Paint(DrawList& list, DrawList::Material material, Color color, float unit);
    Rect RestBounds(float unit) const;
    // None when there is no such part.
    std::optional<Vec2> Joint(std::string_view part, float unit);

    SkeletonDataPtr data;

private:
    using Pose = std::vector<SkeletonData::PartPose>;

    struct Track {
        const SkeletonData::Animation* animation = nullptr;
        float seconds = 0; // within the pass
        int passesLeft = forEver;
        bool playing = false;
    };
    struct PlacedPart {
        Affine transform;
        float alpha = 1;
    };

    Affine Mirror(float unit) const;
    void TakePose();
    void PlaceParts(float unit);

    std::map<int, Track> tracks;
    Pose pose;
    Pose blendFrom;
    float blendSeconds = 0;
    float blendLeft = 0;
    std::vector<PlacedPart> placed;
};

} // namespace vistrel
