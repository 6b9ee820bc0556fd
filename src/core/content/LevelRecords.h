#pragma once

#include <string>
#include <vector>

namespace vistrel {

// Where one cut-out piece lies on a level's picture.
struct ClipSiteInfo {
    std::string name;
    int width = 0;
    int height = 0;
    int dx = 0;
    int dy = 0;
};

template <class F> void Describe(F& f, ClipSiteInfo& r) {
    f("name", r.name);
    f("width", r.width);
    f("height", r.height);
    f("dx", r.dx);
    f("dy", r.dy);
}

// The description of a find-hidden, differences or classic-puzzle level.
struct LevelTextureConfig {
    int width = 0;
    int height = 0;
    std::vector<ClipSiteInfo> part;
};

template <class F> void Describe(F& f, LevelTextureConfig& r) {
    f("width", r.width);
    f("height", r.height);
    f("part", r.part);
}

// The hint for one clip of a scene.
struct TipClip {
    std::string name;
    std::string context;
};

template <class F> void Describe(F& f, TipClip& r) {
    f("name", r.name);
    f("context", r.context);
}

// A scene's hints in one language.
struct TipClause {
    std::string type; // the language's English name
    std::vector<TipClip> contexts;
};

template <class F> void Describe(F& f, TipClause& r) {
    f("type", r.type);
    f("contexts", r.contexts);
}

} // namespace vistrel
