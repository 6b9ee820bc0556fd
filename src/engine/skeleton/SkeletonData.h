#pragma once

#include "engine/draw/Sprite.h"
#include "engine/motion/Ease.h"

#include <array>

namespace vistrel {

struct SkeletonData;
using SkeletonDataPtr = std::shared_ptr<const SkeletonData>;

// A figure of rigid parts with its key frames, as the content builder writes it (see content/motions/README.md).
// Places are those of the rest pose, in units of the drawing with y upward.
struct SkeletonData {
    enum Channel { X, Y, Turn, ScaleX, ScaleY, Alpha, ChannelCount };
    using PartPose = std::array<float, ChannelCount>;
    static constexpr PartPose restPose{0, 0, 0, 1, 1, 1};

    struct Part {
        std::string name;
        int parent = -1; // always an earlier part
        Vec2 joint;
        float alpha = 1;
    };
    // Pictures are drawn in their order, whatever parts they hang on.
    struct Picture {
        int part = 0;
        Rect place;
        Rect uv;
    };
    struct Keys {
        enum class Between { Smooth, Straight, Jump };

        int part = 0;
        Channel channel = X;
        Between between = Between::Smooth;
        Curve curve; // over the share of one pass

        float At(float share) const;
    };
    struct Animation {
        std::string name;
        float seconds = 1;
        int times = 1; // 0: for ever
        std::vector<Keys> keys;
    };

    std::vector<Part> parts;
    std::vector<Picture> pictures;
    std::vector<Animation> animations;
    TexturePtr texture;
    Rect bounds; // of the rest pose

    // Null, or -1, when there is none.
    const Animation* FindAnimation(std::string_view name) const;
    int FindPart(std::string_view name) const;

    // Null when the text is broken or there is no texture.
    static SkeletonDataPtr Parse(std::string_view text, TexturePtr texture);
    // From the resources PATH_ske and PATH_tex; read once. Null when it is missing or broken.
    static SkeletonDataPtr Load(std::string_view path);
};

// Templates name a skeleton by its path.
bool ReadJson(const Json& json, SkeletonDataPtr& data);

} // namespace vistrel
