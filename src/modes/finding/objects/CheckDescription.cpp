#include "modes/finding/objects/CheckDescription.h"

#include "modes/finding/objects/ClipAnimations.h"
#include "modes/level/picture/FindSprite.h"

namespace vistrel {
namespace {

constexpr size_t maxClips = 2000;
constexpr size_t maxAnimations = 4000;
constexpr double maxNumber = 1e5;

// Walks a record, and notes any real number that no picture could need.
struct NumberCheck {
    template <class T> void operator()(const char*, const T& value) {
        if constexpr (std::floating_point<T>)
            isSound &= std::abs(value) <= maxNumber;
        else if constexpr (requires { Describe(*this, const_cast<T&>(value)); })
            Describe(*this, const_cast<T&>(value));
    }

    template <class T> void operator()(const char* key, const std::vector<T>& list) {
        for (const T& item : list)
            (*this)(key, item);
    }

    bool isSound = true;
};

bool CanBeTapped(const FindObjClipInfo& clip, const FindObjConfig& config) {
    const Vec2 size{clip.width, clip.height};
    const Vec2 scale = ToVec2(clip.startScale).value_or(Vec2{1, 1});
    const Vec2 middle = Vec2{clip.dx, clip.dy} + Vec2{0.5f - clip.piovt_x, 0.5f - clip.piovt_y} * size;
    const Vec2 picture{std::max(config.layerWidth, config.mainWidth), std::max(config.layerHeight, config.mainHeight)};
    return size.x > 0 && size.y > 0 && scale.x * scale.y != 0 && Rect::Around({}, picture).Contains(middle);
}

} // namespace

std::string_view DescriptionFault(const FindObjConfig& config, std::span<const SpritePtr> sprites, int layerCount) {
    NumberCheck numbers;
    numbers("", config);
    if (!numbers.isSound)
        return "a number is absurd";
    if (std::min({config.layerWidth, config.layerHeight, config.mainWidth, config.mainHeight}) < 1)
        return "the picture has no size";
    if (!FindSprite(sprites, config.mainName))
        return "the main picture is missing";
    if (config.clipInfos.size() > maxClips)
        return "it has too many clips";

    bool hasTarget = false;
    size_t animations = 0;
    for (const FindObjClipInfo& clip : config.clipInfos) {
        if (animations += clip.clipAnimations.size(); animations > maxAnimations)
            return "it has too many animations";
        if (clip.layer < 0 || clip.layer >= layerCount)
            return "a clip is on no layer";
        if (!clip.IsTarget() || !FindSprite(sprites, clip.clipName))
            continue;
        if (!CanBeTapped(clip, config))
            return "a target is out of reach";
        hasTarget = true;
    }
    return hasTarget ? "" : "there is nothing to find";
}

} // namespace vistrel
