#include "modes/finding/Guides.h"

#include "core/config/ConfigurationManager.h"
#include "modes/level/picture/PictureGameWindow.h"
#include "modes/level/picture/PictureView.h"
#include "shell/guides/GuideTable.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

constexpr float readSeconds = 1; // before a text's step goes on
constexpr float pinchSeconds = 0.5f;
constexpr float pinchLessonSeconds = 2.5f;

// While it lives, the player can neither zoom nor pan.
class StillPicture {
public:
    explicit StillPicture(PictureGameWindow& window) : level(window) { Close(true); }
    StillPicture(const StillPicture&) = delete;
    ~StillPicture() { Close(false); }

private:
    void Close(bool close) const {
        if (!level)
            return;
        level->CloseZoom(close);
        level->CloseScroll(close);
    }

    Ref<PictureGameWindow> level;
};

Routine TeachPinch(UITutorialWindow& overlay, PictureGameWindow& level) {
    overlay.Veil();
    overlay.Say("TwoTouch");
    overlay.ShowPinch();
    co_await Seconds{readSeconds};
    overlay.PlayPinch(pinchSeconds);
    level.Tutor_Zoom(pinchSeconds);
    co_await Seconds{pinchLessonSeconds};
    overlay.Hush();
}

Routine TeachFind(UITutorialWindow& overlay, PictureGameWindow& level, ShowingItem_FindObj& entry, SpriteClip& target) {
    co_await overlay.Spotlight(entry.GetNode());
    overlay.Say("FindItem");
    co_await Seconds{readSeconds};
    co_await overlay.WaitForTap();

    overlay.Hush();
    overlay.Veil();
    // The glide frees the picture when it ends, and it must stay free if the guide has been cut short by then.
    Object lesson;
    level.MoveToSpriteClipSite(target, WhileAlive(&lesson, [&level] { level.CloseScroll(true); }));
    co_await WaitUntil([&] { return !level.View().IsGliding(); });
    co_await overlay.Spotlight(target.GetRaycastRect(), &target.GetRaycastRect());
    overlay.HandPulse();
    co_await WaitUntil([&] { return level.Tutor_ClickTargetItem(target.id); });
}

// Find objects: the pinch, the bar and the first find.
Routine Tutorial_6(UITutorialWindow& overlay) {
    const auto& saves = ConfigurationManager::I().levelInfos_findObj.infos;
    auto* level = UICenterMasterManager::I().GetGameWindowScript<PictureGameWindow>(WindowID_SixthMode);
    SpriteClip* target = level ? level->FindOneItem() : nullptr;
    ShowingItem_FindObj* entry = target ? level->GetShowingItemForID(target->id) : nullptr;
    if (!entry || saves.empty() || !saves.front()->foundClips.empty())
        co_return;

    overlay.EndWith(target->GetNode());
    const StillPicture still(*level);
    level->MoveShowingItemToCenter(*entry);
    co_await TeachPinch(overlay, *level);
    co_await TeachFind(overlay, *level, *entry, *target);
}

} // namespace

void RegisterFindingGuides() {
    GuideTable::I().Add(6, Tutorial_6);
}

} // namespace vistrel
