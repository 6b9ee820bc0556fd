#pragma once

#include "core/base/ZuSingleton.h"
#include "core/config/EndlessTables.h"
#include "core/config/HostRecords.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/config/PlayerStore.h"
#include "core/config/RaceStore.h"
#include "core/config/RuleTables.h"
#include "host/MessageCallback.h"

namespace vistrel {

// The singleton that holds every table that ships with the game and every local save. It is made of the stores below,
// each of which has a header and an I() of its own: include the one you need, and this only for the whole. The stores
// hand out the held records themselves, and all are empty until ReadConfig has run.
class ConfigurationManager : public ZuSingleton<ConfigurationManager>,
                             public IMessageCallback,
                             public RuleTables,
                             public EndlessTables,
                             public PlayerStore,
                             public LevelStore,
                             public RaceStore,
                             public MuseumStore {
public:
    // Out of line: inline, it would make every caller compile the construction of all stores.
    static ConfigurationManager& I();

    void Wake() override;
    void OnMessageReceived(const Message& msg) override;

    // Reads the tables, reads or creates the saves, and asks the host for its prices.
    void ReadConfig();
    // For a logout, after which the game ends: nothing is saved from here on.
    void DeleteAllSavedInfo() { SaveFile::EraseAll(); }

    // The stars that make the player's level. Those of find objects are not among them.
    int GetStarCount() const;

    // These three are about the pet system in force.
    int GetPetCount() const;
    std::vector<int> GetAllHappyPetID() const;
    const MuseumPetMoodConfig* GetPetMoodConfig() const;

    // Opens the decode levels that belong to the museum's open floors.
    void CheckMuseumUnlockDecode();

    // What the host has sent.
    std::vector<PriceConfig> priceConfigs;
    ScanGetGoalItemNum scanGetGoalItemNum;
    bool needRestore = true;
};

} // namespace vistrel
