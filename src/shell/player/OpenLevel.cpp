#include "shell/player/OpenLevel.h"

#include "core/config/LevelMode.h"
#include "shell/player/TaskHelper.h"

namespace vistrel {

void OpenLevel(const LevelMode& mode, std::string_view assetName) {
    const LevelSave save = mode.SaveOf(assetName);
    if (!save.info)
        return;
    const bool wasOpen = std::exchange(save.info->unlockLevel, true);
    if (!wasOpen && mode.unlockTask != 0)
        TaskHelper::UpdateTaskProcess(mode.unlockTask);
    save.write();
}

} // namespace vistrel
