#include "modes/level/views/StarBonusBar.h"

#include "core/base/Debuger.h"
#include "core/config/RuleTables.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace vistrel {
namespace {

constexpr float flySeconds = 0.5f;
constexpr float flyInterval = 0.1f;
constexpr float countSeconds = 0.3f;
constexpr float pulseSeconds = 0.15f;

} // namespace

void StarBonusBar::Wake() {
    m_Title = Child<Label>("Title");
    m_Count = Child<Label>("Count");
    m_Head = Child<Image>("Head");
    m_Fill = Child<Image>("Bar/Fill");
    m_StarIcon = Child("Star");
    m_DropStars = Child("stars_drop");
}

void StarBonusBar::Show(int stars) {
    const LevelBonusCfg* level = RuleTables::I().GetLevelBonusCfg(stars);
    if (!level)
        return Debuger::Log("没有找到关卡奖励配置: no player level for ", stars, " stars");
    SetLevel(*level);
    SetCount(stars, *level);
}

void StarBonusBar::Collect(std::span<const Vec2> starPlaces, int total) {
    const int added = static_cast<int>(starPlaces.size());
    const int before = std::max(0, total - added);
    const LevelBonusCfg* level = RuleTables::I().GetLevelBonusCfg(total);
    if (!level || added == 0)
        return;
    for (int i = 0; i < added; ++i)
        Fly(m_DropStars->ChildAt(i), starPlaces[i], i * flyInterval);

    const bool levelUp = level != RuleTables::I().GetLevelBonusCfg(before);
    if (levelUp) {
        SetLevel(*level);
        tween::Scale(m_Title->GetNode(), 1.5f, pulseSeconds).SetEase(Ease::OutCubic).SetLoops(2, LoopType::Yoyo);
    }
    tween::Value(this, levelUp ? 0 : before, total, countSeconds,
                 [this, level](float stars) { SetCount(stars, *level); })
        .SetEase(Ease::OutCubic)
        .SetDelay(flySeconds);
}

void StarBonusBar::SetLevel(const LevelBonusCfg& level) {
    m_Title->SetText(Concat("Lv.", level.levelID));
    if (SpritePtr head = SpriteManager::I().GetLevelHead(std::max(0, level.levelID - 2)))
        m_Head->sprite = std::move(head);
}

void StarBonusBar::SetCount(float stars, const LevelBonusCfg& level) {
    m_Count->SetText(level.ProgressText(static_cast<int>(stars)));
    m_Fill->fillAmount = level.maxCount > 0 ? Clamp01(stars / level.maxCount) : 1;
}

// In the bar's own units, since the window may slide away meanwhile.
void StarBonusBar::Fly(Node& star, Vec2 from, float delay) {
    star.SetActive(true);
    star.SetWorldPosition(from);
    tween::MoveLocal(star, m_DropStars->ToLocal(m_StarIcon->WorldPosition()), flySeconds).SetDelay(delay);
    tween::Scale(star, 0.2f, flySeconds).SetDelay(delay).OnComplete([&star] { star.SetActive(false); });
}

} // namespace vistrel
