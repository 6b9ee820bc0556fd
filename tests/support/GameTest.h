#pragma once

#include "app/App.h"
#include "engine/base/Time.h"
#include "engine/scene/Scene.h"
#include "engine/script/Pilot.h"
#include "support/TestHost.h"

#include <gtest/gtest.h>

namespace vistrel {

// A headless game that has not been started: the built content, a data folder of its own, a manual clock and a fixed
// seed. The test is its pilot, and fails on every logged error that it did not announce.
class GameTest : public testing::Test, public Pilot {
public:
    GameTest();
    ~GameTest() override;

    // Drops the game and builds a new one on the same data folder, at the same date.
    void Restart();

    // At least one error with this in its text must be logged before the test ends.
    void ExpectError(std::string part);

    // Instantiates a template that is written in the test.
    Node& Make(std::string_view templateText, Node& parent = Scene::Root());

    const std::string dataFolder;
    AppOptions options;         // changes hold from the next Restart
    bool unaskedPopups = false; // the setting "popups.unasked", from the next Restart
    std::unique_ptr<App> app;
    ManualClock* clock = nullptr;
    TestHost host;

private:
    void Hear(const LogEntry& entry);

    std::map<std::string, int> expectedErrors;
    Object listening;
};

} // namespace vistrel
