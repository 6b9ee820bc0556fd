#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {

// What the two announcements of a mode share: they grow from nothing, and offer to go there now or later. Their
// templates use "Menu/UnlockPopup".
class UnlockPopup : public UIPopupWindow {
public:
    void EnterAnimation(Action onComplete) override;

protected:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1999}; }
    void InitWindowOnAwake() override;

    virtual void GotoBtnOnClick() = 0;
    static void OpenTargetPanel(int panelID);

    Label* m_Text = nullptr;
    Image* m_ModeIcon = nullptr;
};

} // namespace vistrel
