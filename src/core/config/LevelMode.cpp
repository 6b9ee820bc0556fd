#include "core/config/LevelMode.h"

#include "core/base/PathUtilsEx.h"

namespace vistrel {

LevelSave LevelMode::SaveOf(std::string_view assetName) const {
    ModeProgress& saved = progress();
    return {saved.FindInfo(assetName), [&saved] { saved.Write(); }, [this] { unlockNextLevel(false); }};
}

void LevelModes::Add(const LevelMode& mode) {
    modes.push_back(&mode);
    if (mode.titleKey.empty())
        return;
    SaveFile::Claim(Concat(PathUtilsEx::SavedDir(), "WebLevelInfo_", mode.name), std::string(mode.titleKey));
    if (!mode.sceneHead.empty())
        SaveFile::Claim(Concat(PathUtilsEx::MapDir(), '/', mode.sceneHead), std::string(mode.titleKey));
}

} // namespace vistrel
