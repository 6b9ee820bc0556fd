#pragma once

#include "core/config/PetMoodHelper.h"
#include "engine/draw/Sprite.h"
#include "modes/museum/MuseumUpkeep.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {
class Image;
class Label;
} // namespace vistrel

namespace vistrel::museum {

class PetFigure;
class PetSpeech;
class PetTouchArea;

// The card of a pet of the first system.
class PetItem : public Component, public MMEventListener<PetMoodEmptyEvent> {
public:
    PetItemModel model;

    void SetInfo(const PetItemModel& pet);
    // The heart, and the red dot of a pet that has no mood left.
    void RefreshPetMood();
    void RefreshHeart();
    void SetSelectActive(bool active);

    void Wake() override;
    void OnMMEvent(const PetMoodEmptyEvent& event) override;

    template <class F> friend void Describe(F& f, PetItem& r) { f("m_HeadOverlay", r.m_HeadOverlay); }

private:
    std::vector<SpritePtr> m_HeadOverlay; // by quality
    Image* m_OverLay = nullptr;
    Image* m_Image = nullptr;
    Image* m_HeartImg = nullptr;
    Node* m_RedDot = nullptr;
    Node* selectionMark = nullptr;
};

// The home of the first system's pets: a card for each, and the selected one on the stage, to be stroked.
class UIPetWindow : public UIPopupWindow, public MMEventListener<ReducePetMoodEvent> {
public:
    // Has the window, if it is open, show the pets that the player has now.
    static void RefreshIfOpen();

    Button* GashaponButton = nullptr;
    Button* CloseBtn = nullptr;
    Button* ReleaseButton = nullptr;
    PetTouchArea* GetPetTouchArea() const { return m_PetTouchArea; }

    void ShowWindow(const WindowContext& context) override;
    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const ReducePetMoodEvent& event) override;

private:
    WindowTraits InitWindowCoreData() const override { return {.windowData = {.windowSite = UIWindowSite::Normal}}; }
    void InitWindowOnAwake() override;
    void OnDismissed() override;
    void BeforeDestroyWindow() override { OnDismissed(); }

    void SpawnOrRefreshPetItems();
    void PetItemSelect(PetItem* item);
    void RefreshPetMood();
    void OnReleaseButtonClick();

    Label* m_PetNameText = nullptr;
    PetFigure* m_PetAvatarRoot = nullptr;
    PetSpeech* m_Dialog = nullptr;
    PetTouchArea* m_PetTouchArea = nullptr;
    Node* m_PetItemRoot = nullptr;
    Node* m_Mood = nullptr;
    Image* m_HeartImg = nullptr;

    std::vector<PetItem*> petItems;
    Ref<PetItem> lastSelectItem;
};

} // namespace vistrel::museum
