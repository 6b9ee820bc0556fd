#pragma once

#include "engine/motion/Tween.h"
#include "modes/stories/StoryProgress.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel {
class ScrollView;
}

namespace vistrel::stories {

// The menu's panel: a case file for each story, and empty ones after them.
class Detective2Rect : public BaseMenuRect {
public:
    void Show(Action onComplete) override;
    void Hide() override;
    void AllowScrolling(bool allow) override;
    void Wake() override;

private:
    void RefreshShow();
    void OnStoryTapped(const Story& story);
    void ToggleTip(Node& cell);

    ScrollView* m_Scroll = nullptr;
    std::vector<Node*> items; // one for each story
    bool hasTutorial = false;
};

} // namespace vistrel::stories
