#pragma once

#include "modes/scenes/format/Kinds.h"

namespace vistrel::scenes {

// Where the users of the engine read or run the same scripts differently. What they do with a find, a sound or a hint
// is not here, but in their SceneHost.
struct Dialect {
    // Of these kinds only the number is read, and nothing comes of it.
    KindSet<ActionType> unknownEvents;
    KindSet<ResultType> unknownResults{ResultType::ShakeItemAnim, ResultType::Immovable};
    KindSet<AnimType> unknownAnimations{AnimType::Spine};
    // Read and written, but without effect.
    KindSet<ResultType> idleResults;

    bool hasGoalFlags = true;  // "isOperateTarget", "unkownGoalItem" and "isTrueGoal" are read
    bool hasQuestions = false; // goals have "belongTo" and "showAsImg"
    bool hasDragLimits = true; // a drag may have a direction, a follower and bounds
    bool firesCreate = true;   // as each trigger is loaded
    bool cullsOffScreen = false;
    bool savesPages = false;       // of a level of one page, too
    bool callsHiddenClips = false; // a volume key or a watched video reaches them too
    bool clicksAfterFind = false;  // an open goal's Click event counts the tap that finds it, and none that does not
    bool findsOnRelease = false;   // an open goal is found by any release that began on it, not only by a tap
    bool spreadsAtOnce = false;    // two fingers have slid apart as soon as both move outward, however little
    bool opensForSensors = false; // a clip takes taps when a click replaces one of its sensors, whatever its level says
    bool boundsTurnsAboutZ = false; // of themselves; elsewhere only those that come with a turn about x
    bool framesOutliveKill = false; // a killed frame animation goes on through its frames
    bool followsLastFinger = true;  // a dragged clip goes to the finger that came down last, and not to the first
    bool scrollsForDrags = true;    // a drag that moves the scene scrolls it at the edge
    bool savesBareClips = false;    // also those without a script, but neither the scroll position nor what has left
    float liftedScale = 0;          // of a dragged clip, which keeps it when it is let go; 0 leaves its scale alone
};

namespace dialects {

// What needs rooms, a scrolling canvas, a tutorial mask or eyelids.
inline constexpr KindSet<ResultType> stageResults{ResultType::ChangeRoom,      ResultType::TheScrollActive,
                                                  ResultType::FocusWithScroll, ResultType::Tutorial,
                                                  ResultType::TutorialRecover, ResultType::Blink};

inline constexpr Dialect decode{};
inline constexpr Dialect fixGame{
    .idleResults = stageResults, .firesCreate = false, .savesPages = true, .callsHiddenClips = true};
inline constexpr Dialect bigMap{.unknownAnimations = {},
                                .idleResults = stageResults,
                                .hasGoalFlags = false,
                                .firesCreate = false,
                                .cullsOffScreen = true};
inline constexpr Dialect detective{.unknownEvents = {ActionType::DrawLine},
                                   .unknownResults = {},
                                   .unknownAnimations = {AnimType::Armature},
                                   .idleResults =
                                       stageResults.With({ResultType::MobileVibration, ResultType::IncentiveVideo,
                                                          ResultType::InvokeAction, ResultType::TargetComplete}),
                                   .hasQuestions = true,
                                   .hasDragLimits = false,
                                   .clicksAfterFind = true,
                                   .findsOnRelease = true,
                                   .spreadsAtOnce = true,
                                   .opensForSensors = true,
                                   .boundsTurnsAboutZ = true,
                                   .framesOutliveKill = true,
                                   .followsLastFinger = false,
                                   .scrollsForDrags = false,
                                   .savesBareClips = true,
                                   .liftedScale = 1.5f};
inline constexpr Dialect authoring{.firesCreate = false};

} // namespace dialects

} // namespace vistrel::scenes
