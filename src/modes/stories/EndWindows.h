#pragma once

#include "engine/base/Signal.h"
#include "modes/stories/DialogManager.h"
#include "modes/stories/StoryProgress.h"
#include "shell/windows/effects/EffectAnim.h"
#include "shell/windows/effects/EffectPool.h"

#include <span>

namespace vistrel {
class Skeleton;
}

namespace vistrel::stories {

// What the end window shows after the last story. Its choice among the other modes is hidden, and leads nowhere.
class AllComplete : public Component {
public:
    // The entries count from 1.
    void Select(int id);
    void Wake() override;

private:
    std::vector<Node*> selectedMarks;
};

// The evidence of a solved story, and the way on.
class GameOverWindow : public Component {
public:
    Signal<> onNext;
    Signal<> onClose;

    void Show(std::span<const Question> questions, bool hasNext);
    void Wake() override;

private:
    Skeleton* m_LabaAnim = nullptr;
    Skeleton* m_CaidaiAnim = nullptr;
    Node* m_ContentBg = nullptr;
    Node* m_ItemRoot1 = nullptr;
    Node* m_ItemRoot2 = nullptr;
    Node* m_HasNxt = nullptr;
    Node* m_AllComplete = nullptr;
};

// A magnifier for a story that is solved for the first time, or two for a video.
class GiftWindow : public Component {
public:
    void Show(const Story& solved);
    void Wake() override;

private:
    Routine Unwrap();
    // It is granted even when this window has gone meanwhile.
    Action Grant(int count);
    void ShowCount(int count);

    Story story;
    Node* m_Box = nullptr;
    Node* m_PropIcon = nullptr;
    Node* m_Stars = nullptr;
    EffectPool<TwinkleAnim> twinkle;
    Label* m_NumText = nullptr;
    Node* m_Offers = nullptr;
    Node* m_CloseBtn = nullptr;
};

} // namespace vistrel::stories
