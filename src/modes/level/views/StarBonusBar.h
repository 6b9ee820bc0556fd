#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <span>

namespace vistrel {

class Image;
class Label;
struct LevelBonusCfg;

// The player's level, and how far their stars have come towards the next one.
class StarBonusBar : public Component {
public:
    void Show(int stars);
    // A star flies in from each of those points, in world units, and then the bar counts up to the total.
    void Collect(std::span<const Vec2> starPlaces, int total);

    void Wake() override;

private:
    void SetLevel(const LevelBonusCfg& level);
    void SetCount(float stars, const LevelBonusCfg& level);
    void Fly(Node& star, Vec2 from, float delay);

    Label* m_Title = nullptr;
    Label* m_Count = nullptr;
    Image* m_Head = nullptr;
    Image* m_Fill = nullptr;
    Node* m_StarIcon = nullptr;
    Node* m_DropStars = nullptr;
};

} // namespace vistrel
