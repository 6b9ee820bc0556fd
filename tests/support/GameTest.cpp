/*
 * Builds a headless app on a temporary folder and ties the log to the test's result. The
 * constructor makes the folder, starts listening to the log and ends in Restart, which replaces
 * app and clock. Hear counts the errors that match an announced text and fails the test for the
 * others. The destructor checks that no announced error stayed away.
 */
#include "support/GameTest.h"

#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "engine/scene/Templates.h"

namespace vistrel {
namespace {

std::string MakeTemporaryFolder() {
    std::string path = testing::TempDir() + "vistrel-test-XXXXXX";
    return mkdtemp(path.data()) ? path : throw std::runtime_error("cannot make " + path);
}

} // namespace

GameTest::GameTest() : dataFolder(MakeTemporaryFolder()) {
    options.engine = {.dataFolder = dataFolder, .seed = 1, .headless = true};
    Log::SetConsole(std::getenv("VISTREL_LOG") ? Log::Console::Everything : Log::Console::Off);
    Log::Listen(listening, [this](const LogEntry& entry) { Hear(entry); });
    Restart();
}

GameTest::~GameTest() {
    // The app goes while its folder still exists, and errors logged on its way out still count
    // below.
    app.reset();
    files::Remove(dataFolder);
    for (const auto& [part, count] : expectedErrors)
        EXPECT_GT(count, 0) << "No error was logged with \"" << part << '"';
}

void GameTest::Restart() {
    auto newClock = std::make_unique<ManualClock>();
    // On the first call there is no earlier clock, so the new one keeps its own start.
    const int64_t date = clock ? clock->UtcMillis() : 0;
    app.reset();
    app = std::make_unique<App>(options);
    Settings::I().Override("host.ntpServer", "");
    Settings::I().Override("popups.unasked", unaskedPopups);
    if (options.hostScript.empty())
        host.Script(R"({"notices": "accept", "parameters": {"AdPolicy_OnlinePara": ""}})"); // the table's own pacing
    if (clock)
        newClock->SetUtcMillis(date);
    clock = &Clock::Replace(std::move(newClock));
}

void GameTest::ExpectError(std::string part) {
    // Announcing the same text twice leaves its count as it is.
    expectedErrors.emplace(std::move(part), 0);
}

void GameTest::Hear(const LogEntry& entry) {
    if (entry.type == LogType::Info || entry.type == LogType::Warning)
        return;
    const std::string line = entry.place.empty() ? entry.text : Concat(entry.text, " (in ", entry.place, ")");
    bool announced = false;
    // The loop goes on after a match, since one line may satisfy several announced texts.
    for (auto& [part, count] : expectedErrors)
        if (line.find(part) != line.npos) {
            announced = true;
            ++count;
        }
    EXPECT_TRUE(announced) << "Logged error: " << line;
}

Node& GameTest::Make(std::string_view templateText, Node& parent) {
    return Templates::I().Parse(templateText, "Test")->Clone(parent);
}

} // namespace vistrel
