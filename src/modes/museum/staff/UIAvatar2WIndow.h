#pragma once

#include "core/base/DateTime.h"
#include "core/config/ResidentRecords.h"
#include "engine/ui/Button.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/windows/UIPopupWindow.h"

#include <map>

namespace vistrel {
class Image;
class Label;
} // namespace vistrel

namespace vistrel::museum {

// The card of one member of the second staff. It only mirrors what Avatar2Helper keeps.
class AvatarItem : public Component {
public:
    void Init(const AvatarConfig& member, const Avatar2Config& shift);
    void RefreshState();

    bool CanBeHiredFree() const;
    Button* GetFreeBtn() const { return m_FreeBtn; }
    Button* GetADBtn() const { return m_ADBtn; }

    void Wake() override;

    AvatarConfig animConfig;
    Avatar2Config config;

private:
    Label* m_NameText = nullptr;
    Button* m_FreeBtn = nullptr;
    Button* m_ADBtn = nullptr;
    Node* m_WorkState = nullptr;
    Node* m_Working = nullptr;
    Node* m_Relax = nullptr;
    Node* m_UnlimitText = nullptr;
    Label* m_CountDownText = nullptr;
    Label* m_UnlockTipText = nullptr;
    Image* m_UnlockSlider = nullptr;
    Label* m_UnlockText = nullptr;
};

// The second staff system's list, in which members are hired for shifts.
class UIAvatar2WIndow : public UIPopupWindow, public MMEventListener<Avatar2StateChangeEvent> {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;
    void Update() override;
    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const Avatar2StateChangeEvent& event) override;

    // The first who can be hired for free; null when there is none.
    AvatarItem* GetAvatarItem() const;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1200, .windowData = {.windowSite = UIWindowSite::Normal}};
    }
    void InitWindowOnAwake() override;
    void OnEntered() override;
    void CreateItemByQuality(MuseumAvatarQuality quality);
    void AddSkillChip(Node& row, int skillID);
    void AvatarItemADBtnOnClick(const Avatar2Config& shift);
    void ShowSKillTip(const Node& chip, std::string text);

    Node* list = nullptr;
    Node* m_SkillTip = nullptr;
    std::map<MuseumAvatarQuality, Node*> m_QualityDic;
    std::vector<AvatarItem*> cards;
    int64_t lastTick = 0;
    Tween tw;
};

} // namespace vistrel::museum
