#pragma once

// The two panels of the second pet window, of which one is seen at a time, and their entries.

#include "engine/base/Signal.h"
#include "engine/input/Pointer.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {
class Button;
class Image;
class Label;
struct Pet2_PetConfig;
} // namespace vistrel

namespace vistrel::museum {

class UIPet2Window;

// A pet in the roster.
class Pet2SeletItem : public Component {
public:
    int id = 0;

    void Refresh() const;
    void Select(bool isSelected) const;
};

// The roster, with the button that feeds the selected pet, or leads to where it is unlocked.
class Pet2PetBag : public Component {
public:
    // Builds the roster, and selects the first pet.
    void Init(UIPet2Window& newWindow);
    // Round and round.
    void ChangeSelectedPet(int moveIndex);
    void RefreshItems() const;
    Button* GetFeedBtn() const { return m_FeedBtn; }

    void Wake() override;

private:
    void SelectPet(int index);

    Node* m_ItemRoot = nullptr;
    Button* m_FeedBtn = nullptr;
    Button* m_GoBtn = nullptr;

    Ref<UIPet2Window> window;
    std::vector<Pet2SeletItem*> petItemList;
    int currentIndex = -1;
};

// A food: in the bag, from which it is dragged onto the pet, or as one of the capsule machine's results.
class Pet2FoodItem : public Component, public PressHandler, public DragHandler {
public:
    int id = 0;

    // With a window it shows the stock, and is hidden while there is none. Without one it stands for a single piece,
    // and cannot be dragged.
    void Init(int foodID, UIPet2Window* newWindow);
    // Runs once, after it has next been fed.
    void SetFeedAction(Action action) { feedAction = std::move(action); }

    void Wake() override;
    void OnDisable() override { EndDrag(); }
    void OnPress(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;

private:
    void RefreshStock();
    void Feed();
    void EndDrag();

    Image* m_QualityImg = nullptr;
    Image* m_FoodImg = nullptr;
    Label* m_NumText = nullptr;

    Ref<UIPet2Window> window;
    Ref<Node> m_DragImg; // in front of all windows, while a finger holds it
    Action feedAction;
};

// The foods that the player has.
class Pet2FoodBag : public Component, public MMEventListener<PropChangeEvent> {
public:
    // For a bag that is shown.
    void Init(UIPet2Window& newWindow);
    // Brings that pet's favourites to the front.
    void SortFood(const Pet2_PetConfig& pet) const;
    // The one in front; null when the bag is empty.
    Pet2FoodItem* GetFoodItem() const;
    Button* GetGashaponBtn() const { return m_GashaponBtn; }

    void Wake() override;
    void OnMMEvent(const PropChangeEvent& event) override;

private:
    void Refresh();

    Node* m_ItemRoot = nullptr;
    Node* m_NoFoodText = nullptr;
    Button* m_GashaponBtn = nullptr;

    Ref<UIPet2Window> window;
    std::vector<Pet2FoodItem*> itemList;
};

} // namespace vistrel::museum
