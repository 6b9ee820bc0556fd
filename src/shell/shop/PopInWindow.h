#pragma once

#include "shell/windows/UIWindowBase.h"

namespace vistrel {

class CanvasGroup;
class Confetti;

// The base of the offers and presents that do not slide: the backdrop fades in, a picture springs up, and confetti
// follows. Its template uses "Rewards/PopIn" and names the picture "m_Person".
class PopInWindow : public UIWindowBase {
public:
    void Wake() override;
    void ShowWindow(const WindowContext& context) override;

protected:
    Node* m_Person = nullptr;

private:
    CanvasGroup* m_BGMask = nullptr;
    Confetti* fireworks = nullptr;
    Tween entry;
};

} // namespace vistrel
