#include "modes/stories/StoryProgress.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/io/Resources.h"

namespace vistrel::stories {
namespace {

constexpr int CurVersion = 10003;
constexpr const char* VersionSaveKey = "DetectiveVersion_Save";

std::string SavePath() {
    return StoryProgress::FilesDir() + "/vtDetectiveSaveInfo";
}

int NumberOf(const std::string& assetName) {
    return ParseInt(StringExtension::Head(assetName)).value_or(0);
}

auto FindNumber(auto& infos, const std::string& assetName) {
    const auto numberOf = [](const NormalLevelInfo& info) { return NumberOf(info.levelName); };
    return std::ranges::find(infos, NumberOf(assetName), numberOf);
}

} // namespace

void NormalLevelInfo::StartOver() {
    foundClips.clear();
    completeQuestions.clear();
    allPass = false;
}

std::vector<ChapterCfg> StoryProgress::LoadConfig() {
    return ParseRecord<std::vector<ChapterCfg>>(Resources::I().Read(tablePath).value_or(""))
        .value_or(std::vector<ChapterCfg>());
}

std::string StoryProgress::FilesDir() {
    return Folders::I().data + "/Detective";
}

std::string StoryProgress::GetMapSavePath(std::string_view assetName) {
    return Concat(FilesDir(), "/Map/detective_", assetName);
}

void StoryProgress::ClaimSaves() {
    SaveFile::Claim(SavePath(), "StoryMode");
    SaveFile::Claim(GetMapSavePath(""), "StoryMode");
}

StoryProgress::StoryProgress(const std::vector<ChapterCfg>& chapters) : save(SavePath()) {
    for (const ChapterCfg& chapter : chapters)
        for (const LevelCfg& level : chapter.levels)
            stories.push_back({chapter.chapterID, level.levelID, level.assetName, static_cast<int>(stories.size()),
                               &level == &chapter.levels.back()});
    FollowTable();
    CheckUnlockNextLevel();
    CheckVersion();
    WriteInfo();
}

// An entry belongs to the story with the same number, wherever that has been moved.
void StoryProgress::FollowTable() {
    const std::vector<NormalLevelInfo> saved = std::exchange(save->infos, {});
    for (const Story& story : stories) {
        const auto known = FindNumber(saved, story.assetName);
        NormalLevelInfo& info = save->infos.emplace_back(known == saved.end() ? NormalLevelInfo() : *known);
        info.levelName = story.assetName;
        info.unlockLevel |= story.index < save->unlockLevelCount;
    }
    const auto isPending = [](const NormalLevelInfo& info) { return info.unlockLevel && !info.passLevel; };
    const auto locked = std::ranges::find(save->infos, false, &NormalLevelInfo::unlockLevel);
    if (locked != save->infos.end() && std::ranges::none_of(save->infos, isPending))
        locked->unlockLevel = true;
}

// Scenes of another version have other clips, which the old saves would not fit.
void StoryProgress::CheckVersion() {
    if (KeyValueUtils::GetInt(VersionSaveKey) == CurVersion)
        return;
    KeyValueUtils::SetInt(VersionSaveKey, CurVersion);
    Debuger::LogC("资源版本不同");
    for (NormalLevelInfo& info : save->infos) {
        info.StartOver();
        info.passLevel = false;
        SaveStore::I().Erase(GetMapSavePath(info.levelName));
    }
}

NormalLevelInfo& StoryProgress::Info(const Story& story) {
    return *FindNumber(save->infos, story.assetName);
}

const Story* StoryProgress::Next(const Story& story) const {
    return story.index + 1 < std::ssize(stories) ? &stories[story.index + 1] : nullptr;
}

void StoryProgress::Complete(const Story& story, const Answer& answer) {
    for (const int clip : answer.clips)
        AddOnce(Info(story).foundClips, clip);
    AddOnce(Info(story).completeQuestions, answer.question);
    if (answer.endsStory)
        Pass(story);
}

void StoryProgress::Pass(const Story& story) {
    Info(story).passLevel = Info(story).allPass = true;
    CheckUnlockNextLevel();
}

void StoryProgress::CheckUnlockNextLevel() {
    NormalLevelInfo* candidate = nullptr;
    for (const Story& story : stories) {
        NormalLevelInfo& info = Info(story);
        if (!info.unlockLevel) {
            candidate = candidate ? candidate : &info;
        } else if (!info.passLevel) {
            if (!candidate)
                return;
            info.unlockLevel = false;
            --save->unlockLevelCount;
        }
    }
    if (candidate) {
        candidate->unlockLevel = true;
        ++save->unlockLevelCount;
    }
}

// Spares: nothing in the game calls these.
const Story* StoryProgress::FirstUnpassed() {
    return FindRow(stories, [this](const Story& story) { return !Info(story).passLevel; });
}

} // namespace vistrel::stories
