#include "modes/museum/pets/ResultWindows.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/config/MuseumStore.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/pets/Pet2Bags.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/pets/PetContexts.h"
#include "modes/museum/staff/AvatarResources.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/effects/Confetti.h"

namespace vistrel::museum {
namespace {

constexpr float fadeSeconds = 0.3f;

Tween SpringUp(Node& node, float seconds) {
    node.SetScale(0);
    return tween::Scale(node, 1, seconds).SetEase(Curves::I().ElasticityCurve);
}

Tween FadeIn(Node& node) {
    CanvasGroup& group = node.GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    return tween::Fade(group, 1, fadeSeconds);
}

std::string PetName(int id) {
    if (const Pet2_PetConfig* pet = MuseumStore::I().GetPet2_PetConfigByID(id))
        return GameUtility::GetText(pet->nameKey);
    const MuseumPetDataConfig* pet = MuseumStore::I().GetPetDataConfigByPetID(id);
    return pet ? GameUtility::GetText(pet->nameKey) : "";
}

} // namespace

void PetResultWindow::Wake() {
    m_CloseBtn = OnClick("m_CloseBtn", [this] { CloseWindow(); });
    UIWindowBase::Wake();
}

// A new pet

WindowContext UIAcquirePetWindow::SampleContext() {
    return PetContextData{.petIndex = 41009};
}

Label* UIAcquirePetWindow::GetContinueText() const {
    return Field<Label>("m_ContinueText");
}

void UIAcquirePetWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    const auto& data = context.Get<PetContextData>();
    onCloseCallback = data.onCloseWindow;
    const MuseumPetDataConfig* pet = MuseumStore::I().GetPetDataConfigByPetID(data.petIndex);
    if (!pet)
        return;
    // The pets count their qualities from 1, and the staff from 0.
    const std::string quality =
        AvatarResources::QualityKey("Avatar_", static_cast<MuseumAvatarQuality>(std::clamp(pet->quality - 1, 0, 2)));
    Field<Image>("m_TitleImage")->sprite = SpriteManager::I().GetAcquirePetTitleBG(pet->quality);
    Field<Label>("m_TilteText")->SetText(GameUtility::GetText(quality));
    Field<Image>("m_ItemImage")->sprite = SpriteManager::I().GetPetAvatar(pet->portraitName);
    Field<Label>("PetNameText")->SetText(GameUtility::GetText(pet->nameKey));
    FadeIn(GetNode());
    SpringUp(*Field("m_ItemImage"), 0.6f);
    AudioManager::I().PlaySound(AudioName::Reward);
}

// Coins for stroking

WindowContext UIPetMoodGetGoldWindow::SampleContext() {
    return MuseumPetMoodGetGoldWindowContextData{.petid = 41001, .gold = 4820};
}

void UIPetMoodGetGoldWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    const auto& data = context.Get<MuseumPetMoodGetGoldWindowContextData>();
    Field<Label>("m_TilteText")->SetText(GameUtility::GetFormattedText("PetTouchTip", PetName(data.petid), "\n"));
    Field<Label>("m_GlodText")->SetText(Concat(GameUtility::GetText("Propname_43004"), " X", data.gold.ToString()));
    AudioManager::I().PlaySound(AudioName::museum_coin);
}

// Food

WindowContext UIPet2AcquireFoodWindow::SampleContext() {
    Pet2Helper::ReadTablesForSample();
    return Pet2AcquireFoodContextData{
        .foodList = {44011, 44021, 44012, 44031, 44041, 44022, 44011, 44032, 44042, 44033}};
}

void UIPet2AcquireFoodWindow::ShowWindow(const WindowContext& context) {
    constexpr size_t slotOfSingleFood = 3;
    constexpr float springSeconds = 0.8f;
    UIWindowBase::ShowWindow(context);
    const auto& data = context.Get<Pet2AcquireFoodContextData>();
    onCloseCallback = data.onCloseWindow;

    const std::vector<int>& foods = data.foodList;
    const std::vector<Pet2FoodItem*> slots = Field("m_FoodItemList")->GetAll<Pet2FoodItem>();
    const size_t first = foods.size() == 1 ? slotOfSingleFood : 0;
    for (size_t i = 0; i < slots.size(); ++i) {
        const bool isUsed = i >= first && i - first < foods.size();
        slots[i]->SetNodeActive(isUsed);
        if (isUsed)
            slots[i]->Init(foods[i - first], nullptr);
    }
    if (!foods.empty()) {
        Field<Confetti>("m_StarParticle")->Burst();
        AudioManager::I().PlaySound(AudioName::Reward);
    }
    SpringUp(*Child("Container"), springSeconds);
    FadeIn(GetConfirmBtn()->GetNode()).SetDelay(springSeconds);
}

} // namespace vistrel::museum

namespace vistrel {

template WindowClass ClassOf<museum::UIAcquirePetWindow>();
template WindowClass ClassOf<museum::UIPetMoodGetGoldWindow>();
template WindowClass ClassOf<museum::UIPet2AcquireFoodWindow>();

} // namespace vistrel
