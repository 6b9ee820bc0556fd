#pragma once

#include "core/config/MuseumSaveRecords.h"
#include "core/config/ResidentRecords.h"
#include "modes/museum/MuseumUpkeep.h"
#include "modes/museum/pets/Pet2Bags.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel::museum {

class PetFigure;
class PetSpeech;
class PetTouchArea;

// The home of the second system's pets. The selected one is on the stage, to be stroked and fed.
class UIPet2Window : public UIWindowBase, public MMEventListener<ReducePetMoodEvent> {
public:
    static WindowContext SampleContext();

    // What the bags call.
    void ChangeCurrentPet(int id);
    // Whether the selected pet takes another meal today.
    bool CanEat() const;
    // False when the pet refuses it. The caller takes it from the stock.
    bool FeedPet(const Pet2_FoodConfig& food);
    // Whether a dragged food lies on the pet.
    bool IsContact(const Node& targetFood, bool ignoreRayCast = false) const;
    void SortFood() const;
    void FeedBtnOnClick() { ShowFoodBag(true); }
    void FeedBackBtnOnClick() { ShowFoodBag(false); }
    // Leaves for the place where the selected pet is unlocked.
    void GoBtnOnClick();

    Button* GetFeedBtn() const { return m_PetBag->GetFeedBtn(); }
    Button* GetGashaponBtn() const { return m_FoodBag->GetGashaponBtn(); }
    Pet2FoodItem* GetFoodItem() const { return m_FoodBag->GetFoodItem(); }
    PetTouchArea* GetPetTouchArea() const { return m_PetTouchArea; }

    void ShowWindow(const WindowContext& context) override;
    using UIWindowBase::OnMMEvent;
    void OnMMEvent(const ReducePetMoodEvent&) override { RefreshPetMood(); }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1010, .windowData = {.windowSite = UIWindowSite::Normal}};
    }
    void InitWindowOnAwake() override;
    void BeforeDestroyWindow() override;

    Pet2_PetSaveData CurrentPetData() const;
    // The first row while the pet is locked.
    const Pet2_PetLevelInfo& LevelConfig() const;
    void ShowFoodBag(bool show);
    void MoveSelection(int moveIndex);
    void RefreshPetMood();
    void RefreshStars();
    void RefreshFeedCount();
    void RebuildFigure();
    void ShowExpGain(int exp);
    void SetEating(bool eats);

    Label* m_NameText = nullptr;
    Node* m_Unlock = nullptr;
    Node* m_StarBG = nullptr;
    Image* m_MoodSlider = nullptr;
    Node* m_Locked = nullptr;
    Label* m_LockedText = nullptr;
    Image* m_LockedPetImg = nullptr;
    PetFigure* m_PetAvatarRoot = nullptr;
    PetSpeech* m_Dialog = nullptr;
    PetTouchArea* m_PetTouchArea = nullptr;
    Label* m_FeedCountText = nullptr;
    Image* m_FoodOnPet = nullptr;
    Node* m_FoodContactArea = nullptr;
    Node* m_FeedExp = nullptr;
    Pet2PetBag* m_PetBag = nullptr;
    Pet2FoodBag* m_FoodBag = nullptr;

    Pet2_PetConfig currentConfig;
    bool canShowDialog = false;
    int feedCount = 0;
    int maxCount = 0;
    Vec2 originV;
    Tween tw;
};

} // namespace vistrel::museum
