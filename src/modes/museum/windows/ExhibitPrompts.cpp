// The questions before a move that leaves a stand empty.

#include "core/base/KeyValueUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumResources.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel::museum {

class ExhibitPrompt : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return PaintingTransferContextData{.type = WebMuseumThingsConfig::curio}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        currentData = context.Get<PaintingTransferContextData>();
        RefreshText();
    }

protected:
    explicit ExhibitPrompt(const char* neverKey) : neverKey(neverKey) {}

    PaintingTransferContextData currentData;

private:
    void InitWindowOnAwake() override {
        OnClick("Container/confirm", [this] { Confirm(); });
        OnClick("Container/neverHint", [this] {
            KeyValueUtils::SetString(neverKey, neverKey);
            Confirm();
        });
    }

    void Confirm() {
        Invoke(std::exchange(currentData.transferCallback, {}));
        CloseWindow();
    }

    const char* neverKey;
};

class UIPaintingTransferWindow : public ExhibitPrompt {
public:
    UIPaintingTransferWindow() : ExhibitPrompt("PaintingReplaceHint") {}

    void RefreshText() override {
        const bool isCurio = currentData.type == WebMuseumThingsConfig::curio;
        Child<Label>("Container/Context")
            ->SetText(GameUtility::GetText(isCurio ? "ReplaceQiwuTip" : "ReplacePaintingTip"));
        for (const char* stand : {"Container/boothImg/From", "Container/boothImg/To"})
            Child<Image>(stand)->sprite = MuseumResources::GetStandSprite(currentData.type, 2);
    }
};

class UIPaintingRemoveWindow : public ExhibitPrompt {
public:
    UIPaintingRemoveWindow() : ExhibitPrompt("PaintingRemoveHint") {}
};

} // namespace vistrel::museum

namespace vistrel {

template WindowClass ClassOf<museum::UIPaintingTransferWindow>();
template WindowClass ClassOf<museum::UIPaintingRemoveWindow>();

} // namespace vistrel
