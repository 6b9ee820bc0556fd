#pragma once

// The entries of a clip's "clipAnimations". They are played by the components in modes/scenes/animations.

#include "engine/motion/Tween.h"
#include "modes/scenes/format/Results.h"

namespace vistrel::scenes {
namespace anim {

struct Common {
    int animID = 0;
    bool autoPlay = false;
    bool autoKill = false; // goes back to its start when it ends
    int loops = Forever;
    float startDelayTime = 0;
    float endDelayTime = 0;

    void FirstKeys(auto& f) {
        f("animID", animID);
        f("autoPlay", autoPlay);
        f("autoKill", autoKill);
    }

    void DelayKeys(auto& f) {
        f("startDelayTime", startDelayTime);
        f("endDelayTime", endDelayTime);
    }
};

struct Tweened : Common {
    float duration = 1;
    Ease curve = Ease::Linear;
    LoopType loopType = LoopType::Yoyo;

    void TweenKeys(auto& f, bool* closePath = nullptr) {
        FirstKeys(f);
        f("duration", duration);
        if (closePath)
            f("closePath", *closePath);
        DelayKeys(f);
        f("curve", curve);
        f("loopType", loopType);
        f("loops", loops);
    }
};

struct Move : Tweened {
    Vec3 endPos;

    void Keys(auto& f) {
        TweenKeys(f);
        f.Optional("endPos", endPos);
    }
};

struct Rotate : Tweened {
    Vec3 endRotate;

    void Keys(auto& f) {
        TweenKeys(f);
        f.Optional("endRotate", endRotate);
    }
};

struct Scale : Tweened {
    Vec3 endScale{1, 1, 1};

    void Keys(auto& f) {
        TweenKeys(f);
        f.Optional("endScale", endScale);
    }
};

struct Tint : Tweened {
    Color endColor;

    void Keys(auto& f) {
        TweenKeys(f);
        f("endColor", endColor);
    }
};

struct Frames : Common {
    float interval = 1;
    std::vector<std::string> sprites;

    void Keys(auto& f) {
        FirstKeys(f);
        f("interval", interval);
        DelayKeys(f);
        f("loops", loops);
        f.NullBelow(2, "sprites", sprites);
    }
};

struct Path : Tweened {
    bool closePath = false;
    std::vector<float> wayPoints; // x and y in turn

    void Keys(auto& f) {
        TweenKeys(f, &closePath);
        f.Optional("wayPoints", wayPoints);
        if (f.reads && wayPoints.size() % 2 != 0)
            wayPoints.clear();
    }
};

struct Skeletal : Common {
    std::string configNum;
    std::string animationRes;
    std::string animationName;

    void SkeletonKeys(auto& f) {
        f("loops", loops);
        f("configNum", configNum);
        f("animationRes", animationRes);
        f("animationName", animationName);
    }
};

struct Armature : Skeletal {
    void Keys(auto& f) {
        FirstKeys(f);
        DelayKeys(f);
        SkeletonKeys(f);
    }
};

struct Spine : Skeletal {
    bool flipX = false;
    bool flipY = false;
    Vec2 animAnchoredPos;
    float animScale = 1; // of its time
    Color animColor;
    float startRangeMin = 0;
    float startRangeMax = 0;

    void Keys(auto& f) {
        FirstKeys(f);
        f("flipX", flipX);
        f("flipY", flipY);
        SkeletonKeys(f);
        f("animAnchoredPosX", animAnchoredPos.x);
        f("animAnchoredPosY", animAnchoredPos.y);
        f("animScale", animScale);
        f.Optional("animColor", animColor);
        f.Optional("startRangeMin", startRangeMin);
        f.Optional("startRangeMax", startRangeMax);
    }
};

// In the order of AnimType.
using Any = std::variant<Move, Rotate, Scale, Tint, Frames, Path, Armature, Spine, UnknownKind>;
static_assert(std::variant_size_v<Any> == static_cast<size_t>(AnimType::Count) + 1);

} // namespace anim

struct ClipAnimationInfo {
    anim::Any entry;

    void Keys(auto& f) { f.Kind("animType", entry, f.dialect.unknownAnimations); }
};

} // namespace vistrel::scenes
