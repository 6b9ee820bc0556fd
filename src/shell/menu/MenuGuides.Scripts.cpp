// The guides that run over the menu.

#include "shell/menu/MenuGuides.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel {
namespace {

// Keeps a panel's list from scrolling while it lives.
class StillList {
public:
    explicit StillList(BaseMenuRect* list) : panel(list) { Allow(false); }
    StillList(const StillList&) = delete;
    ~StillList() { Allow(true); }

private:
    void Allow(bool allow) const {
        if (panel)
            panel->AllowScrolling(allow);
    }

    Ref<BaseMenuRect> panel;
};

// Into the first decode level.
Routine Tutorial_11(UITutorialWindow& overlay) {
    constexpr float cardRadius = 44;
    const UIMenuWindow* menu = UIMenuWindow::Find();
    BaseMenuRect* panel = menu ? menu->FindPanel(PanelID::Decode) : nullptr;
    Button* playButton = panel ? panel->GetFirstPlayBtn() : nullptr;
    if (!playButton)
        co_return;
    Node& card = playButton->GetNode();
    overlay.EndWith(card);
    const StillList still(panel);
    const Vec2 size = card.WorldBounds().Size() / Screen::worldPerUnit; // a wide window shows larger cards
    const Vec2 corner = size / 2 - Vec2{cardRadius, cardRadius} * 0.6f;
    co_await overlay.Spotlight(card, {cardRadius, corner * 1.6f}, {cardRadius, corner}, 0.3f, &card);
    overlay.HandPulse();
    co_await overlay.WaitForClick(playButton);
}

// A tour of the bottom bar.
Routine Tutorial_7(UITutorialWindow& overlay) {
    const UIMenuWindow* menu = UIMenuWindow::Find();
    if (!menu)
        co_return;
    overlay.EndWith(menu->GetNode());
    const StillList still(menu->FindPanel(PanelID::FindHide));
    overlay.Veil();
    co_await Seconds{UITutorialWindow::readSeconds};
    const std::pair<ModeFamily, const char*> stops[] = {{ModeFamily::Decode, "GameMode_Decoede"},
                                                        {ModeFamily::Find, "GameMode_Find"},
                                                        {ModeFamily::Challenge, "GameMode_PVP"}};
    for (const auto& [family, key] : stops) {
        co_await overlay.Spotlight(menu->GetModeBtn(family), {1200}, {150}, 0.4f);
        overlay.Say(key);
        co_await overlay.ReadAndTap();
        overlay.Hush();
    }
}

// A word about the find modes.
Routine Tutorial_20(UITutorialWindow& overlay) {
    const UIMenuWindow* menu = UIMenuWindow::Find();
    if (!menu)
        co_return;
    overlay.EndWith(menu->GetNode());
    overlay.ShowMask(UITutorialWindow::Shade::Clear);
    overlay.SayAt("Unlock_tips_11", menu->GetModeBtn(ModeFamily::Find));
    co_await overlay.ReadAndTap();
}

} // namespace

void MenuGuides::Register() {
    GuideTable& guides = GuideTable::I();
    guides.Add(menu, Tutorial_7);
    guides.Add(decodeEnter, Tutorial_11);
    guides.Add(findMode, Tutorial_20);
}

} // namespace vistrel
