#include "modes/museum/pets/UIPet2Window.h"

#include "core/audio/AudioManager.h"
#include "core/config/MuseumStore.h"
#include "core/config/PetMoodHelper.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/pets/PetContexts.h"
#include "modes/museum/pets/PetStage.h"
#include "modes/museum/pets/PetTouchArea.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr PetFigure::Habits habits{"zoulu", "daiji", 2.58f};
constexpr float reactionSeconds = 0.6f;
constexpr float eatingSeconds = 2;
// A star that is still being earned never looks full.
constexpr float fullestOpenStar = 0.9f;

} // namespace

WindowContext UIPet2Window::SampleContext() {
    Pet2Helper::ReadTablesForSample();
    return {};
}

void UIPet2Window::InitWindowOnAwake() {
    m_NameText = Field<Label>("m_NameText");
    m_Unlock = Field("m_Unlock");
    m_StarBG = Field("m_StarBG");
    m_MoodSlider = Field("m_MoodSlider")->Child<Image>("Fill");
    m_Locked = Field("m_Locked");
    m_LockedText = Field<Label>("m_LockedText");
    m_LockedPetImg = Field<Image>("m_LockedPetImg");
    m_PetAvatarRoot = Field<PetFigure>("m_PetAvatarRoot");
    m_Dialog = Field<PetSpeech>("m_Dialog");
    m_PetTouchArea = Field<PetTouchArea>("m_PetTouchArea");
    m_FeedCountText = Field<Label>("m_FeedCountText");
    m_FoodOnPet = Field<Image>("m_FoodOnPet");
    m_FoodContactArea = Field("m_FoodContactArea");
    m_FeedExp = Field("m_FeedExp");
    m_PetBag = Field<Pet2PetBag>("m_PetBag");
    m_FoodBag = Field<Pet2FoodBag>("m_FoodBag");
    OnClick("Container/Close", [this] { CloseWindow(); });
    OnClick("m_LeftBtn", [this] { MoveSelection(-1); });
    OnClick("m_RightBtn", [this] { MoveSelection(1); });
    OnClick("m_DesBtn", [this] {
        UICenterMasterManager::I().ShowWindow(WindowID_Pet2DetailWindow, Pet2DetailContextData{.id = currentConfig.id});
    });

    m_PetTouchArea->onStroke.Add(this, [this] { m_PetAvatarRoot->PlayAnim("beilu", reactionSeconds); });
    m_PetTouchArea->onMoodRaised.Add(this, [this] { RefreshPetMood(); });
    m_Dialog->getState = [this]() -> std::optional<PetSpeech::State> {
        if (!canShowDialog)
            return std::nullopt;
        return PetSpeech::StateOf(PetMoodHelper::GetPet2Mood(currentConfig.id), m_PetTouchArea->IsPressed());
    };
    EventRegister::MMEventStartListening<ReducePetMoodEvent>(this);

    ShowFoodBag(false);
    feedCount = Pet2Helper::GetPetFeedDailyCount();
    maxCount = Pet2Helper::GetPetFeedMaxCount();
    originV = m_FeedExp->Position();
}

void UIPet2Window::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    m_PetBag->Init(*this);
    MuseumTutorials::I().StartOnce(MuseumTutorials::Feeding);
}

void UIPet2Window::BeforeDestroyWindow() {
    m_PetTouchArea->Interrupt();
}

void UIPet2Window::GoBtnOnClick() {
    const bool comesByLevels = currentConfig.unlockType == Pet2Helper::ByDecodeLevels;
    CloseWindow();
    if (UIMenuWindow* menu = UIMenuWindow::Find(); menu && comesByLevels)
        menu->GotoTargetPanel(PanelID::Decode);
}

// The selected pet

Pet2_PetSaveData UIPet2Window::CurrentPetData() const {
    const Pet2_PetSaveData* data = MuseumStore::I().GetPet2_PetSaveDataByID(currentConfig.id);
    return data ? *data : Pet2_PetSaveData{};
}

const Pet2_PetLevelInfo& UIPet2Window::LevelConfig() const {
    return currentConfig.infos.at(std::clamp<int>(CurrentPetData().cLevel, 1, currentConfig.infos.size()) - 1);
}

void UIPet2Window::MoveSelection(int moveIndex) {
    m_PetBag->ChangeSelectedPet(moveIndex);
    if (m_FoodBag->IsRunning())
        SortFood();
}

void UIPet2Window::ChangeCurrentPet(int id) {
    currentConfig = *MuseumStore::I().GetPet2_PetConfigByID(id);
    const Pet2_PetSaveData data = CurrentPetData();
    RebuildFigure();
    m_Dialog->CloseDialog();
    canShowDialog = data.unlock;
    m_NameText->SetText(GameUtility::GetText(currentConfig.nameKey));
    m_PetTouchArea->SetPetInfo(Pet(data));
    m_PetTouchArea->SetNodeActive(data.unlock);
    m_FoodContactArea->SetActive(data.unlock);
    m_Unlock->SetActive(data.unlock);
    m_Locked->SetActive(!data.unlock);
    m_LockedPetImg->SetNodeActive(!data.unlock);
    m_LockedPetImg->sprite = SpriteManager::I().GetPet2_PetIcon(LevelConfig().img);
    m_LockedText->SetText(Pet2Helper::GetPetUnlockTip(currentConfig));
    RefreshStars();
    RefreshFeedCount();
    RefreshPetMood();
}

void UIPet2Window::RebuildFigure() {
    if (CurrentPetData().unlock)
        m_PetAvatarRoot->Show(LevelConfig().animation, habits);
    else
        m_PetAvatarRoot->Hide();
}

void UIPet2Window::RefreshPetMood() {
    m_MoodSlider->fillAmount = PetMoodHelper::Share(PetMoodHelper::GetPet2Mood(currentConfig.id));
    m_PetBag->RefreshItems();
}

void UIPet2Window::RefreshStars() {
    const Pet2_PetSaveData data = CurrentPetData();
    const int need = LevelConfig().expNeed;
    const float openStar = data.cExp < need ? fullestOpenStar * data.cExp / need : 1;
    for (int i = 0; i < m_StarBG->ChildCount(); ++i) {
        Node& star = m_StarBG->ChildAt(i);
        star.SetActive(i < std::ssize(currentConfig.infos));
        star.Child<Image>("Lit")->fillAmount = i < data.cLevel ? 1 : i == data.cLevel ? openStar : 0;
    }
}

void UIPet2Window::RefreshFeedCount() {
    m_FeedCountText->SetText(
        feedCount >= maxCount ? GameUtility::GetText("Pet2_UI_FullFeed")
                              : Format("{0} {1}/{2}", GameUtility::GetText("Pet2_UI_FeedToday"), feedCount, maxCount));
}

// Feeding

void UIPet2Window::ShowFoodBag(bool show) {
    m_PetBag->SetNodeActive(!show);
    m_FoodBag->SetNodeActive(show);
    if (show)
        m_FoodBag->Init(*this);
}

void UIPet2Window::SortFood() const {
    m_FoodBag->SortFood(currentConfig);
}

bool UIPet2Window::IsContact(const Node& targetFood, bool ignoreRayCast) const {
    return (ignoreRayCast || m_FoodContactArea->IsActive()) &&
           RectTransformExtensions::IsContact(*m_FoodContactArea, targetFood);
}

bool UIPet2Window::CanEat() const {
    return feedCount < maxCount && !Pet2Helper::IsFullyGrown(currentConfig.id);
}

bool UIPet2Window::FeedPet(const Pet2_FoodConfig& food) {
    const auto meal = CanEat() ? Pet2Helper::Feed(currentConfig.id, food) : std::nullopt;
    if (!meal)
        return false;
    feedCount = Pet2Helper::GetPetFeedDailyCount();
    RefreshFeedCount();
    RefreshStars();
    ShowExpGain(meal->exp);

    m_FoodOnPet->sprite = SpriteManager::I().GetPet2_FoodIcon(food.icon);
    m_FoodOnPet->GetNode().SetX(m_PetAvatarRoot->Reach());
    SetEating(true);
    m_PetAvatarRoot->PlayAnim("chi", eatingSeconds, [this] { SetEating(false); });
    AudioManager::I().PlaySound("museum_pet_eat");

    if (meal->hasLevelledUp) {
        RebuildFigure();
        m_PetBag->RefreshItems();
        UICenterMasterManager::I().ShowWindow(
            WindowID_Pet2LevelUpWindow,
            Pet2LevelUpContextData{.id = currentConfig.id, .clevel = CurrentPetData().cLevel});
    }
    return true;
}

void UIPet2Window::SetEating(bool eats) {
    canShowDialog = !eats;
    m_Dialog->CloseDialog();
    m_FoodOnPet->SetNodeActive(eats);
    m_PetTouchArea->Interrupt();
    m_PetTouchArea->SetNodeActive(!eats);
}

void UIPet2Window::ShowExpGain(int exp) {
    CanvasGroup& group = m_FeedExp->GetOrAdd<CanvasGroup>();
    tw.Kill();
    group.alpha = 1;
    m_FeedExp->Child<Label>("Text")->SetText(Concat('+', exp));
    m_FeedExp->SetPosition(originV);
    m_FeedExp->SetActive(true);
    tw = tween::Sequence(this)
             .Append(tween::MoveY(*m_FeedExp, originV.y + 150, 0.4f).SetEase(Ease::Linear))
             .Wait(0.7f)
             .Append(tween::Fade(group, 0, 0.4f).SetEase(Ease::Linear))
             .OnComplete([this] { m_FeedExp->SetActive(false); });
}

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIPet2Window>();
