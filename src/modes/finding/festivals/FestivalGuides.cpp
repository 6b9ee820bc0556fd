#include "modes/finding/festivals/FestivalGuides.h"

#include "core/base/KeyValueUtils.h"
#include "engine/ui/Button.h"
#include "modes/finding/festivals/Festival.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/bars/FestivalLevelList.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

using Shade = UITutorialWindow::Shade;

constexpr int halloweenGuide = 15;
constexpr float bubbleY = 200;

// Null while the menu does not show it.
Node* FindEntrance(std::string_view name) {
    const UIMenuWindow* menu = UIMenuWindow::Find();
    Node* button = menu ? menu->GetNode().GetAll<FestivalLevelList>().at(0)->GetNode().Child(name) : nullptr;
    return button && button->IsActive() ? button : nullptr;
}

bool HasPassedAny(const Festival& festival) {
    return std::ranges::any_of(festival.ReadLevels(), &LevelItemData::m_PassLevel);
}

Routine LeadTo(UITutorialWindow& overlay, Ref<Node> entrance) {
    overlay.HandPulse(*entrance, true);
    overlay.ShowMask(Shade::Clear);
    co_await overlay.ButtonSpotlight(*entrance, 0.5f);
    overlay.HideMask();
    co_await overlay.WaitForClick(entrance ? entrance->Get<Button>() : nullptr);
    overlay.HideHole();
    overlay.Hush();
}

Routine Tutorial_15(UITutorialWindow& overlay) {
    Node* entrance = FindEntrance("Halloween");
    if (!entrance || HasPassedAny(Festival::halloween))
        co_return;
    KeyValueUtils::SetInt(Festival::halloween.freeKey, 1);
    overlay.SayLarge(GameUtility::GetText("Halloween_tips_7"), bubbleY);
    co_await LeadTo(overlay, entrance);
}

// Christmas, and how long it is still to be waited for.
Routine Tutorial_16(UITutorialWindow& overlay) {
    constexpr int hour = 3600;
    constexpr int day = 24 * hour;
    Node* entrance = FindEntrance("Christmas");
    if (!entrance || HasPassedAny(Festival::christmas))
        co_return;
    const int64_t seconds = Festival::christmas.SecondsUntilFree();
    const bool isFree = KeyValueUtils::HasKey(Festival::christmas.freeKey);
    overlay.SayLarge(GameUtility::GetText(isFree ? "Christmas_tips_8" : "Christmas_tips_6"), bubbleY, true);
    co_await LeadTo(overlay, entrance);
    if (seconds < 1)
        co_return;

    overlay.ShowMask(Shade::Clear);
    co_await Seconds{0.5};
    overlay.SayLarge(GameUtility::GetFormattedText("Christmas_tips_7", seconds / day, seconds % day / hour), bubbleY,
                     true);
    overlay.ShowMask(Shade::Dim);
    co_await overlay.ReadAndTap();
}

// It only points: the mask takes the tap.
Routine Tutorial_17(UITutorialWindow& overlay) {
    Node* entrance = FindEntrance("FestivalChapter");
    if (!entrance)
        co_return;
    overlay.SayLarge(GameUtility::GetText("Christmas_tips_9"), bubbleY);
    overlay.HandPulse(*entrance, true);
    overlay.ShowMask(Shade::Clear);
    co_await overlay.ReadAndTap();
}

} // namespace

void RegisterFestivalGuides() {
    GuideTable& guides = GuideTable::I();
    guides.Add(halloweenGuide, Tutorial_15);
    guides.Add(MenuGuides::christmas, Tutorial_16);
    guides.Add(MenuGuides::festivalChapter, Tutorial_17);
}

} // namespace vistrel
