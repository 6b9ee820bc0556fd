#include "modes/museum/pets/Pet2Bags.h"

#include "core/config/MuseumStore.h"
#include "core/config/PetMoodHelper.h"
#include "core/content/SpriteManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/pets/UIPet2Window.h"
#include "modes/museum/pets/UIPetGashaponWindow.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel::museum {
namespace {

constexpr float liftAboveFinger = 100;
constexpr float draggedSize = 150;

} // namespace

// The roster

void Pet2SeletItem::Refresh() const {
    const Pet2_PetConfig* config = MuseumStore::I().GetPet2_PetConfigByID(id);
    const Pet2_PetSaveData* data = MuseumStore::I().GetPet2_PetSaveDataByID(id);
    if (!config || !data)
        return;
    GetNode().Get<Image>()->sprite =
        SpriteManager::I().GetPet2_PetQualityIcon(Pet2Helper::GetPetBagQualityBGName(config->petType));
    Child("Lock")->SetActive(!data->unlock);
    Child("Unlock")->SetActive(data->unlock);
    if (const Pet2_PetLevelInfo* level = MuseumStore::I().GetPet2_PetLevelInfo(id))
        Child<Image>("Unlock/HeadIcon")->sprite = SpriteManager::I().GetPet2_PetIcon(level->headIcon);
    Child<Label>("Unlock/Level/Text")->SetText(Concat(data->cLevel));
    Child<Image>("Unlock/Mood/Fill")->fillAmount = PetMoodHelper::Share(PetMoodHelper::GetPet2Mood(id));
}

void Pet2SeletItem::Select(bool isSelected) const {
    Child("Selected")->SetActive(isSelected);
}

void Pet2PetBag::Wake() {
    m_ItemRoot = Child("Viewport/Items");
    m_FeedBtn = Child<Button>("Feed");
    m_GoBtn = Child<Button>("Go");
    m_FeedBtn->onClick.Add(this, [this] { window->FeedBtnOnClick(); });
    m_GoBtn->onClick.Add(this, [this] { window->GoBtnOnClick(); });
}

void Pet2PetBag::Init(UIPet2Window& newWindow) {
    window = newWindow;
    for (const Pet2_PetSaveData& pet : MuseumStore::I().pet2_PetSaveData) {
        // The save keeps the records of pets that have left the table.
        if (MuseumStore::I().GetPet2_PetLevelInfosByID(pet.id).empty())
            continue;
        Node& row = MuseumResources::Instantiate("pets/Pet2SeletItem", *m_ItemRoot);
        row.name = Concat("Pet_", pet.id);
        row.Get<Button>()->onClick.Add(this, [this, index = petItemList.size()] { SelectPet(index); });
        petItemList.emplace_back(&row.Add<Pet2SeletItem>())->id = pet.id;
    }
    RefreshItems();
    if (!petItemList.empty())
        SelectPet(0);
}

void Pet2PetBag::SelectPet(int index) {
    if (std::exchange(currentIndex, index) == index)
        return;
    const int id = petItemList[index]->id;
    for (const Pet2SeletItem* row : petItemList)
        row->Select(row->id == id);
    window->ChangeCurrentPet(id);

    const bool isUnlocked = MuseumStore::I().GetPet2_PetSaveDataByID(id)->unlock;
    const bool comesByLevels = MuseumStore::I().GetPet2_PetConfigByID(id)->unlockType == Pet2Helper::ByDecodeLevels;
    m_FeedBtn->SetNodeActive(isUnlocked);
    m_GoBtn->SetNodeActive(!isUnlocked);
    m_GoBtn->GetNode().Child<Label>("Text")->SetText(
        GameUtility::GetText(comesByLevels ? "Pet2_UI_Decrypt" : "Pet2_UI_Unlock"));
}

void Pet2PetBag::ChangeSelectedPet(int moveIndex) {
    if (const int count = std::ssize(petItemList); count > 0)
        SelectPet((currentIndex + moveIndex + count) % count);
}

void Pet2PetBag::RefreshItems() const {
    for (const Pet2SeletItem* row : petItemList)
        row->Refresh();
}

// A food

void Pet2FoodItem::Wake() {
    m_QualityImg = GetNode().Get<Image>();
    m_FoodImg = Child<Image>("Food");
    m_NumText = Child<Label>("Count/Text");
}

void Pet2FoodItem::Init(int foodID, UIPet2Window* newWindow) {
    id = foodID;
    window = newWindow;
    m_QualityImg->takesTaps = newWindow != nullptr;
    if (const Pet2_FoodConfig* config = MuseumStore::I().GetPet2_FoodConfigByID(id)) {
        m_QualityImg->sprite = SpriteManager::I().GetPet2_FoodIcon(Pet2Helper::GetFoodSpriteName(config->type));
        m_FoodImg->sprite = SpriteManager::I().GetPet2_FoodIcon(config->icon);
    }
    RefreshStock();
}

void Pet2FoodItem::RefreshStock() {
    const int stock = window ? PropsHelper::GetProp_Pet2Food(id) : 1;
    m_NumText->SetText(Concat('x', stock));
    SetNodeActive(stock > 0);
}

void Pet2FoodItem::OnPress(const PointerEvent& event) {
    EndDrag();
    m_DragImg = m_FoodImg->GetNode().Clone(UICenterMasterManager::I().UITopWidowRoot());
    m_DragImg->name = "DraggedFood";
    m_DragImg->SetSize({draggedSize, draggedSize});
    OnDrag(event);
}

void Pet2FoodItem::OnDrag(const PointerEvent& event) {
    if (!m_DragImg)
        return;
    m_DragImg->SetWorldPosition(event.world);
    m_DragImg->SetY(m_DragImg->Position().y + liftAboveFinger);
}

void Pet2FoodItem::OnRelease(const PointerEvent& event) {
    const bool isServed =
        m_DragImg && window && window->IsContact(*m_DragImg) && !Input::I().WasTakenAway(event.finger);
    EndDrag();
    if (isServed)
        Feed();
}

void Pet2FoodItem::EndDrag() {
    if (Node* dragged = std::exchange(m_DragImg, {}).Get())
        dragged->Destroy();
}

void Pet2FoodItem::Feed() {
    const Pet2_FoodConfig* config = MuseumStore::I().GetPet2_FoodConfigByID(id);
    if (!config || PropsHelper::GetProp_Pet2Food(id) < 1 || !window->FeedPet(*config))
        return;
    const int stock = PropsHelper::ChangeProp_Pet2Food(id, -1);
    RefreshStock();
    if (stock == 0)
        PropChangeEvent::Trigger(PropChangeEvent::ChangePetFood);
    Invoke(std::exchange(feedAction, {}));
}

// The food bag

void Pet2FoodBag::Wake() {
    m_ItemRoot = Child("Viewport/Items");
    m_NoFoodText = Child("NoFood");
    m_GashaponBtn = Child<Button>("Gashapon");
    m_GashaponBtn->onClick.Add(this, UIPetGashaponWindow::OpenByButton);
    Child<Button>("Back")->onClick.Add(this, [this] { window->FeedBackBtnOnClick(); });
    EventRegister::MMEventStartListening<PropChangeEvent>(this);
}

void Pet2FoodBag::Init(UIPet2Window& newWindow) {
    window = newWindow;
    Refresh();
}

void Pet2FoodBag::OnMMEvent(const PropChangeEvent& event) {
    if (event.EventType == PropChangeEvent::ChangePetFood && IsRunning() && window)
        Refresh();
}

void Pet2FoodBag::Refresh() {
    for (const Pet2_FoodConfig& food : MuseumStore::I().pet2_FoodConfigs) {
        if (PropsHelper::GetProp_Pet2Food(food.id) < 1 || std::ranges::count(itemList, food.id, &Pet2FoodItem::id))
            continue;
        Node& entry = MuseumResources::Instantiate("pets/Pet2FoodItem", *m_ItemRoot);
        entry.name = Concat("Food_", food.id);
        itemList.emplace_back(entry.Get<Pet2FoodItem>())->id = food.id;
    }
    for (Pet2FoodItem* item : itemList)
        item->Init(item->id, window.Get());
    m_NoFoodText->SetActive(!GetFoodItem());
    window->SortFood();
}

void Pet2FoodBag::SortFood(const Pet2_PetConfig& pet) const {
    for (const Pet2FoodItem* item : itemList)
        if (const Pet2_FoodConfig* food = MuseumStore::I().GetPet2_FoodConfigByID(item->id);
            food && food->type == pet.foodType)
            item->GetNode().SetSiblingIndex(0);
}

Pet2FoodItem* Pet2FoodBag::GetFoodItem() const {
    const std::vector<Pet2FoodItem*> shown = m_ItemRoot->GetAll<Pet2FoodItem>(false);
    return shown.empty() ? nullptr : shown.front();
}

} // namespace vistrel::museum
