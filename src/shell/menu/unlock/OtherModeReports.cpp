// What UnlockModeUtils reports about the buttons that lead into the sub-games.

#include "core/base/KeyValueUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Strings.h"
#include "shell/menu/unlock/UnlockModeUtils.h"

namespace vistrel {
namespace {

struct Names {
    std::string_view type;
    std::string_view report; // empty: it has none
};

// By SubGameType.
constexpr Names names[] = {
    {"FindLarge", "go_findlarge"}, {"MiniMap"}, {"BlackWhite", "go_findcat"}, {"AI", "go_ai"}, {"AI_Replay"},
    {"Detective", "go_detective"}};

const Names& NamesOf(SubGameType gameType) {
    return names[static_cast<int>(gameType)];
}

std::string StateKey(SubGameType gameType) {
    return Concat("CheckOtherModeReportSaveKey", NamesOf(gameType).type);
}

std::string CountKey(SubGameType gameType) {
    return Concat("CheckBigMapBtnSaveKey", NamesOf(gameType).type);
}

} // namespace

// The first show is the panel that the prompt led to; a second one is the game itself.
void UnlockModeUtils::CheckOtherModeBtnReport(bool show, SubGameType gameType) {
    int count = KeyValueUtils::GetInt(CountKey(gameType));
    if (GetOtherModeBtnReport(gameType) != reportCounting || (count == 0 && !show))
        return;
    count += show ? 1 : -1;
    KeyValueUtils::SetInt(CountKey(gameType), count);
    if (count == 1)
        return;
    if (const std::string_view report = NamesOf(gameType).report; !report.empty())
        PlReportHelper::BtnClickReport(Concat(report, count > 1 ? "_play" : "_other"));
    ChangeOtherModeBtnReport(reportDone, gameType);
}

int UnlockModeUtils::GetOtherModeBtnReport(SubGameType gameType) {
    return KeyValueUtils::GetInt(StateKey(gameType));
}

void UnlockModeUtils::ChangeOtherModeBtnReport(int state, SubGameType gameType) {
    KeyValueUtils::SetInt(StateKey(gameType), state);
}

// Spares: nothing in the game calls these.
void UnlockModeUtils::ClearModeBtnReport(SubGameType gameType) {
    KeyValueUtils::SetInt(StateKey(gameType), 0);
    KeyValueUtils::SetInt(CountKey(gameType), 0);
}

} // namespace vistrel
