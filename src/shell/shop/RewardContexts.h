#pragma once

#include "core/base/PropConfig.h"
#include "engine/draw/Sprite.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/windows/WindowData.h"

#include <deque>

namespace vistrel {

struct AcquireHeadContextData : BaseWindowContextData {
    SpritePtr sprite;
};

// The count of a fragment before and after a reward.
struct TaskFragment {
    PropConfig TargetProp;
    int LastCount = 0;
    int CurrentCount = 0;
};

struct AcquireTaskFragmentContextData : BaseWindowContextData {
    std::vector<TaskFragment> TaskFragments;
    Action OnCloseCallback;
};

struct AcquireLevelPieceContextData : BaseWindowContextData {
    std::deque<PropConfig> PropConfigs;
    Action OnCloseCallback;
};

struct MuseumTaskWindowContextData : BaseWindowContextData {
    std::optional<MuseumTaskContext> data; // without it, the current task is shown
};

} // namespace vistrel
