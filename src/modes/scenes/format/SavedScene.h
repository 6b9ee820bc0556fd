#pragma once

// How a scene stood when it was saved. What is here takes the place of the level's own values.

#include "engine/data/Record.h"

namespace vistrel::scenes {

struct AnimationInfo {
    int animID = 0;
    bool autoPlay = false;
};

template <class F> void Describe(F& f, AnimationInfo& r) {
    f("animID", r.animID);
    f("autoPlay", r.autoPlay);
}

struct DecodeClipData {
    enum Raycast { NoImage, TakesTaps, TakesNoTaps };

    int zuID = 0;
    int logicID = 0;
    int stateValue = 0;
    bool active = true;
    int imgRaycast = NoImage;
    Color color;
    Vec2 pos;
    Vec3 rot;
    Vec3 scale{1, 1, 1};
    std::vector<AnimationInfo> animInfos;
};

template <class F> void Describe(F& f, DecodeClipData& r) {
    f("zuID", r.zuID);
    f("logicID", r.logicID);
    f("stateValue", r.stateValue);
    f("active", r.active);
    f("imgRaycast", r.imgRaycast);
    f("color", r.color);
    f("pos", r.pos);
    f("rot", r.rot);
    f("scale", r.scale);
    f("animInfos", r.animInfos);
}

struct DecodePageData {
    int id = 0;
    Vec2 pos;
    float scale = 1;
    float alpha = 1;
    bool isActive = true;
};

template <class F> void Describe(F& f, DecodePageData& r) {
    f("id", r.id);
    f("pos", r.pos);
    f("scale", r.scale);
    f("alpha", r.alpha);
    f("isActive", r.isActive);
}

struct DecodeScrollData {
    std::optional<Vec2> curPos; // none in a scene that does not scroll
    bool active = false;
};

template <class F> void Describe(F& f, DecodeScrollData& r) {
    f("curPos", r.curPos);
    f("active", r.active);
}

struct DecodePagesData {
    std::optional<DecodeScrollData> scrollData;
    std::vector<DecodePageData> pageDatas;
    std::vector<DecodeClipData> clipDatas;
};

template <class F> void Describe(F& f, DecodePagesData& r) {
    f("scrollData", r.scrollData);
    f("pageDatas", r.pageDatas);
    f("clipDatas", r.clipDatas);
}

// A file holds the whole record, or without pages only the list of its clips. One that is missing, broken or of the
// other kind gives an empty record, with which the scene starts afresh.
DecodePagesData ReadSavedScene(const std::string& path, bool withPages = false);
void WriteSavedScene(const std::string& path, const DecodePagesData& saved, bool withPages);

} // namespace vistrel::scenes
