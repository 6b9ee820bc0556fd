#pragma once

#include <string>
#include <vector>

namespace vistrel {

// One looping animation of a clip.
struct ClipAnimation {
    int animtionType = 0; // move, rotate, scale, colour, frames, path
    int curve = 0;        // an Ease
    int loopType = 0;
    int pathType = 0;
    bool closePath = false;
    double duration = 0;
    double startDelayTime = 0;
    double endDelayTime = 0;
    std::vector<double> startValue;
    std::vector<double> endValue;
    std::vector<std::string> framClipsName;
    std::vector<double> wayPoints; // x, y and z of each
};

template <class F> void Describe(F& f, ClipAnimation& r) {
    f("animtionType", r.animtionType);
    f("curve", r.curve);
    f("loopType", r.loopType);
    f("pathType", r.pathType);
    f("closePath", r.closePath);
    f("duration", r.duration);
    f("startDelayTime", r.startDelayTime);
    f("endDelayTime", r.endDelayTime);
    f("startValue", r.startValue);
    f("endValue", r.endValue);
    f("framClipsName", r.framClipsName);
    f("wayPoints", r.wayPoints);
}

// One sprite of a find-objects picture, in picture pixels, y up. Its id is its place in the list, from 1.
// The lists of numbers come from outside: they are empty when absent, and may be too short.
struct FindObjClipInfo {
    std::string clipName;
    bool canClick = false;
    float piovt_x = 0;
    float piovt_y = 0;
    int layer = 0;
    float width = 0;
    float height = 0;
    float dx = 0;
    float dy = 0;
    std::vector<float> startRotate; // degrees about x, y, z
    std::vector<float> startScale;  // x, y, z
    std::vector<float> startColor;  // r, g, b, a
    std::string parent;
    std::vector<ClipAnimation> clipAnimations;

    bool IsTarget() const { return canClick && clipName.size() >= 2; }
};

template <class F> void Describe(F& f, FindObjClipInfo& r) {
    f("clipName", r.clipName);
    f("canClick", r.canClick);
    f("piovt_x", r.piovt_x);
    f("piovt_y", r.piovt_y);
    f("layer", r.layer);
    f("width", r.width);
    f("height", r.height);
    f("dx", r.dx);
    f("dy", r.dy);
    f("startRotate", r.startRotate);
    f("startScale", r.startScale);
    f("startColor", r.startColor);
    f("parent", r.parent);
    f("clipAnimations", r.clipAnimations);
}

// The description of a find-objects level: a main picture and the clips on it, in drawing order.
struct FindObjConfig {
    std::string mainName;
    std::string bgColor;
    float layerWidth = 0;
    float layerHeight = 0;
    bool useBoundary = false;
    float mainWidth = 0;
    float mainHeight = 0;
    std::vector<FindObjClipInfo> clipInfos;
};

template <class F> void Describe(F& f, FindObjConfig& r) {
    f("mainName", r.mainName);
    f("bgColor", r.bgColor);
    f("layerWidth", r.layerWidth);
    f("layerHeight", r.layerHeight);
    f("useBoundary", r.useBoundary);
    f("mainWidth", r.mainWidth);
    f("mainHeight", r.mainHeight);
    f("clipInfos", r.clipInfos);
}

} // namespace vistrel
