#include "shell/player/ScanHelper.h"

#include "core/base/Counts.h"

namespace vistrel {
namespace {

enum ScanType { Many = 1, Some = 2, Few = 3 };

} // namespace

int ScanHelper::GetScanType(int openTargets) {
    return openTargets > 10 ? Many : openTargets >= 5 ? Some : Few;
}

int ScanHelper::GetScanGoalNum(int type) {
    AddToCount("Scan_Used_Count", 1);
    return type == Many ? 3 : type == Some ? 2 : 1;
}

} // namespace vistrel
