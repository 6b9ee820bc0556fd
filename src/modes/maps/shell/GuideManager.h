#pragma once

#include "engine/base/Math.h"
#include "engine/base/Single.h"

#include <vector>

namespace vistrel::maps {

enum class GuideType { Touch, CollectAll, Pinch, Trigger, Mini };

// One lesson, which is shown until the player has done it once. Positions are from the middle of the screen.
struct GuideConfig {
    std::string GuideKey; // also its preference
    float DelayTime = 0;
    GuideType GType = GuideType::Touch;
    bool IsShow = false;
    std::string Des; // the key of its tip; empty: none
    Vec2 HandPos;
    Vec2 HandScale{100, 100};
    Vec3 HandRotate;
    Vec2 TipsPos{0, -300};
    std::string HandPosChildName; // a node that the hand is put on instead
    std::string CallFuncName;
    bool BlockClick = false; // only the touch zone can be pressed

    bool IsGuideFinish() const;
    void FinishGuide() const;
};

// The steps of the mode in play. Each mode installs its own when a map is entered.
class GuideManager : public Single<GuideManager> {
public:
    static std::vector<GuideConfig> FindLargeSteps();

    void InitGuideList(std::vector<GuideConfig> guidelist) { List_Guides = std::move(guidelist); }
    // The first that is unfinished.
    std::optional<GuideConfig> GetCurGuide() const;
    // The first of that type.
    void ForceFinshiGuide(GuideType guideType) const;

    std::vector<GuideConfig> List_Guides = FindLargeSteps();

    // Spares: nothing in the game calls these.
    void Reset() const;
};

} // namespace vistrel::maps
