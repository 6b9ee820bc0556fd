// Many people double-click everything. They end where others do.

#include "app/devtools/GameScript.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/MuseumStore.h"
#include "engine/script/ScriptVocabulary.h"
#include "support/ProgramTest.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

class DoubleClickTest : public GameTest {
protected:
    // What the player owns at the end.
    std::map<std::string, std::string> PlayWith(const char* taps) {
        options.engine.dataFolder = Concat(dataFolder, "/", taps);
        clock = nullptr; // both play on the same day
        const auto start = [this](const std::string& hostScript) {
            options.hostScript = hostScript;
            Restart();
            StartGame(*this);
        };
        start({});
        GameScript script(dataFolder, start);
        script.Run({"taps", taps});
        script.PlayFile(ProgramTest::Shipped("clicks"));

        std::map<std::string, std::string> owned{{"stars", Concat(ConfigurationManager::I().GetStarCount())}};
        for (const auto& [name, value] : ScriptVocabulary::I().values)
            if (name.ends_with(".passed"))
                owned[name] = value.get({});
        for (const char* name : {"magnifiers", "timers", "scanners", "cases.hearts", "maps.keys", "museum.floors"})
            owned[name] = ScriptVocabulary::I().values.at(name).get({});
        // What the coins have bought. Their number is up to the museum's visitors, who come by chance.
        int levels = 0;
        for (const FloorInfo& floor : MuseumStore::I().webMuseumFloorInfos.infos)
            for (const auto* stands : {&floor.tableInfos, &floor.frameInfos})
                for (const TableInfo& stand : *stands)
                    levels += stand.unlock ? stand.level : 0;
        owned["levels of stands"] = Concat(levels);
        return owned;
    }
};

TEST_F(DoubleClickTest, EndsWithWhatSingleClicksEndWith) {
    const auto single = PlayWith("slow");
    EXPECT_EQ(PlayWith("double"), single);
}

} // namespace
} // namespace vistrel
