#include "core/config/LevelMode.h"

namespace vistrel {

LevelSave LevelMode::SaveOf(std::string_view assetName) const {
    ModeProgress& saved = progress();
    return {saved.FindInfo(assetName), [&saved] { saved.Write(); }, [this] { unlockNextLevel(false); }};
}

} // namespace vistrel
