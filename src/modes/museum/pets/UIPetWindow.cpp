#include "modes/museum/pets/UIPetWindow.h"

#include "core/config/MuseumStore.h"
#include "core/config/PlayerStore.h"
#include "core/content/SpriteManager.h"
#include "core/reports/AdjustHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/pets/PetContexts.h"
#include "modes/museum/pets/PetStage.h"
#include "modes/museum/pets/PetTouchArea.h"
#include "modes/museum/pets/UIPetGashaponWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

const MuseumPetDataConfig* RowOf(const PetItemModel& pet) {
    return MuseumStore::I().GetPetDataConfigByPetID(pet.petID);
}

float HeartFill(const PetItemModel& pet) {
    return PetMoodHelper::Share(PetMoodHelper::GetPetMood(pet));
}

} // namespace

// A card

void PetItem::Wake() {
    m_OverLay = GetNode().Get<Image>();
    m_Image = Child<Image>("Head");
    m_HeartImg = Child<Image>("Mood/Fill");
    m_RedDot = Child("RedDot");
    selectionMark = Child("Selected");
    EventRegister::MMEventStartListening<PetMoodEmptyEvent>(this);
}

void PetItem::SetInfo(const PetItemModel& pet) {
    model = pet;
    const MuseumPetDataConfig* row = RowOf(pet);
    m_Image->SetNodeActive(row != nullptr);
    if (row) {
        m_OverLay->sprite = m_HeadOverlay.at(std::clamp<int>(row->quality, 1, m_HeadOverlay.size()) - 1);
        m_Image->sprite = SpriteManager::I().GetPetHead(row->iconName);
    }
    RefreshPetMood();
}

void PetItem::RefreshPetMood() {
    RefreshHeart();
    if (PetMoodHelper::GetPetMood(model) < 1)
        m_RedDot->SetActive(true);
}

void PetItem::RefreshHeart() {
    m_HeartImg->fillAmount = HeartFill(model);
}

void PetItem::SetSelectActive(bool active) {
    selectionMark->SetActive(active);
    if (active)
        m_RedDot->SetActive(false);
}

void PetItem::OnMMEvent(const PetMoodEmptyEvent& event) {
    if (event.Index == model.index)
        m_RedDot->SetActive(true);
}

// The window

void UIPetWindow::RefreshIfOpen() {
    if (auto* window = UICenterMasterManager::I().GetGameWindowScript<UIPetWindow>(WindowID_PetWindow))
        window->SpawnOrRefreshPetItems();
}

void UIPetWindow::InitWindowOnAwake() {
    m_PetNameText = Field<Label>("m_PetNameText");
    m_PetAvatarRoot = Field<PetFigure>("m_PetAvatarRoot");
    m_Dialog = Field<PetSpeech>("m_Dialog");
    m_PetTouchArea = Field<PetTouchArea>("m_PetTouchArea");
    m_PetItemRoot = Field("m_PetItemRoot");
    m_Mood = Field("m_Mood");
    m_HeartImg = m_Mood->Child<Image>("Heart/Fill");
    CloseBtn = Child<Button>("Container/Close");
    ReleaseButton = OnClick("ReleaseButton", [this] { OnReleaseButtonClick(); });
    GashaponButton = OnClick("GashaponButton", UIPetGashaponWindow::OpenByButton);

    m_PetTouchArea->onMoodRaised.Add(this, [this] { RefreshPetMood(); });
    m_Dialog->getState = [this]() -> std::optional<PetSpeech::State> {
        if (!lastSelectItem)
            return std::nullopt;
        return PetSpeech::StateOf(PetMoodHelper::GetPetMood(lastSelectItem->model), m_PetTouchArea->IsPressed());
    };
    EventRegister::MMEventStartListening<ReducePetMoodEvent>(this);
}

void UIPetWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    SpawnOrRefreshPetItems();
}

void UIPetWindow::OnDismissed() {
    m_PetTouchArea->Interrupt();
}

void UIPetWindow::SpawnOrRefreshPetItems() {
    m_PetItemRoot->DestroyChildren();
    petItems.clear();
    for (const PetItemModel& pet : PlayerStore::I().props.petItems) {
        Node& card = MuseumResources::Instantiate("pets/PetItem", *m_PetItemRoot);
        card.name = Concat("Pet_", pet.index);
        PetItem* item = petItems.emplace_back(card.Get<PetItem>());
        item->SetInfo(pet);
        card.Get<Button>()->onClick.Add(this, [this, item] { PetItemSelect(item); });
    }
    PetItemSelect(petItems.empty() ? nullptr : petItems.front());
}

void UIPetWindow::PetItemSelect(PetItem* item) {
    for (PetItem* card : petItems)
        card->SetSelectActive(card == item);
    lastSelectItem = item;
    m_Dialog->CloseDialog();
    m_Mood->SetActive(item != nullptr);
    m_PetTouchArea->SetNodeActive(item != nullptr);
    if (item) {
        m_PetTouchArea->SetPetInfo(Pet(item->model));
        RefreshPetMood();
    }

    const MuseumPetDataConfig* row = item ? RowOf(item->model) : nullptr;
    m_PetNameText->SetText(row ? GameUtility::GetText(row->nameKey) : "");
    if (row)
        m_PetAvatarRoot->Show(row->animatorKey, {"walk", "lick", static_cast<float>(row->actionDur)});
    else
        m_PetAvatarRoot->Hide();
}

// Of the selected pet.
void UIPetWindow::RefreshPetMood() {
    if (!lastSelectItem)
        return;
    m_HeartImg->fillAmount = HeartFill(lastSelectItem->model);
    lastSelectItem->RefreshHeart();
}

void UIPetWindow::OnMMEvent(const ReducePetMoodEvent& event) {
    for (PetItem* card : petItems)
        if (event.Index < 1 || event.Index == card->model.index)
            card->RefreshPetMood();
    RefreshPetMood();
}

void UIPetWindow::OnReleaseButtonClick() {
    if (!lastSelectItem)
        return;
    TransparencyWindow(true);
    UICenterMasterManager::I().ShowWindow(
        WindowID_PetFreeWindow,
        PetFreeContextData{.petItemModel = lastSelectItem->model,
                           .onCloseWindow = WhileAlive(this, [this] { TransparencyWindow(false); })});
}

// Asks whether a pet is to be released, for some seconds of the museum's income.
class UIPetFreeWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return PetFreeContextData{.petItemModel = {.index = 1, .petID = 41006}}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        data = context.Get<PetFreeContextData>();
        const MuseumPetDataConfig* row = RowOf(data.petItemModel);
        m_ShowingImage->SetNodeActive(row != nullptr);
        if (row) {
            m_ShowingImage->sprite = SpriteManager::I().GetPetAvatar(row->portraitName);
            num = ProfitManager::AllFloorsProfitWithTime(row->overflow);
        }
        m_MoneyText->SetText(num.ToString());
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1001}; }

    void InitWindowOnAwake() override {
        m_ShowingImage = Field<Image>("m_ShowingImage");
        m_MoneyText = Field<Label>("m_MoneyText");
        OnClick("Container/Confirm", [this] { OnConfirmButtonClick(); });
        OnClick("Container/Cancel", [this] { CloseWindow(); });
    }

    void BeforeDestroyWindow() override { Invoke(data.onCloseWindow); }

    void OnConfirmButtonClick() {
        constexpr float flightSeconds = 0.5f;
        if (std::exchange(isReleased, true))
            return;
        ProfitManager::I().AddCoin(num);
        AdjustHelper::SendGalleryControlEvent(
            {.control = 2, .control_sub = data.petItemModel.petID, .control_type = 12});
        PlayerStore::I().ReleasePet(data.petItemModel.index);
        UIPetWindow::RefreshIfOpen();
        ProfitManager::I().ShowerCoins(num, GetNode().WorldPosition());
        tween::Delay(this, flightSeconds, [this] { CloseWith({}); });
    }

    PetFreeContextData data;
    BigNum num;
    bool isReleased = false;
    Image* m_ShowingImage = nullptr;
    Label* m_MoneyText = nullptr;
};

} // namespace vistrel::museum

namespace vistrel {

template WindowClass ClassOf<museum::UIPetWindow>();
template WindowClass ClassOf<museum::UIPetFreeWindow>();

} // namespace vistrel
