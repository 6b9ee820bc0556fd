#pragma once

#include "shell/hub/AccountEvents.h"
#include "shell/menu/bars/Entrance.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {

class Image;
class Label;

// The player's own bar: head, name and stars, and the ways to shop, check-in, week card and settings.
class MenuTopContent : public Component,
                       public MMEventListener<RedDotHelper::RedDotEvent>,
                       public MMEventListener<ProfileChangedEvent>,
                       public MMEventListener<PropChangeEvent> {
public:
    void Refresh();
    void FreshLevelState();
    void RefreshHeadImage();
    void RefreshNameText();
    Node& GetHeadT() const { return m_PersonalBtn.button->GetNode(); }

    void Wake() override;
    void OnMMEvent(const ProfileChangedEvent&) override {
        RefreshHeadImage();
        RefreshNameText();
    }
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;
    void OnMMEvent(const PropChangeEvent&) override { RefreshGlassCount(); }

private:
    void RefreshGlassCount();

    Entrance m_PersonalBtn;
    Entrance m_ShopBtn;
    Entrance m_CheckInBtn;
    Entrance m_WeekCardBtn;
    Entrance m_SettingBtn;
    Image* m_HeadImg = nullptr;
    Image* m_ExperienceBG = nullptr;
    Label* m_ExperienceText = nullptr;
    Label* m_NameText = nullptr;
    Label* m_GlassText = nullptr;
};

} // namespace vistrel
