#include "core/config/Progress.h"

#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "engine/data/Record.h"

namespace vistrel {
namespace {

bool IsSameLevel(std::string_view a, std::string_view b, bool matchesNumbers) {
    if (StringExtension::EqualsFirst(a, b))
        return true;
    if (!matchesNumbers)
        return false;
    const std::optional<int> number = ParseInt(StringExtension::Head(a));
    return number && number == ParseInt(StringExtension::Head(b));
}

// Removes the first entry of that level from the list and returns it; null when there is none.
template <class Entry> Entry Take(std::vector<Entry>& entries, std::string_view name, bool matchesNumbers) {
    const auto found = std::ranges::find_if(
        entries, [&](const Entry& entry) { return IsSameLevel(entry->levelName, name, matchesNumbers); });
    if (found == entries.end())
        return nullptr;
    Entry entry = *found;
    entries.erase(found);
    return entry;
}

void HandOn(const NormalLevelInfo& passed, NormalLevelInfo& heir) {
    for (const auto list : {&NormalLevelInfo::foundClipsCache, &NormalLevelInfo::foundClips})
        if (!heir.passLevel || (passed.*list).size() < (heir.*list).size())
            heir.*list = passed.*list;
    heir.passLevel = true;
    heir.unlockLevel = passed.unlockLevel;
    heir.starCount = passed.starCount;
    heir.sendAdjust_enter = passed.sendAdjust_enter;
    heir.packageAcquired = passed.packageAcquired;
}

} // namespace

template <class Info>
Progress<Info>::Progress(std::string fileName, std::string recordName)
    : file(std::move(fileName), std::move(recordName), SaveFile::Shape::Progress) {}

template <class Info> void Progress<Info>::Read() {
    LevelInfosOf<Info> saved;
    file.Read(saved);
    for (Entry& entry : saved.infos) {
        if (const Entry held = Take(infos, entry->levelName, false)) {
            *held = std::move(*entry);
            entry = held;
        }
    }
    LevelInfosOf<Info>::operator=(std::move(saved));
}

template <class Info>
bool Progress<Info>::ReadAndMerge(std::span<const NormalLevelConfig> levels, const MergeRule& rule,
                                  std::vector<std::shared_ptr<NormalLevelInfo>>& newLevels) {
    Read();
    if (std::ranges::all_of(levels, &std::string::empty, &NormalLevelConfig::assetName))
        return false;
    std::ranges::copy(Merge(levels, rule), std::back_inserter(newLevels));
    return true;
}

template <class Info> void Progress<Info>::Write() const {
    // A mode without entries has lost its table, and has nothing to say about its file.
    if (file.HasBeenRead() && infos.empty())
        return Log::Warning(file.Path(), " stays as it is, since its mode has no levels");
    file.Write(ToJson<LevelInfosOf<Info>>(*this));
}

template <class Info> bool Progress<Info>::HasUnsavedEntries() {
    const std::optional<Json> saved = file.Read();
    return !saved || (*saved)["infos"] != ToJson(infos);
}

template <class Info>
auto Progress<Info>::Merge(std::span<const NormalLevelConfig> levels, const MergeRule& rule) -> std::vector<Entry> {
    if (infos.empty()) {
        Begin(levels, rule);
        return {};
    }
    if (rule.isChapterSave)
        FoldDoubles();
    std::vector<Entry> unplaced = std::exchange(infos, {});
    std::vector<Entry> added;
    for (const NormalLevelConfig& level : levels) {
        Entry entry = Take(unplaced, level.assetName, rule.matchesNumbers);
        if (!entry)
            entry = added.emplace_back(std::make_shared<Info>());
        entry->levelName = level.assetName;
        if (rule.followsGameType)
            entry->gameType = level.gameType;
        infos.push_back(entry);
    }
    if (rule.keepsOrphans)
        infos.insert(infos.end(), unplaced.begin(), unplaced.end());
    if (rule.opensByCount)
        OpenByCount(levels);
    return added;
}

template <class Info> void Progress<Info>::Begin(std::span<const NormalLevelConfig> levels, const MergeRule& rule) {
    this->version = 1;
    this->unlockLevelCount = rule.isChapterSave ? 0 : 1;
    for (const NormalLevelConfig& level : levels) {
        Info& entry = *infos.emplace_back(std::make_shared<Info>());
        entry.levelName = level.assetName;
        entry.unlockLevel = rule.opensFirstLevel && infos.size() == 1;
        if (!rule.isChapterSave)
            entry.gameType = level.gameType;
    }
}

// Of the entries that old saves hold for one level, the last stays, and takes over from those that were passed.
template <class Info> void Progress<Info>::FoldDoubles() {
    std::vector<Entry> kept;
    for (auto entry = infos.begin(); entry != infos.end(); ++entry) {
        bool isLast = true;
        for (auto later = entry + 1; later != infos.end(); ++later) {
            if (!IsSameLevel((*entry)->levelName, (*later)->levelName, true))
                continue;
            isLast = false;
            if ((*entry)->passLevel)
                HandOn(**entry, **later);
        }
        if (isLast)
            kept.push_back(*entry);
    }
    infos = std::move(kept);
}

// Opens as many levels as were open before the table changed, and one more when none of them is still untouched.
template <class Info> void Progress<Info>::OpenByCount(std::span<const NormalLevelConfig> levels) {
    bool hasUntouchedLevel = false;
    Info* firstLocked = nullptr;
    for (int i = 0; i < std::ssize(levels); ++i) {
        Info& entry = *infos[i];
        entry.unlockLevel |= i < this->unlockLevelCount;
        hasUntouchedLevel |= entry.unlockLevel && !entry.passLevel && entry.starCount <= 0 && !levels[i].free;
        if (!entry.unlockLevel && !firstLocked)
            firstLocked = &entry;
    }
    if (firstLocked && !hasUntouchedLevel)
        firstLocked->unlockLevel = true;
}

template <class Info> auto Progress<Info>::Find(std::string_view levelName) const -> Entry {
    const Entry* found =
        FindRow(infos, [&](const Entry& entry) { return StringExtension::EqualsFirst(entry->levelName, levelName); });
    return found ? *found : nullptr;
}

template <class Info> void Progress<Info>::Unlock(std::string_view levelName, bool autoSave) {
    const Entry entry = Find(levelName);
    if (!entry)
        return;
    entry->unlockLevel = true;
    if (autoSave)
        Write();
}

template <class Info>
std::optional<int> Progress<Info>::UnlockNextLevels(std::span<const NormalLevelConfig> levels, const UnlockRule& rule) {
    Entry next;
    for (const NormalLevelConfig& level : levels) {
        const Entry entry = Find(level.assetName);
        if (!entry || (rule.ignoresAdLevels && level.adUnlock) || (rule.ignoresFreeLevels && level.free))
            continue;
        if (!entry->unlockLevel) {
            if (!next && !(rule.leavesFreeLevelsLocked && level.free))
                next = entry;
        } else if (!entry->passLevel && (!next || rule.waitsForStrays)) {
            return {};
        }
    }
    if (!next)
        return 0;
    next->unlockLevel = true;
    ++this->unlockLevelCount;
    return 1 + (rule.repeats ? UnlockNextLevels(levels, rule).value_or(0) : 0);
}

template <class Info>
void Progress<Info>::UnlockNextLevel(std::span<const NormalLevelConfig> levels, const UnlockRule& rule, bool autoSave) {
    if (UnlockNextLevels(levels, rule) && autoSave)
        Write();
}

template <class Info> int Progress<Info>::StarCount() const {
    int stars = 0;
    for (const Entry& entry : infos)
        stars += entry->starCount;
    return stars;
}

template <class Info> int Progress<Info>::LevelCount(bool onlyUnlock) const {
    return std::ranges::count_if(
        infos, [&](const Entry& entry) { return entry->unlockLevel && (onlyUnlock || entry->passLevel); });
}

template <class Info> int Progress<Info>::ThreeStarCount() const {
    return std::ranges::count_if(infos, [](const Entry& entry) { return entry->starCount >= 3; });
}

template class Progress<NormalLevelInfo>;
template class Progress<DecodeLevelInfo>;
template class Progress<LimitTimeLevelInfo>;

} // namespace vistrel
