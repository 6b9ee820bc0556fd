#pragma once

#include "engine/draw/Sprite.h"
#include "shell/windows/WindowData.h"

#include <string>

namespace vistrel {

struct LevelContextData : BaseWindowContextData {
    int chapterID = 0;
    int levelID = 0;
    std::string assetName;
    bool restart = false; // forgets what had been found
    Action nextBtnAction; // not read
    int modeType = 0;     // the list that opened it: 0 the ordinary ones, 11 Halloween, 12 Christmas
};

struct ChapterContextData : BaseWindowContextData {
    int chapterId = 0;
};

// Each runs after the window has closed.
struct PauseContextData : BaseWindowContextData {
    Action closeCallback;   // continue
    Action restartCallback; // none: the button is grey
    Action backCallback;
    bool playsOn = false; // behind the window
};

// Where the player can go from a finished level.
struct GameSuccessCallback {
    Action NextAction;
    Action TaskAciton;
    Action MenuAction;
    Action MuseumAction;
    Action CloseAction;
    std::string level;               // not read
    bool needCheckNextLevel = false; // not read
    int nextLevelID = 0;             // 0 or less: there is none
};

struct GameSuccessContextData : BaseWindowContextData {
    int oldStarCount = 0;
    int starCount = 0;
    bool givesStars = true; // false: a cup stands in their place
    GameSuccessCallback callback;
    std::string levelStr;
    std::string packageStr;   // empty: no package is offered
    std::string topButtonStr; // empty: the usual caption
    int itemNum = 0;          // not read
    int gameType = 0;
    int currentLevelID = 0;
    int modeType = 0; // not read
    int area_id = 0;
};

struct UnlockLevelContextData : BaseWindowContextData {
    int id = 0; // the video's code
    int levelid = 0;
    std::string levelName; // the asset's
    TexturePtr showingTextrue;
    Action unlockAction;
};

struct UnlockLevelByPropWContextData : BaseWindowContextData {
    int type = 0;
    Action unlockAction;
    Action closeAction;
    // The video whose place it takes, and what that one is watched for. When its own is granted after a restart, that
    // one is paid.
    int insteadOf = 0;
    std::string subject = {};
    // For what also comes with time: it has come, so nothing is to be paid.
    std::function<bool()> isOver = {};
};

} // namespace vistrel
