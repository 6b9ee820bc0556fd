#pragma once

#include "core/config/LevelMode.h"

namespace vistrel::scenes {

// The saved side of a level that is a scene: its entry in the mode's save, and the file of the scene itself. Each
// change is written at once, so that nothing is lost with a star that is still flying.
class SceneProgress {
public:
    // A level that the save does not know is played on a record that is not kept.
    SceneProgress(const LevelMode& mode, const std::string& assetName, const LevelSave& known);
    virtual ~SceneProgress() = default;

    const NormalLevelInfo& Info() const { return *save.info; }
    bool IsFound(int id) const;
    // As the star rule counts them.
    virtual int FoundCount() const = 0;
    // True once after a find has passed the level.
    bool TakePass() { return std::exchange(hasPassed, false); }
    // Empty when nothing is kept, or the scene would be saved without its finds.
    std::string ScenePath() const;
    // Forgets the finds. The pass stays.
    virtual void Restart();

protected:
    void Write() const { save.write(); }
    // Stars that were earned stay, however the level is played afterwards. The new ones go to the wheel, too; returns
    // how many these are.
    int AwardStars(int stars);
    void Pass();

    const LevelMode& mode;
    const std::string assetName;
    LevelSave save;
    const bool isKept;

private:
    bool hasPassed = false;
};

// With hints to buy, and goals that a mistake can forbid. The mode's save holds a DecodeLevelInfo for each level.
class HintedProgress : public SceneProgress {
public:
    using SceneProgress::SceneProgress;

    const DecodeLevelInfo& Info() const { return Entry(); }
    // The hints stay, too.
    void Restart() override;

    bool IsTipUnlocked(const std::string& name) const;
    void UnlockTip(const std::string& name);
    bool IsForbidden(int id) const;
    void Forbid(int id);
    void FreeAll();

protected:
    DecodeLevelInfo& Entry() const { return static_cast<DecodeLevelInfo&>(*save.info); }
    // The finds of a play are numbered.
    void ReportFind(const std::string& name) const;

private:
    std::string OrderKey() const;
};

} // namespace vistrel::scenes
