#include "app/CommandLine.h"
#include "app/devtools/ContentCheck.h"
#include "app/devtools/ErrorLog.h"
#include "app/devtools/GameScript.h"
#include "engine/data/Settings.h"
#include "host/DeskLink.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"

#include <cstdio>

namespace vistrel {
namespace {

// Long enough for a window to slide in and for previews to load.
constexpr double settlingSeconds = 2;

int ReportContent() {
    const std::vector<std::string> problems = CheckContent();
    for (const std::string& problem : problems)
        std::puts(problem.c_str());
    std::puts(problems.empty() ? "The content is sound." : Concat("Problems: ", problems.size()).c_str());
    return problems.empty() ? 0 : 1;
}

int Run(const CommandLine& line) {
    if (line.help)
        return std::fputs(std::string(CommandLine::usage).c_str(), stdout) < 0;
    if (line.verbose)
        Log::SetConsole(Log::Console::Everything);

    if (line.checkContent) {
        const App app(line.app);
        return ReportContent();
    }
    // An unattended run fails on a logged error. A player's would only pile them up.
    const bool unattended = !line.script.empty() || !line.shot.empty();
    std::optional<ErrorLog> errors;
    if (unattended)
        errors.emplace();

    // Whoever asks for one thing wants nothing else over it.
    const bool opensSomething =
        !line.script.empty() || !line.window.empty() || !line.level.empty() || !line.tool.empty();
    std::optional<App> app;
    const auto start = [&](const std::string& hostScript) {
        AppOptions options = line.app;
        if (!hostScript.empty())
            options.hostScript = hostScript;
        app.emplace(options);
        // The host decides whether the game logs more than its errors.
        if (line.verbose || line.developer)
            DeskLink::I().AddScript(R"({"on": {"1070": {"return": true, "state": 1}}})", "the debug log");
        if (!line.cloud.empty())
            for (const char* setting : {"cloud.storage", "account.url", "giftCodes.url"})
                Settings::I().Override(setting, line.cloud);
        if (line.developer)
            Settings::I().Override("developer.tools", true);
        if (unattended)
            Settings::I().Override("host.ntpServer", "");
        if (opensSomething)
            Settings::I().Override("popups.unasked", false);
        app->Start();
    };
    start({});

    GameScript script(line.shotFolder, start);
    if (opensSomething)
        script.WaitForStart();
    if (!line.language.empty())
        script.Run({"language", line.language});
    if (!line.window.empty()) {
        // A new player's first guide would cover the window.
        script.Run({"set", "preference:decodeEnterTutorial", "1"});
        script.Run({"window", line.window});
    }
    if (!line.level.empty())
        script.Run({"level", line.levelMode, line.level});
    if (!line.tool.empty())
        script.Run({"author", line.tool, line.toolLevel});
    if (!line.script.empty())
        script.PlayFile(line.script);
    if (!line.shot.empty()) {
        script.pilot.Wait(settlingSeconds);
        Pilot::Shot(line.shot);
    }
    if (!unattended)
        app->engine.Run();
    BigMapMiddlewareUtil::OnExitApp();
    if (unattended && !errors->lines.empty())
        throw std::runtime_error("errors were logged on the way");
    return 0;
}

} // namespace
} // namespace vistrel

int main(int argc, char** argv) {
    try {
        return vistrel::Run(vistrel::CommandLine::Parse(std::vector<std::string>(argv + 1, argv + argc)));
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "vistrel: %s\n", failure.what());
        return 1;
    }
}
