#pragma once

#include "core/base/KeyValueUtils.h"
#include "modes/maps/search/SearchCommands.h"
#include "modes/maps/shell/MapRects.h"
#include "support/Reports.h"
#include "support/StartedGameTest.h"

namespace vistrel::maps {

// In the list of a mode, past its guide.
template <class Module, SubGameType type> class SearchTest : public StartedGameTest {
protected:
    void SetUp() override {
        for (const char* key : {"decodeEnterTutorial", "AIPinch", "AITouch", "BWPinch", "BWTouch"})
            KeyValueUtils::SetInt(key, 1);
        StartedGameTest::SetUp();
        OpenList();
    }

    static void OpenList() { OpenMapList(type); }
    static Module& Mode() { return Module::I(); }
    void AwaitMap() {
        ASSERT_TRUE(RunUntil([] { return Mode().IsReady(); }));
    }
    void FindSome(int count) { FindTargets(*this, Mode(), count); }
    void FindAll() { FindSome(Mode().TotalCount()); }

    static void SetMagnifiers(int count) {
        BigMapMiddlewareUtil::ChangeGlassNum(count - BigMapMiddlewareUtil::GetGlassNum());
    }
    int CountReports(std::string_view event) const { return std::ssize(ReportsNamed(host, event)); }
};

} // namespace vistrel::maps
