#pragma once

#include "engine/motion/Routine.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

enum class WindowID : int;
class Button;
class IAccountMenu;
class Label;

// A short message over its window, "Parts/Notice", which goes after three seconds, at a tap or by the back key.
class NoticePanel : public Component {
public:
    void Show(std::string_view key);
    void Wake() override;

private:
    Node* m_InformBG = nullptr;
    Label* m_InformText = nullptr;
    Tween stay;
};

// Shows the text, then adds one, two and three dots to it, for ever.
Routine ShowWaitingText(Label& label, std::string text, float secondsPerDot);

// A button that is not usable is grey.
void SetUsable(Button& button, bool usable);

// Hides a profile window while another popup stands in its place, and brings it back. Nothing when it is not there.
void SetProfileTransparent(WindowID profile, bool transparent, float delay = 0);

// Null when the menu has not been made.
IAccountMenu* FindAccountMenu();

} // namespace vistrel
