/*
 * Runs a debug window that F6 builds on first use and then hides or shows, if AllowDebugging is
 * set. While the window is visible, Update counts frames and once per interval closes a sample,
 * which gives the frame rate and processor use, and then refreshes the facts. The large view shows
 * either the log or the facts of the page in debugType, and the small one is for keeping an eye on
 * the rate. The history listens from Wake on, so it can hold entries from before the window was
 * built.
 */
#include "app/devtools/PerformanceSystem.h"

#include "engine/Engine.h"
#include "engine/base/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel {
namespace {

constexpr double updateInterval = 1;
constexpr Color otherPageColor{0.5f, 0.5f, 0.5f, 1};

// By DebugType.
constexpr std::string_view pageNames[] = {"Console", "Memory", "System", "Screen", "Quality", "Environment"};
// By Quality.
constexpr std::string_view qualityNames[] = {"Low", "Standard", "High"};
constexpr int highestQuality = std::size(qualityNames) - 1;

void ChangeQuality(int by) {
    Quality& quality = Engine::I().quality;
    quality = static_cast<Quality>(std::clamp(static_cast<int>(quality) + by, 0, highestQuality));
}

// Of a window that hangs by its top left corner.
void PlaceOnScreen(Node& window, Vec2 position) {
    // Positions run right and down from the parent's top left corner, so y is negative. A window
    // of 200 by 100 in a parent of 1000 by 600 has room for 800 by 500, and (900, -550) becomes
    // (800, -500). If the window is larger than its parent, the room is negative and the outer max
    // and min keep the top left corner at 0.
    const Vec2 room = window.Parent()->Size() - window.Size();
    window.SetPosition({std::max(0.f, std::min(position.x, room.x)), std::min(0.f, std::max(position.y, -room.y))});
}

class TitleStrip : public Component, public DragHandler {
public:
    explicit TitleStrip(Node& window) : window(window) {}

    void OnDrag(const PointerEvent& event) override {
        // The move comes in world units, and the division turns it into the units that positions
        // use.
        PlaceOnScreen(window, window.Position() + event.worldDelta / Screen::worldPerUnit);
    }

private:
    Node& window; // above this
};

} // namespace

void PerformanceSystem::Wake() {
    ZuSingleton::Wake();
    Log::Listen(this, [this](const LogEntry& entry) {
        if (AllowDebugging)
            history.Add(entry);
    });
}

void PerformanceSystem::Update() {
    if (AllowDebugging && Input::I().WasKeyPressed(Key::F6)) {
        if (window)
            window->SetActive(!window->IsActiveSelf());
        else
            Build();
        // Processor time spent while the window was hidden must not be charged to one short
        // sample. Counting from 0 usually makes the next percentage far too big, and FinishSample
        // then leaves it out.
        busySecondsBefore = 0;
        return BeginSample();
    }
    if (!window || !window->IsActiveSelf())
        return;

    ++frameNumber;
    if (Clock::I().SteadySeconds() - sampleBegin >= updateInterval) {
        FinishSample();
        BeginSample();
        ShowFacts();
    }
    // Runs every frame, not once a sample, so that a new error colours both views at once.
    for (Label* label : m_fpsLabels) {
        label->SetText(Concat("FPS:", fps));
        label->color = history.AlarmColor();
    }
}

void PerformanceSystem::BeginSample() {
    frameNumber = 0;
    sampleBegin = Clock::I().SteadySeconds();
}

void PerformanceSystem::FinishSample() {
    const double seconds = Clock::I().SteadySeconds() - sampleBegin;
    // Divides by the time that really passed, which is at least the interval: 61 frames in 1.02
    // seconds give 59.
    fps = static_cast<int>(frameNumber / seconds);

    const int cores = std::max(1, machine::ProcessorCount() / 2); // two threads share one
    const double busySeconds = machine::BusySeconds();
    // Going from 12 to 14 busy seconds within one second on 8 cores is 25%. The exchange stores
    // the new reading for the next sample even when this percentage is dropped and the old text
    // stays.
    const double percent = 100 * (busySeconds - std::exchange(busySecondsBefore, busySeconds)) / seconds / cores;
    // The first sample holds all since the machine has started.
    if (percent >= 0 && percent <= 100)
        currentCPUUse = Format("{0:F1}% CPU", percent);
}

void PerformanceSystem::Build() {
    window = Templates::I().Instantiate("UIPrefab/Overlay/PerformanceSystem", GetNode()).Child("Window");
    for (const std::string size : {"Small", "Large"}) {
        Node& view = *window->Child(size);
        view.Child("Title")->Add<TitleStrip>(*window);
        // A click on the rate in the small view opens the large one, and in the large view goes
        // back.
        view.Child<Button>("Fps")->onClick.Add(this, [this, size] { Expand(size == "Small"); });
        m_fpsLabels.push_back(view.Child<Label>("Fps/Text"));
    }
    for (size_t page = 0; page < std::size(pageNames); ++page)
        window->Child<Button>(Concat("Large/Tabs/", pageNames[page]))->onClick.Add(this, [this, page] {
            ShowPage(static_cast<DebugType>(page));
        });
    window->Child("Large/Log")->Add<LogConsole>(history);
    BindActions();
    ShowPage(debugType);
    Expand(false);
}

void PerformanceSystem::BindActions() {
    const std::pair<const char*, Action> actions[] = {
        {"Memory/Unload", GameCenterController::ForceClearUnUseAsset},
        {"Memory/Collect", GameCenterController::ForceGC},
        {"Screen/FullScreen",
         [] {
             if (!Engine::I().IsHeadless())
                 Display::I().ToggleFullScreen();
         }},
        {"Quality/Lower",
         [this] {
             ChangeQuality(-1);
             ShowFacts();
         }},
        {"Quality/Raise",
         [this] {
             ChangeQuality(1);
             ShowFacts();
         }},
        {"Environment/Quit", [] { Engine::I().Quit(); }},
    };
    for (const auto& [path, action] : actions)
        window->Child<Button>(Concat("Large/Facts/Actions/", path))->onClick.Add(this, action);
}

void PerformanceSystem::Expand(bool large) {
    window->Child("Small")->SetActive(!large);
    window->Child("Large")->SetActive(large);
    // The size must be set before PlaceOnScreen measures it, or a small window at the lower right
    // would grow past the edge.
    window->SetSize(window->Child(large ? "Large" : "Small")->Size());
    PlaceOnScreen(*window, window->Position());
}

void PerformanceSystem::ShowPage(DebugType page) {
    debugType = page;
    const std::string_view name = pageNames[static_cast<int>(page)];
    for (const auto& tab : window->Child("Large/Tabs")->Children())
        tab->Child<Label>("Text")->color = tab->name == name ? Color::White() : otherPageColor;
    for (const auto& actions : window->Child("Large/Facts/Actions")->Children())
        actions->SetActive(actions->name == name);
    window->Child("Large/Log")->SetActive(page == DebugType::Console);
    window->Child("Large/Facts")->SetActive(page != DebugType::Console);
    window->Child<Label>("Large/Facts/Caption")->SetText(Concat(name, " Information"));
    ShowFacts();
}

void PerformanceSystem::ShowFacts() {
    const machine::Facts facts = CurrentFacts();
    Node& rows = *window->Child("Large/Facts/Rows");
    // Rows are added when a page needs more and never removed; those left over are hidden below.
    // The first row is the pattern, so the template must hold at least one.
    while (rows.ChildCount() < std::ssize(facts))
        rows.ChildAt(0).Clone(rows);
    for (int i = 0; i < rows.ChildCount(); ++i) {
        Node& row = rows.ChildAt(i);
        row.SetActive(i < std::ssize(facts));
        if (row.IsActiveSelf()) {
            row.Child<Label>("Caption")->SetText(facts[i].caption);
            row.Child<Label>("Value")->SetText(facts[i].value);
        }
    }
}

machine::Facts PerformanceSystem::CurrentFacts() const {
    const Screen& screen = Screen::I();
    switch (debugType) {
    case DebugType::Memory: {
        machine::Facts facts = machine::MemoryFacts();
        facts.push_back({"Processor", currentCPUUse});
        return facts;
    }
    case DebugType::System:
        return machine::SystemFacts();
    case DebugType::Screen:
        return {{"DPI", Format("{0:F0}", screen.dpi)},
                {"Resolution", Concat(screen.pixelSize.x, " x ", screen.pixelSize.y)}};
    case DebugType::Quality: {
        const int level = static_cast<int>(Engine::I().quality);
        return {{"Level", Concat(qualityNames[level], level == 0 ? " [lowest]" : "",
                                 level == highestQuality ? " [highest]" : "")}};
    }
    case DebugType::Environment:
        return {{"Product", "Vistrel"},
                {"Version", GameCenterController::GameVersion},
                {"Engine", machine::EngineVersion()},
                {"Company", "The Vistrel authors"}};
    // The console page shows the log instead, and an empty list hides the rows.
    default:
        return {};
    }
}

} // namespace vistrel
