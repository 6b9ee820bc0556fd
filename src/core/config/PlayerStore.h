#pragma once

#include "core/config/PlayerRecords.h"
#include "core/config/SaveFile.h"

namespace vistrel {

// The player's own record and sound switches. The operations write at once; who changes a field calls the writer.
class PlayerStore {
public:
    // Holds the account while the player is signed in.
    static constexpr const char* AccountInfo_SaveKey = "Account_AccountInfo_SaveKey";

    // That of the ConfigurationManager.
    static PlayerStore& I();

    // The name that the player sees: the account's while signed in, if it has one.
    const std::string& ShownName() const;
    void AddLevelBonus(int headIndex);
    void AddFreeLevel(std::string_view levelName);
    // False when it is the current one.
    bool ChangeHead(int index);
    void AddPVPModeStarCount(int count) { SetPVPModeStarCount(props.pvpStarCount + count); }
    void SetPVPModeStarCount(int count);

    // The pets of the first pet system. One kind may be owned several times.
    void AcquirePet(int targetID);
    void ReleasePet(int index);
    int GetCurrentPetCountByID(int petid) const;

    // These remember what they are asked: the first is true the first time, the other from the second time on.
    bool NeedAdjustPvpLevel(int levelID);
    bool HasSublevelCache(int sublevelId);

    void ChangeAudioInfo(bool muteMusic, bool muteSound, bool muteShake);

private:
    template <class T> bool Remember(std::vector<T>& seen, const T& value);

    Saved<Props> player{"Props", "props"};
    Saved<AudioInfo> audio{"AudioInfo", "audioInfo"};

public:
    Props& props = *player;
    void WriteProps() const { player.Write(); }
    AudioInfo& audioInfo = *audio;
    void WriteAudioInfo() const { audio.Write(); }

    // Spares: nothing in the game calls these.
    std::vector<int> GetAllPetID() const;
    std::string PropsPath() const { return player.Path(); }
    std::string AudioInfoPath() const { return audio.Path(); }
    // True the first time that it is asked for that key.
    bool UmengAdjust_GameTime(const std::string& key);

protected:
    void ReadOrCreateInfo_Props();
    void ReadOrCreateInfo_AudioInfo();
};

} // namespace vistrel
