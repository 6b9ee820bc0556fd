#pragma once

#include <string>
#include <vector>

namespace vistrel {

// What a task counts. The text "TaskTargetType_" + number describes it.
struct TaskTarget {
    enum : int {
        DecodeChapterStars = 1,
        DecodeChapterNewGoal = 2,
        DecodeChapterFind = 3,
        DecodeLevel = 4,
        FindHidePassed = 5,
        FindHideOpened = 6,
        FloorOpen = 7,
        Exhibits = 8,
        CoinsEarned = 9,
        CoinsSpent = 10,
        FloorStands = 11,
        FloorStandLevel = 12,
        FindHideThreeStars = 13,
        RaceWon = 14,
        EndlessRecord = 15,
        Pets = 16,
        DifferentThreeStars = 17,
        FindObjThreeStars = 18,
        TotalStars = 19,
        Videos = 20,
        MuseumLevelUps = 21,
        CheckInTotal = 22,
        CheckIn = 23,
        DecodePassed = 24,
        TargetFound = 25,
        StarsGained = 26,
        CurioShown = 27,
        GlassUsed = 28,
        DifferentPassed = 29,
        LimitTimePassed = 30,
        DecodeThreeStars = 31,
    };
};

// A row of the task tables.
struct TaskConfig {
    int taskId = 0;
    int taskTargetType = 0;
    std::string logicValue;                           // the arguments of the target, between commas
    std::string showValue;                            // the amount to reach, in digits
    std::vector<std::vector<std::string>> taskReward; // pairs of prop id and amount
    int skipPanel = 0;                                // where its "go" button leads
};

// The tasks of one group that are on view together.
struct TaskList {
    static constexpr int dailyGroupType = 3;
    static constexpr int achievementGroupType = 4;

    int TaskGroupID = 0;
    int TaskGroupType = 0;
    int TaskListID = 0;
    std::vector<TaskConfig> TaskConfigs;
};

} // namespace vistrel
