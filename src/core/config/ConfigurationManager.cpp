#include "core/config/ConfigurationManager.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelMode.h"
#include "core/config/Pets.h"
#include "engine/data/Record.h"
#include "host/MessageFlow.h"
#include "host/VexelAgent.h"

namespace vistrel {
namespace {

// The first floor that opens levels keeps to the chapter that it introduces.
constexpr int firstOpeningFloor = 3;
constexpr int firstOpenedChapter = 3;

// An empty or broken payload leaves the record as it is.
template <class T> void ReadPayload(const Message& msg, T& record) {
    const std::string text = msg.DataType == Message::TypeString ? msg.CovertData<std::string>().value_or("") : "";
    if (std::optional<T> sent = ParseRecord<T>(text))
        record = std::move(*sent);
    else if (!text.empty())
        Debuger::LogWarning("Vexel: host message ", msg.Key, " cannot be read");
}

} // namespace

ConfigurationManager& ConfigurationManager::I() {
    return ZuSingleton::I();
}

RuleTables& RuleTables::I() {
    return ConfigurationManager::I();
}

EndlessTables& EndlessTables::I() {
    return ConfigurationManager::I();
}

PlayerStore& PlayerStore::I() {
    return ConfigurationManager::I();
}

LevelStore& LevelStore::I() {
    return ConfigurationManager::I();
}

RaceStore& RaceStore::I() {
    return ConfigurationManager::I();
}

MuseumStore& MuseumStore::I() {
    return ConfigurationManager::I();
}

void ConfigurationManager::Wake() {
    ZuSingleton::Wake();
    for (const int key : {SystemDefine::GetPriceCode, SystemDefine::PurchaseCode, SystemDefine::Scan_GetItemNum})
        MessageFlow::Register(key, this, Schedulers::MainFramelet());
}

void ConfigurationManager::OnMessageReceived(const Message& msg) {
    if (msg.Key == SystemDefine::Scan_GetItemNum) {
        ReadPayload(msg, scanGetGoalItemNum);
    } else if (msg.Key == SystemDefine::GetPriceCode) {
        ReadPayload(msg, priceConfigs);
        if (needRestore)
            VexelAgent::SendMessage(SystemDefine::Restore, 0);
    }
}

void ConfigurationManager::ReadConfig() {
    ReadRuleTables();
    ReadRaceTables();
    ReadEndlessTables();
    ReadMuseumConfig();
    ReadAllModeConfig();

    ReadOrCreateInfo_Props();
    ReadOrCreateInfo_PVPLibCache();
    ReadOrCreateInfo_RankInfos();
    ReadOrCreateInfo_AudioInfo();
    ReadOrCreateAllModeInfo();
    ReadOrCreateMuseumInfo();
    ReadAllFesivalConfig();
    ReadFixGameConfig();
    CheckMuseumUnlockDecode();

    VexelAgent::SendMessage(SystemDefine::GetPriceCode, 0);
}

int ConfigurationManager::GetStarCount() const {
    int stars = props.pvpStarCount;
    for (const LevelMode* mode : LevelModes::I().All())
        if (mode->progress && mode->makesPlayerLevel)
            stars += mode->progress().StarCount();
    return stars;
}

int ConfigurationManager::GetPetCount() const {
    return std::ranges::count_if(Pet::All(), &Pet::isOwned);
}

std::vector<int> ConfigurationManager::GetAllHappyPetID() const {
    std::vector<int> ids;
    for (const Pet& pet : Pet::All())
        if (pet.isOwned && pet.Mood() >= PetMoodHelper::happyMood)
            AddOnce(ids, pet.id);
    return ids;
}

const MuseumPetMoodConfig* ConfigurationManager::GetPetMoodConfig() const {
    const int count = GetPetCount();
    const auto& rules = musuemPetMoodConfigList;
    const auto* rule = FindRow(rules, [&](const MuseumPetMoodConfig& row) { return row.number >= count; });
    return rule || rules.empty() ? rule : &rules.back();
}

void ConfigurationManager::CheckMuseumUnlockDecode() {
    if (decodeConfig.empty())
        return;
    for (const FloorInfo& floor : webMuseumFloorInfos.infos) {
        if (!floor.unlock)
            continue;
        for (const int id : ABTest_019::GetUnlockDecodeLevelList(floor.id))
            if (const NormalLevelConfig* level = GetWebAssetConfig_Decode(id))
                if (floor.id != firstOpeningFloor ||
                    GetWebAssetConfig_DecodeChapter(level->assetName) == firstOpenedChapter)
                    UnlockLevel_Decode(level->assetName, false);
    }
    WriteDecodeInfo();
    KeyValueUtils::SetInt("CheckMuseumUnlockDecodeForOnce", 1); // nothing in the game reads it
}

} // namespace vistrel
