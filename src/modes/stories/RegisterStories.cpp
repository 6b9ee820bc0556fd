#include "modes/stories/RegisterStories.h"

#include "core/base/StringExtension.h"
#include "core/content/CheckedTable.h"
#include "core/content/ResourcesUtils.h"
#include "engine/scene/Templates.h"
#include "modes/stories/Detective2Rect.h"
#include "modes/stories/DetectiveManager.h"
#include "modes/stories/OperateHandle.h"
#include "modes/stories/RedDotEffect.h"
#include "modes/stories/StoryCommands.h"

namespace vistrel::stories {
namespace {

constexpr int largestID = 99; // a cell of the list has room for two digits

} // namespace

void CheckStories(std::vector<std::string>& problems) {
    const CheckedTable<std::vector<ChapterCfg>> table(StoryProgress::tablePath, problems);
    const auto requireNext = [&table](std::string_view what, int id, int& last) {
        table.Require(id > last && id <= largestID, what, ' ', id, " must be from ", last + 1, " to ", largestID);
        last = id;
    };
    std::vector<int> numbers;
    for (int lastChapter = -1; const ChapterCfg& chapter : table.rows) {
        requireNext("chapter", chapter.chapterID, lastChapter);
        table.Require(!chapter.levels.empty(), "chapter ", chapter.chapterID, " has no levels");
        for (int lastLevel = -1; const LevelCfg& level : chapter.levels) {
            requireNext("level", level.levelID, lastLevel);
            const std::optional<int> number = ParseInt(StringExtension::Head(level.assetName));
            if (table.Require(number.has_value(), '"', level.assetName, "\" does not begin with a number"))
                numbers.push_back(*number);
            const std::string name = DetectiveManager::GetLevelAssetCompletelyName(level.assetName);
            const std::string shipped = ResourcesUtils::GetLevelStreamingPathByName(name, DetectiveManager::ModeName);
            table.Require(!LocateContent(shipped, "levels_bytes", name).empty(), "there is no bundle ", name);
        }
    }
    table.RequireUnique(numbers, "number", std::identity());
}

void RegisterStories() {
    StoryProgress::ClaimSaves();
    Templates::I().Register<Detective2Rect>("Detective2Rect");
    Templates::I().Register<RedDotEffect>("RedDotEffect");
    Templates::I().Register<OperateHandle>("StoryOperateHandle");
    ContentChecks::I().Add(CheckStories);
    RegisterStoryCommands();
}

} // namespace vistrel::stories
