#pragma once

namespace vistrel {

// How much a scanner reveals.
struct ScanHelper {
    // 1 for more than ten open targets, 2 for five to ten, 3 for fewer.
    static int GetScanType(int openTargets);
    // How many targets this scan reveals. It is counted as made.
    static int GetScanGoalNum(int type);
};

} // namespace vistrel
