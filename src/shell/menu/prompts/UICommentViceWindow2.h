#pragma once

#include "shell/windows/UIPopupWindow.h"

namespace vistrel {

class Button;
class Graphic;
class SelectedBar;

// The rating prompt after a won level. The manager does not know it: the level makes its template, and shows it with a
// PauseContextData whose close callback goes on with the outcome.
class UICommentViceWindow2 : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override;
    void Update() override;

private:
    void InitWindowOnAwake() override;
    void OnEntered() override;
    void BeforeDestroyWindow() override;
    Action DefaultChoice() override { return closeCallback; }

    void RefreshShow();
    void SetCanRate(bool canRate) const;
    Routine Demonstrate();
    void Rate();

    SelectedBar* m_SelectedBar = nullptr;
    Button* m_CloseBtn = nullptr;
    Button* m_CommentBtn = nullptr;
    Node* m_ConfirmBtn = nullptr;
    Node* m_CommentBtnIcon = nullptr;
    Node* m_HandImg = nullptr;
    Graphic* m_ClickDesText = nullptr;
    Node* m_Mask = nullptr;

    Action closeCallback;
    bool hasRated = false;
    bool _focus = true;
    float _timer = 0;
};

} // namespace vistrel
