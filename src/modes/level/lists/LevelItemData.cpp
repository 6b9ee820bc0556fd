#include "modes/level/lists/LevelItemData.h"

#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"
#include "core/content/TexturePool.h"
#include "shell/player/OpenLevel.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

void LevelItemData::ResetConfig(int chapterID, std::string_view groupType, const NormalLevelConfig& config) {
    ResetConfig(chapterID, config.free, config.adUnlock, groupType, config);
}

void LevelItemData::ResetConfig(int chapterID, bool free, bool adUnlock, std::string_view groupType,
                                const NormalLevelConfig& config) {
    m_ChapterID = chapterID;
    m_GroupType = groupType;
    m_LevelID = config.levelID;
    m_FreeStartindex = 0;
    m_AssetName = config.assetName;
    m_SpriteName = config.showingImgName;
    m_Free = free;
    m_AdUnlock = adUnlock;
    RefreshAcquireState();
}

void LevelItemData::ChangeInfo(bool unlock, bool passLevel, int starCount, std::string titleName, bool packageAcquired,
                               bool newLevel) {
    m_Unlock = unlock;
    m_PassLevel = passLevel;
    m_StarCount = starCount;
    m_TitleName = std::move(titleName);
    m_PackageAcquired = packageAcquired;
    m_NewLevel = newLevel;
}

const LevelMode& LevelItemData::Mode() const {
    return *LevelModes::Find(&LevelMode::name, m_GroupType);
}

void LevelItemData::ReadProgress(const NormalLevelConfig& config) {
    if (const auto entry = Mode().SaveOf(m_AssetName).info)
        ChangeInfo(entry->unlockLevel, entry->passLevel, entry->starCount, GameUtility::GetText(config.levelName),
                   entry->packageAcquired, std::ranges::count(LevelStore::I().NewLevelsInfo, entry) > 0);
}

bool LevelItemData::IsInDecodeList() const {
    return m_GroupType == ResourcesUtils::GroupType_Decode || m_GroupType == ResourcesUtils::GroupType_ClassicPuzzle;
}

AcquireState LevelItemData::GetAcquireState() const {
    if (m_GroupType == ResourcesUtils::GroupType_FindHide)
        return AcquirePicHelper::GetFindHideAcquireState(m_AssetName);
    return IsInDecodeList() ? AcquirePicHelper::GetDecodeAcquireState(m_AssetName) : AcquireState::NotStart;
}

void LevelItemData::RefreshAcquireState() {
    OnCountdown = m_Free && GetAcquireState() == AcquireState::InTiming;
}

void LevelItemData::Unlock() {
    m_Unlock = true;
    if (const auto entry = Mode().isOpenedByLists ? Mode().SaveOf(m_AssetName).info : nullptr)
        entry->unlockLevel = true;
}

void LevelItemData::UnlockAndSave() {
    m_Unlock = true;
    if (Mode().isOpenedByLists)
        OpenLevel(Mode(), m_AssetName);
}

void LevelItemData::EnterGame() const {
    UICenterMasterManager::I().ShowWindow(Mode().window, LevelContextData{.chapterID = m_ChapterID,
                                                                          .levelID = m_LevelID,
                                                                          .assetName = m_AssetName,
                                                                          .modeType = modeType});
}

void LevelItemData::RegisterSpriteAction(Owner owner, Action action) {
    TexturePool::AddReference(m_SpriteName, m_GroupType);
    spriteCompleteCallBack = WhileAlive(std::move(owner), std::move(action));
}

void LevelItemData::UnRegisterSpriteAction() {
    TexturePool::MinusReference(m_SpriteName, m_GroupType);
    spriteCompleteCallBack = {};
}

void LevelItemData::LoadSprite() {
    if (IsCorrectTexture())
        return;
    TextureManager::I().GetLevelShowingSprite(this, m_SpriteName, m_GroupType, [this](TexturePtr loaded) {
        // It may have become another level's meanwhile.
        if (IsPreview(loaded))
            texture = std::move(loaded);
        Invoke(std::exchange(spriteCompleteCallBack, {}));
    });
}

bool LevelItemData::IsPreview(const TexturePtr& picture) const {
    return picture && picture->Name().find(m_SpriteName) != std::string::npos;
}

} // namespace vistrel
