#include "core/config/LevelMode.h"

#include "engine/base/Log.h"

namespace vistrel {

template class Single<LevelModes>;

// A record of the kind that holds the most suits every mode.
LevelSave LevelSave::ToPlay(std::string_view assetName) const {
    if (info)
        return *this;
    Log::Warning("The level ", assetName, " has no saved progress");
    return {std::make_shared<DecodeLevelInfo>(), [] {}, [] {}};
}

LevelSave LevelMode::SaveOf(std::string_view assetName) const {
    ModeProgress& saved = progress();
    return {saved.FindInfo(assetName), [&saved] { saved.Write(); }, unlockNextLevel};
}

void LevelModes::Add(const LevelMode& mode) {
    modes.push_back(&mode);
}

} // namespace vistrel
