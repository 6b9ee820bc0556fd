#include "modes/maps/shell/GuideManager.h"

#include "core/base/KeyValueUtils.h"

namespace vistrel::maps {

bool GuideConfig::IsGuideFinish() const {
    return KeyValueUtils::GetInt(GuideKey) == 1;
}

void GuideConfig::FinishGuide() const {
    KeyValueUtils::SetInt(GuideKey, 1);
}

std::vector<GuideConfig> GuideManager::FindLargeSteps() {
    using enum GuideType;
    return {
        {.GuideKey = "Touch", .GType = Touch, .Des = "Bm_guide1"},
        {.GuideKey = "CollectAll",
         .GType = CollectAll,
         .Des = "Bm_guide2",
         .HandRotate = {0, 0, 140},
         .TipsPos = {0, -452.74f}},
        {.GuideKey = "Pinch",
         .DelayTime = 5,
         .GType = Pinch,
         .Des = "Bm_guide3",
         .HandScale = {100, -100},
         .HandRotate = {0, 0, 270},
         .TipsPos = {0, 300}},
        {.GuideKey = "Trigger", .DelayTime = 25, .GType = Trigger},
        {.GuideKey = "Mini", .GType = Mini},
    };
}

std::optional<GuideConfig> GuideManager::GetCurGuide() const {
    const auto found = std::ranges::find_if_not(List_Guides, &GuideConfig::IsGuideFinish);
    return found == List_Guides.end() ? std::nullopt : std::optional(*found);
}

void GuideManager::ForceFinshiGuide(GuideType guideType) const {
    if (const auto found = std::ranges::find(List_Guides, guideType, &GuideConfig::GType); found != List_Guides.end())
        found->FinishGuide();
}

// Spares: nothing in the game calls these.
void GuideManager::Reset() const {
    for (const GuideConfig& guide : List_Guides)
        KeyValueUtils::SetInt(guide.GuideKey, 0);
}

} // namespace vistrel::maps
