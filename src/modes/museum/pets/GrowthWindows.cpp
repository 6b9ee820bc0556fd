// The windows about the levels of a pet of the second system.

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/config/MuseumStore.h"
#include "core/content/SpriteManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/pets/PetContexts.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {
namespace {

// Throws for a pet that the table lacks, which fails the show.
const Pet2_PetConfig& PetConfig(int id) {
    if (const Pet2_PetConfig* config = MuseumStore::I().GetPet2_PetConfigByID(id))
        return *config;
    throw std::runtime_error(Concat("there is no pet ", id));
}

} // namespace

// Every level of a pet: those that it has reached with their picture and story, the others as silhouettes.
class UIPet2DetailWindow : public UIWindowBase {
public:
    static WindowContext SampleContext() {
        Pet2Helper::ReadTablesForSample();
        return Pet2DetailContextData{.id = 1};
    }

    void ShowWindow(const WindowContext& context) override {
        UIWindowBase::ShowWindow(context);
        config = PetConfig(context.Get<Pet2DetailContextData>().id);
        const Pet2_PetSaveData* petData = MuseumStore::I().GetPet2_PetSaveDataByID(config.id);
        levelsReached = petData ? std::min<int>(petData->cLevel, config.infos.size()) : 0;
        for (int index = 0; index < std::ssize(config.infos); ++index)
            AddCell(index);
        ChangePet2DesItem(std::max(levelsReached - 1, 0));
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1200, .windowData = {.windowSite = UIWindowSite::Normal}};
    }

    void InitWindowOnAwake() override {
        m_PetImg = Field<Image>("m_PetImg");
        m_ItemRoot = Field("m_ItemRoot");
        m_DesText = Field<Label>("m_DesText");
        m_LockIcon = Field("m_LockIcon");
        m_UnlcokTipText = Field<Label>("m_UnlcokTipText");
        OnClick("Container/Close", [this] { CloseWindow(); });
    }

    void AddCell(int index) {
        const Pet2_PetLevelInfo& level = config.infos[index];
        const SpriteManager& sprites = SpriteManager::I();
        Node& cell = MuseumResources::Instantiate("pets/Pet2DesItem", *m_ItemRoot);
        cell.name = Concat("Level_", level.level);
        cell.Get<Image>()->sprite =
            sprites.GetPet2_PetQualityIcon(Pet2Helper::GetPetDetailQualityBGName(config.petType));
        cell.Child("Pointer")->SetActive(index + 1 < std::ssize(config.infos));
        cell.Child<Label>("Level/Text")->SetText(Concat(level.level));
        cell.Child("Lock")->SetActive(index >= levelsReached);
        cell.Child("Head")->SetActive(index < levelsReached);
        cell.Child<Image>("Head")->sprite = sprites.GetPet2_PetIcon(level.headIcon);
        cell.Get<Button>()->onClick.Add(this, [this, index] { ChangePet2DesItem(index); });
    }

    void ChangePet2DesItem(int index) {
        const Pet2_PetLevelInfo& level = config.infos.at(index);
        const bool isReached = index < levelsReached;
        for (int i = 0; i < m_ItemRoot->ChildCount(); ++i)
            m_ItemRoot->ChildAt(i).Child("Selected")->SetActive(i == index);
        m_PetImg->sprite = SpriteManager::I().GetPet2_PetIcon(level.img);
        m_PetImg->color = isReached ? Color::White() : Color{0, 0, 0, 1};
        m_DesText->SetNodeActive(isReached);
        m_DesText->SetText(GameUtility::GetText(level.desKey));
        m_LockIcon->SetActive(!isReached);
        m_UnlcokTipText->SetText(index == 0 ? Pet2Helper::GetPetUnlockTip(config)
                                            : GameUtility::GetFormattedText("Pet2_UI_GrowUnlock", level.level));
    }

    Image* m_PetImg = nullptr;
    Node* m_ItemRoot = nullptr;
    Label* m_DesText = nullptr;
    Node* m_LockIcon = nullptr;
    Label* m_UnlcokTipText = nullptr;

    Pet2_PetConfig config;
    int levelsReached = 0;
};

// Shows a pet's new level and its reward, which came with the meal. A video pays the same again.
class UIPet2LevelUpWindow : public UIWindowBase {
public:
    static WindowContext SampleContext() {
        Pet2Helper::ReadTablesForSample();
        return Pet2LevelUpContextData{.id = 1, .clevel = 2};
    }

    void ShowWindow(const WindowContext& context) override {
        UIWindowBase::ShowWindow(context);
        const auto& data = context.Get<Pet2LevelUpContextData>();
        const Pet2_PetConfig& config = PetConfig(data.id);
        const std::string name = Concat("<color=#FFBD43>", GameUtility::GetText(config.nameKey), "</color>");
        Field<Image>("m_PetImg")->sprite = SpriteManager::I().GetPet2_PetIcon(config.infos.at(data.clevel - 1).img);
        Field<Label>("m_DesText")->SetText(GameUtility::GetFormattedText("Pet2_UI_DesGrow", name));
        Field<Label>("m_OriginLevelText")->SetText(Concat(data.clevel - 1));
        Field<Label>("m_TargetLevelText")->SetText(Concat(data.clevel));
        Field<Label>("m_CloseText")->SetText(GameUtility::GetFormattedText("ABTestTarget_4", autoCloseTime));
        reward = Pet2Helper::LevelUpReward::Current();
        ShowAmounts(1);
        AudioManager::I().PlaySound(AudioName::museum_levelup);
    }

private:
    static constexpr int autoCloseTime = 3;

    WindowTraits InitWindowCoreData() const override { return {.sortID = 1200}; }

    void InitWindowOnAwake() override {
        m_PetIconNumText = Field<Label>("m_PetIconNumText");
        m_GlassNumText = Field<Label>("m_GlassNumText");
        m_AdBtn = OnClick("m_AdBtn", [this] { AskForDouble(); });
        m_GetBtn = OnClick("m_GetBtn", [this] { GetProp(1); });
        m_CloseBtn = OnClick("m_CloseBtn", [this] { CloseWindow(); });
    }

    void ShowAmounts(int multiple) {
        m_PetIconNumText->SetText(Concat('X', (reward.coinNum * multiple).ToString()));
        m_GlassNumText->SetText(Concat('X', reward.glassNum * multiple));
    }

    void AskForDouble() {
        VideoOffer{.video = AdDefine::AD_Pet2LevelUp, .adId = "pet2_LevelUp"}.Ask(
            {.pay = [again = reward] { again.Pay(); }, .show = WhileAlive(this, [this] { GetProp(2); })});
    }

    void GetProp(int multiple) {
        ShowAmounts(multiple);
        m_AdBtn->SetNodeActive(false);
        m_GetBtn->SetNodeActive(false);
        m_CloseBtn->SetNodeActive(true);
        tween::Delay(this, autoCloseTime, [this] { CloseWindow(); });
    }

    Label* m_PetIconNumText = nullptr;
    Label* m_GlassNumText = nullptr;
    Button* m_AdBtn = nullptr;
    Button* m_GetBtn = nullptr;
    Button* m_CloseBtn = nullptr;

    Pet2Helper::LevelUpReward reward;
};

} // namespace vistrel::museum

namespace vistrel {

template WindowClass ClassOf<museum::UIPet2DetailWindow>();
template WindowClass ClassOf<museum::UIPet2LevelUpWindow>();

} // namespace vistrel
