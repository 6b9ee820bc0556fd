#include "StartedBench.h"

#include "core/base/SystemDefine.h"
#include "engine/data/SaveStore.h"
#include "shell/menu/MenuGuides.h"

namespace vistrel {

StartedBench::StartedBench(std::optional<Vec2> windowSize) : BenchApp(windowSize) {
    SaveStore::I().waitsForDisk = false;
    SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
    app->Start();
    Wait(1.5);
}

} // namespace vistrel
