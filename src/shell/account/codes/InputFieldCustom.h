#pragma once

#include "engine/input/Pointer.h"

namespace vistrel {

class TextField;

// Beside a TextField: holding a finger on it brings up its child "pasteBtn", when the clipboard holds a text.
class InputFieldCustom : public Component, public PressHandler {
public:
    void ClosePasteBtn() const { pasteBtn->SetActive(false); }

    void Wake() override;
    void Update() override;
    void OnPress(const PointerEvent&) override { pressed = true; }
    void OnRelease(const PointerEvent&) override { pressed = false; }

private:
    void PasteBtnOnClick() const;

    TextField* inputField = nullptr;
    Node* pasteBtn = nullptr;
    bool pressed = false;
    float time = 0;
};

} // namespace vistrel
