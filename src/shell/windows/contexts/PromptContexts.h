#pragma once

#include "shell/windows/WindowData.h"

#include <string>

namespace vistrel {

struct CommentWindowContextData : BaseWindowContextData {
    int state = 0; // is sent with the request for a rating
    Action closeAction;
};

// Says which hint the player is complaining about.
struct TipsFeedBackMsg {
    std::string gameMode;
    std::string levelCode;
    int position = 0; // the level's id
    std::string tag;  // the hint's
    std::string language;
};

template <class F> void Describe(F& f, TipsFeedBackMsg& r) {
    f("gameMode", r.gameMode);
    f("levelCode", r.levelCode);
    f("position", r.position);
    f("tag", r.tag);
    f("language", r.language);
}

struct TipsFeedBackContextData : BaseWindowContextData {
    std::string tips; // the hint's text
    TipsFeedBackMsg msg;
    Action submitCallback; // runs once a submitted form has gone
};

struct IOSTestflightWindowContextData : BaseWindowContextData {
    Action confirmAction;
};

} // namespace vistrel
