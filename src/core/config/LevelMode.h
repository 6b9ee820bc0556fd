#pragma once

#include "core/base/PlAreaID.h"
#include "core/config/Progress.h"
#include "engine/base/Ref.h"
#include "engine/base/Single.h"

namespace vistrel {

enum class WindowID;

// A level's entry in its mode's save.
struct LevelSave {
    std::shared_ptr<NormalLevelInfo> info; // null when the save does not know the level
    Action write;
    Action unlockNextLevel;

    // The same, or for a level that the save does not know a record that is not kept.
    LevelSave ToPlay(std::string_view assetName) const;
};

// All that the rest of the game needs to know of a mode whose levels are files. Each mode has one constant of this
// type, which its room registers, so that a mode can be added without a change elsewhere.
struct LevelMode {
    std::string_view name; // in reports, and of the folders of its files
    GameType gameType = GameType::None;
    PlAreaID area = PlAreaID::Non;
    WindowID window{};         // plays its levels
    std::string_view titleKey; // of the text that players know it by

    // How the names of its files begin. Empty for what it does not have.
    std::string_view bundleHead;
    std::string_view previewHead;
    std::string_view sceneHead; // of a saved scene

    // The path of its table, where nothing more than files has to be checked.
    std::string_view table;
    // In the order of play.
    std::vector<NormalLevelConfig> (*levels)() = [] { return std::vector<NormalLevelConfig>(); };
    // None for a mode without a save.
    ModeProgress& (*progress)() = nullptr;
    // Opens the levels that follow on those that are passed. The caller writes.
    void (*unlockNextLevel)() = nullptr;

    bool makesPlayerLevel = true;   // its saved stars do
    bool isOpenedByLists = false;   // else only play and `unlockVideo` open its levels
    std::optional<int> unlockVideo; // the AdDefine of the video that opens one
    int unlockTask = 0;             // the TaskTarget that counts what lists and videos open

    LevelSave SaveOf(std::string_view assetName) const;
};

class LevelModes : public Single<LevelModes> {
public:
    // Keeps the address. When a save that bears the mode's name is in trouble, the player is told the mode's title.
    void Add(const LevelMode& mode);

    const std::vector<const LevelMode*>& All() const { return modes; }
    // The first for which the field has that value, or null.
    template <class Value> static const LevelMode* Find(Value LevelMode::* field, std::type_identity_t<Value> value) {
        for (const LevelMode* mode : I().modes)
            if (mode->*field == value)
                return mode;
        return nullptr;
    }

private:
    std::vector<const LevelMode*> modes;
};
extern template class Single<LevelModes>;

} // namespace vistrel
