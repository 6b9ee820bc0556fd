#pragma once

#include "core/config/LevelRecords.h"
#include "engine/base/Ref.h"
#include "engine/draw/Sprite.h"
#include "shell/player/AcquirePicHelper.h"

namespace vistrel {

struct LevelMode;

// What a list knows of one level, whether or not an entry shows it just now.
class LevelItemData : public Object {
public:
    // `groupType` is one of ResourcesUtils.
    void ResetConfig(int chapterID, std::string_view groupType, const NormalLevelConfig& config);
    // For the levels of a chapter, which share its flags.
    void ResetConfig(int chapterID, bool free, bool adUnlock, std::string_view groupType,
                     const NormalLevelConfig& config);
    void ChangeInfo(bool unlock, bool passLevel, int starCount, std::string titleName, bool packageAcquired,
                    bool newLevel);

    // ChangeInfo from the mode's saved progress, with the localised name as the title. Changes nothing when the
    // progress does not know the level.
    void ReadProgress(const NormalLevelConfig& config);

    const LevelMode& Mode() const;
    // NotStart in the modes whose pictures do not come with time.
    AcquireState GetAcquireState() const;
    void RefreshAcquireState();
    // Also in the mode's progress, which the caller saves.
    void Unlock();
    // For a level that the player has paid or waited for.
    void UnlockAndSave();
    // Shows the window of its mode.
    void EnterGame() const;

    // An entry holds the preview in the pool from the first of these to the second. The action runs once.
    void RegisterSpriteAction(Owner owner, Action action);
    void UnRegisterSpriteAction();
    // Does nothing when the preview is there.
    void LoadSprite();
    bool IsCorrectTexture() const { return IsPreview(texture); }

    int m_ChapterID = 0;
    int m_LevelID = 0;
    int m_FreeStartindex = 0; // taken from the id in a caption
    std::string m_AssetName;
    bool m_AdUnlock = false;
    std::string m_TitleName;
    bool m_Free = false;
    std::string m_GroupType;
    std::string m_SpriteName;
    bool m_Unlock = false;
    bool m_PassLevel = false;
    int m_StarCount = 0;
    bool m_NewLevel = false;
    bool m_PackageAcquired = false;
    int modeType = 0;         // as in LevelContextData
    bool OnCountdown = false; // it is the free picture whose timer runs
    TexturePtr texture;

private:
    bool IsInDecodeList() const;
    bool IsPreview(const TexturePtr& picture) const;

    Action spriteCompleteCallBack;
};

} // namespace vistrel
