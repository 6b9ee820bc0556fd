#include "modes/museum/MuseumCommands.h"

#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "engine/base/Time.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/museum/income/Coins.h"

namespace vistrel::museum {
namespace {

using Text = const std::string&;

void Sweep(Pilot& pilot, const Script::Words& words) {
    const Node& floor = pilot.WaitFor("Floor_" + words[0]);
    if (!pilot.RunUntil([&] { return !floor.GetAll<CoinButton>(false).empty(); }, 60))
        throw std::runtime_error("no coin has come to lie on floor " + words[0]);
    const std::vector<CoinButton*> coins = floor.GetAll<CoinButton>(false);
    Vec2 finger = Pilot::MiddlePixel(coins.front()->GetNode());
    Pilot::FingerDown(finger);
    // The finger never rests, since one coin may lie on another.
    for (const CoinButton* coin : coins) {
        const auto isTaken = [&] {
            if (coin->IsRunning())
                Pilot::FingerTo(finger = Pilot::MiddlePixel(coin->GetNode()) + Vec2{Time::Frame() % 2 * 1.f, 0});
            return !coin->IsRunning();
        };
        if (!pilot.RunUntil(isTaken, 1))
            throw std::runtime_error("a coin cannot be swept up");
    }
    Pilot::FingerUp(finger);
    pilot.Frames(2);
}

// As if their curios had been found, and they had been finished with three stars.
void WinExhibits(int levels) {
    for (const auto& level : LevelStore::I().levelInfos_decode.infos) {
        if (levels-- <= 0)
            break;
        level->starCount = 3;
        for (const WebMuseumThingsConfig& thing : MuseumStore::I().webMuseumThingsConfig)
            if (const auto goal = ParseInt(Split(thing.name_id, '_').back());
                goal && StringExtension::EqualsFirst(thing.name_id, level->levelName))
                level->foundClipsCache.push_back(*goal);
    }
    LevelStore::I().WriteDecodeInfo();
}

void Furnish(TableInfo& stand, int type) {
    const int key = StandID::Key(stand.floorID, stand.id);
    while (const WebMuseumBasicOutputConfig* row =
               MuseumStore::I().GetWebMuseumBasicOutputConfig(key, stand.level + 1)) {
        stand.level = row->level;
        stand.stage = row->stage;
    }
    stand.unlock = true;
    MuseumThingsInfo* thing = FindRow(MuseumStore::I().webMuseumThingsInfos.infos,
                                      [&](const MuseumThingsInfo& each) { return each.type == type && !each.isPlace; });
    if (!thing || stand.isPlace)
        return;
    thing->unlock = thing->isPlace = stand.isPlace = true;
    thing->floorID = stand.floorID;
    thing->tableID = stand.id;
    stand.thingsInfo = *thing;
}

} // namespace

void FurnishMuseum(int floors) {
    for (const WebMuseumConfig& row : MuseumStore::I().webMuseumConfig) {
        if (row.id <= floors + 1 && !MuseumStore::I().GetWebMuseumFloorInfosForID(row.id))
            MuseumStore::I().webMuseumFloorInfos.infos.push_back(MuseumStore::CreateFloorData(row, false));
        if (row.id > floors)
            continue;
        FloorInfo& floor = *MuseumStore::I().GetWebMuseumFloorInfosForID(row.id);
        floor.unlock = true;
        for (TableInfo& table : floor.tableInfos)
            Furnish(table, WebMuseumThingsConfig::curio);
        for (TableInfo& frame : floor.frameInfos)
            Furnish(frame, WebMuseumThingsConfig::painting);
    }
    MuseumStore::I().WriteMuseumFloorInfos();
    MuseumStore::I().WriteMuseumThingsInfos();
}

void RegisterMuseumCommands() {
    ScriptVocabulary& words = ScriptVocabulary::I();
    const auto highestFloor = [](Text) { return Concat(MuseumStore::I().GetMaxUnlockFloorID()); };
    words.commands["sweep"] = {1, Sweep};
    words.values["museum.floors"] = {highestFloor, {}};
    words.values["museum.furnished"] = {highestFloor, [](Text, Text count) { FurnishMuseum(Script::Integer(count)); }};
    words.values["museum.won"] = {[](Text) { return Concat(MuseumStore::I().GetMuseumThingsQuantity()); },
                                  [](Text, Text count) { WinExhibits(Script::Integer(count)); }};
    words.values["museum.level"] = {[](Text key) {
                                        const TableInfo* stand = MuseumStore::I().GetStand(Script::Integer(key));
                                        return Concat(stand && stand->unlock ? stand->level : 0);
                                    },
                                    {}};
}

} // namespace vistrel::museum
