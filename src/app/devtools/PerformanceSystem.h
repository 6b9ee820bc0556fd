#pragma once

#include "app/devtools/LogConsole.h"
#include "core/base/ZuSingleton.h"
#include "engine/dev/Machine.h"

namespace vistrel {

enum class DebugType { Console, Memory, System, Screen, Quality, Environment };

// The developers' overlay, which F6 shows and hides: a small window with the frame rate, which opens into the log and
// pages of facts. It hears the log from the start, and does nothing else until it is shown.
class PerformanceSystem : public ZuSingleton<PerformanceSystem> {
public:
    bool AllowDebugging = true;

    void Wake() override;
    void Update() override;

private:
    void Build();
    void BindActions();
    void Expand(bool large);
    void ShowPage(DebugType page);
    void ShowFacts();
    machine::Facts CurrentFacts() const;
    void BeginSample();
    void FinishSample();

    LogHistory history;
    Ref<Node> window;
    std::vector<Label*> m_fpsLabels;
    DebugType debugType = DebugType::Console;

    int frameNumber = 0;
    double sampleBegin = 0;
    double busySecondsBefore = 0;
    int fps = 0;
    std::string currentCPUUse;
};

} // namespace vistrel
