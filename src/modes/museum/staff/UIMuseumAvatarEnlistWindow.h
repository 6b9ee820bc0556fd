#pragma once

#include "modes/museum/Contexts.h"
#include "modes/museum/income/Armatures.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel {
class Image;
}

namespace vistrel::museum {

// Presents a recruit on a lit platform, after a white flash. What the draw has brought is saved already.
class UIMuseumAvatarEnlistWindow : public UIWindowBase {
public:
    static WindowContext SampleContext();
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;

    Button* GetOKBtn() const { return okBtn; }

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 2000}; }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override;
    void Paint(MuseumAvatarQuality quality);
    void ShowPanel();

    AvatarEnlistContextData data;
    Node* contentRect = nullptr;
    Node* armatureHolder = nullptr;
    Image* mask = nullptr;
    Button* okBtn = nullptr;
    Skin figure;
};

} // namespace vistrel::museum
