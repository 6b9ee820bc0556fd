#include "modes/level/lists/LevelItemData.h"

#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"
#include "core/content/TexturePool.h"
#include "shell/player/TaskConfig.h"
#include "shell/player/TaskHelper.h"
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

void LevelItemData::ReadProgress(const NormalLevelConfig& config) {
    const LevelStore& store = LevelStore::I();
    std::shared_ptr<NormalLevelInfo> entry;
    if (IsInDecodeList())
        entry = store.GetWebLevelInfo_DecodeForName(m_AssetName);
    else if (m_GroupType == ResourcesUtils::GroupType_FixGame)
        entry = store.GetWebLevelInfo_FixGameForName(m_AssetName);
    else if (m_GroupType == ResourcesUtils::GroupType_FindHide)
        entry = store.GetWebLevelInfo_FindHideForName(m_AssetName);
    else if (m_GroupType == ResourcesUtils::GroupType_Different)
        entry = store.GetWebLevelInfo_DifferentForName(m_AssetName);
    else if (m_GroupType == ResourcesUtils::GroupType_BigMap)
        entry = store.GetWebLevelInfo_BigMapForName(m_AssetName);
    else
        entry = store.GetWebLevelInfo_FindObjForName(m_AssetName);
    if (entry)
        ChangeInfo(entry->unlockLevel, entry->passLevel, entry->starCount, GameUtility::GetText(config.levelName),
                   entry->packageAcquired, std::ranges::count(store.NewLevelsInfo, entry) > 0);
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
    LevelStore& store = LevelStore::I();
    if (m_GroupType == ResourcesUtils::GroupType_FindObj)
        store.UnlockLevel_FindObj(m_AssetName);
    else if (m_GroupType == ResourcesUtils::GroupType_FindHide)
        store.UnlockLevel_FindHide(m_AssetName);
    else if (m_GroupType == ResourcesUtils::GroupType_Different)
        store.UnlockLevel_Different(m_AssetName);
    else if (IsInDecodeList())
        store.UnlockLevel_Decode(m_AssetName, false);
}

void LevelItemData::UnlockAndSave() {
    const bool wasLocked = !m_Unlock;
    Unlock();
    const LevelStore& store = LevelStore::I();
    if (m_GroupType == ResourcesUtils::GroupType_FindObj) {
        store.WriteFindObjInfo();
    } else if (m_GroupType == ResourcesUtils::GroupType_Different) {
        store.WriteDifferentInfo();
    } else if (IsInDecodeList()) {
        store.WriteDecodeInfo();
    } else if (m_GroupType == ResourcesUtils::GroupType_FindHide) {
        store.WriteFindHideinfo();
        if (wasLocked)
            TaskHelper::UpdateTaskProcess(TaskTarget::FindHideOpened);
    }
}

void LevelItemData::EnterGame() const {
    const std::pair<std::string_view, WindowID> windows[] = {
        {ResourcesUtils::GroupType_FindHide, WindowID_FourthMode},
        {ResourcesUtils::GroupType_FindObj, WindowID_SixthMode},
        {ResourcesUtils::GroupType_Decode, WindowID_SeventhMode},
        {ResourcesUtils::GroupType_Different, WindowID_EighthMode},
        {ResourcesUtils::GroupType_ClassicPuzzle, WindowID_ClassicPuzzleGameMode},
        {ResourcesUtils::GroupType_FixGame, WindowID_FixGameMode},
        {ResourcesUtils::GroupType_BigMap, WindowID_BigMapMode}};
    for (const auto& [group, window] : windows)
        if (group == m_GroupType)
            return UICenterMasterManager::I().ShowWindow(window, LevelContextData{.chapterID = m_ChapterID,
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
