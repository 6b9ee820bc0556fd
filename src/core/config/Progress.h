#pragma once

#include "core/config/LevelRecords.h"
#include "core/config/SaveFile.h"

#include <span>

namespace vistrel {

// How a mode's save is brought in line with its table.
struct MergeRule {
    bool matchesNumbers = false;  // "7" and "07" are one head
    bool keepsOrphans = false;    // entries whose level has left the table
    bool followsGameType = false; // else only a new save takes it from the table
    bool opensFirstLevel = true;  // of a new save
    bool opensByCount = false;    // unlockLevelCount says how many levels are open
    bool isChapterSave = false;   // begins without a count or game types, and folds doubled entries
};

// How the levels of a mode open, one after the other.
struct UnlockRule {
    bool ignoresAdLevels = false;
    bool ignoresFreeLevels = false;
    bool leavesFreeLevelsLocked = false; // but an open one must be passed
    bool waitsForStrays = false;         // also what is open beyond a locked level must be passed
    bool repeats = false;                // goes on when the level that it opens has been passed before
};

// Of the modes whose levels are scenes.
inline constexpr MergeRule sceneMerge{.keepsOrphans = true, .followsGameType = true};
inline constexpr UnlockRule sceneRule{.ignoresAdLevels = true, .ignoresFreeLevels = true, .repeats = true};

// A mode's saved progress, whatever its entries hold beyond the usual.
class ModeProgress {
public:
    virtual ~ModeProgress() = default;

    // By the head of the name; null when there is none.
    virtual std::shared_ptr<NormalLevelInfo> FindInfo(std::string_view levelName) const = 0;
    virtual void Write() const = 0;
    virtual int StarCount() const = 0;
};

// The saved progress of one mode, with its file. Entries are shared: a window changes them in place, then has it
// written.
template <class Info> class Progress : public LevelInfosOf<Info>, public ModeProgress {
public:
    using Entry = std::shared_ptr<Info>;
    using LevelInfosOf<Info>::infos;

    Progress(std::string fileName, std::string recordName);

    // Takes what the file holds. Entries that were handed out before stay the live ones.
    void Read();
    // Gives each level one entry, in the table's order. Returns the entries that an older save lacked.
    std::vector<Entry> Merge(std::span<const NormalLevelConfig> levels, const MergeRule& rule);
    // Both, and adds those entries to the list. False when the table is missing or names no level: the save is then
    // only read, because a merge would empty it.
    bool ReadAndMerge(std::span<const NormalLevelConfig> levels, const MergeRule& rule,
                      std::vector<std::shared_ptr<NormalLevelInfo>>& newLevels);
    void Write() const override;
    bool HasUnsavedEntries();

    Entry Find(std::string_view levelName) const;
    std::shared_ptr<NormalLevelInfo> FindInfo(std::string_view levelName) const override { return Find(levelName); }
    void Unlock(std::string_view levelName, bool autoSave);
    // Opens the first locked level once all before it are passed. Returns how many it has opened, or none when one is
    // still to be passed.
    std::optional<int> UnlockNextLevels(std::span<const NormalLevelConfig> levels, const UnlockRule& rule);
    // Writes, if asked to, unless one is still to be passed.
    void UnlockNextLevel(std::span<const NormalLevelConfig> levels, const UnlockRule& rule, bool autoSave);

    int StarCount() const override;
    // Open levels, or with `onlyUnlock` false those that are passed too.
    int LevelCount(bool onlyUnlock) const;
    int ThreeStarCount() const;

    // Spares: nothing in the game calls these.
    std::string Path() const { return file.Path(); }

private:
    void Begin(std::span<const NormalLevelConfig> levels, const MergeRule& rule);
    void FoldDoubles();
    void OpenByCount(std::span<const NormalLevelConfig> levels);

    SaveFile file;
};

} // namespace vistrel
