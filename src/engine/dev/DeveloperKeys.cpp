#include "engine/dev/DeveloperKeys.h"

#include "engine/base/Time.h"
#include "engine/base/Workers.h"
#include "engine/data/Files.h"
#include "engine/dev/Overlays.h"
#include "engine/input/Input.h"
#include "engine/io/Resources.h"
#include "engine/ui/Canvas.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace vistrel {
namespace {

constexpr int overlayOrder = 1'000'000;
constexpr float slowestTime = 1 / 16.f;
constexpr float fastestTime = 16;

template <class Overlay> void ToggleOverlay(Ref<Node>& node, std::string name) {
    if (node) {
        node->Destroy();
        return;
    }
    node = Canvas::Create(std::move(name), overlayOrder).GetNode();
    node->Add<Overlay>();
}

void ScaleTime(float factor) {
    Time::SetScale(std::clamp(Time::Scale() * factor, slowestTime, fastestTime));
    Log::Info("time runs at x", Time::Scale());
}

// True also where there is nothing to build with, as in a shipped game.
bool RunBuilder(std::string builder, std::string sources, std::string output) {
    if (!files::Exists(builder) || !files::IsFolder(sources))
        return true;
    char* const arguments[] = {builder.data(), sources.data(), output.data(), nullptr};
    pid_t process = 0;
    int status = 0;
    return posix_spawn(&process, builder.c_str(), nullptr, nullptr, arguments, environ) == 0 &&
           waitpid(process, &status, 0) == process && status == 0;
}

} // namespace

void DeveloperKeys::Step() {
    const Input& input = Input::I();
    if (input.WasKeyPressed(Key::F1))
        ToggleOverlay<FrameStatistics>(statistics, "FrameStatistics");
    if (input.WasKeyPressed(Key::F2))
        ToggleOverlay<Inspector>(inspector, "Inspector");
    if (input.WasKeyPressed(Key::F3))
        ScaleTime(0.5f);
    if (input.WasKeyPressed(Key::F4))
        ScaleTime(2);
    if (input.WasKeyPressed(Key::F5))
        BuildAndReload();
}

void DeveloperKeys::BuildAndReload() {
    if (std::exchange(building, true))
        return;
    const auto build = [program = Folders::I().program, output = Folders::I().content] {
        return RunBuilder(program + "/vistrel-content", output + "/../../content", output);
    };
    Workers::I().Run(life, build, [this](bool built) {
        building = false;
        if (!built)
            Log::Warning("what could not be built stays as it was; the builder has named its faults");
        Resources::I().Reload();
        onContentReloaded.Emit();
    });
}

} // namespace vistrel
