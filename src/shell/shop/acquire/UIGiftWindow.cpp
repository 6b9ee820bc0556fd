#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/PropConfig.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/shop/PropViews.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/effects/Confetti.h"

namespace vistrel {

// Shows the first ten entries of a gift from the host. The hub has granted all of them.
class UIGiftWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;
    // A second gift joins the first.
    void UpdataWindow(const WindowContext& context) override;

private:
    static constexpr size_t cellsPerLine = 5;
    static constexpr size_t cellCount = 10;

    struct Cell {
        Node* root;
        Image* icon;
        Label* numText;
    };

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override;
    void OnEntered() override;

    std::vector<Cell> cells;
    size_t filledCells = 0;
    Confetti* confetti = nullptr;
};

WindowContext UIGiftWindow::SampleContext() {
    GiftWindowContextData sample;
    sample.Items = {{PropID::Glass, 5}, {PropID::Timer, 3}, {PropID::Scanner, 2}};
    return sample;
}

void UIGiftWindow::InitWindowOnAwake() {
    for (size_t i = 0; i < cellCount; ++i) {
        Node* cell = Child(Format("Container/GiftGroup/Line{0}/Item{1}", i / cellsPerLine, i));
        cells.push_back({cell, cell->Child<Image>("Icon"), cell->Child<Label>("NumText")});
    }
    confetti = Field<Confetti>("Confetti");
    for (const char* button : {"ConfirmBtn", "MaskBG"})
        OnClick(button, [this] { CloseWindow(); });
}

void UIGiftWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    UpdataWindow(context);
}

void UIGiftWindow::UpdataWindow(const WindowContext& context) {
    for (const auto& [propID, amount] : context.Get<GiftWindowContextData>().Items) {
        if (filledCells == cellCount)
            return;
        const Cell& cell = cells[filledCells++];
        cell.root->Parent()->SetActive(true);
        cell.root->SetActive(true);
        cell.icon->sprite = PropViews::Icon(propID);
        cell.numText->SetText(Concat("×", amount));
    }
}

void UIGiftWindow::OnEntered() {
    confetti->Burst();
    AudioManager::I().PlaySound(AudioName::Reward);
}

template WindowClass ClassOf<UIGiftWindow>();

} // namespace vistrel
