#pragma once

#include "shell/windows/WindowData.h"

#include <string>

namespace vistrel {

class Node;

struct LoadContextData : BaseWindowContextData {
    int index = 1;        // picks picture and tip: 1 finding, 2 endless, 3 differences, 4 decode, 10 classic puzzle
    Action closeCallback; // all that the close button does; without it there is no button
};

struct TooltipContextData : BaseWindowContextData {
    static constexpr int plain = 0;
    static constexpr int pointing = 1;

    std::string context; // the text
    Ref<Node> targetTf;  // none: the middle of the screen
    int type = plain;
    float duration = 2;
    Action gotoAction;   // makes the bubble a button
    bool beside = false; // it points from the side where that keeps it within its bar
};

struct ConfirmContextData : BaseWindowContextData {
    std::string text;
    Action closeCallback;
    Action confirmCallback;
};

struct CommonTipWindowContextData : BaseWindowContextData {
    std::string titleStr;
    std::string desStr;
    std::string btnStr;
};

struct TutorialContextData : BaseWindowContextData {
    int index = 0;
    Action onComplete;
    bool canDestroyTutorialWindow = false; // not read
};

// For a window with two choices and a close button.
struct CallbackContextData : BaseWindowContextData {
    Action callback_1;
    Action callback_2;
    Action closeCallback;
};

} // namespace vistrel
