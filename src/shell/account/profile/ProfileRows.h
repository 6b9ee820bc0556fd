#pragma once

#include "core/config/RuleRecords.h"
#include "engine/scene/Node.h"

namespace vistrel {

class Button;
class Image;
class Label;

struct MedalConfig {
    int id = 0;
    std::string badgeIcon;
    std::string badgeNameTextId;
    int linkTaskId = 0;
    int linkPropId = 0; // who holds one has the medal
};
template <class F> void Describe(F& f, MedalConfig& r) {
    f("id", r.id);
    f("badgeIcon", r.badgeIcon);
    f("badgeNameTextId", r.badgeNameTextId);
    f("linkTaskId", r.linkTaskId);
    f("linkPropId", r.linkPropId);
}

// A profile picture that a number of stars earns.
class AchievementItem : public Component {
public:
    void SetInfo(const LevelBonusCfg& newCfg, bool isAcquired);
    void Wake() override;

private:
    void RefreshShowing() const;
    void OnAcquireButtonClick();

    Node* m_Acquired = nullptr;
    Node* m_UnAcquired = nullptr;
    Image* m_BunusImage = nullptr;
    Label* m_UnAcquireTitleText = nullptr;
    Label* m_UnAcquireStarText = nullptr;
    Button* m_AcqureButton = nullptr;
    Image* m_ItemBGImage = nullptr;
    LevelBonusCfg cfg;
    bool acquired = false;
};

class MedalItem : public Component {
public:
    void Wake() override;

    // Spares: nothing in the game calls these.
    void SetInfo(const MedalConfig& cfg, bool acquired) const;

private:
    Node* m_Acquired = nullptr;
    Image* m_Icon = nullptr;
    Node* m_Lock = nullptr;
    Label* m_Title = nullptr;
    Label* m_Describe = nullptr;
};

} // namespace vistrel
