#pragma once

// The records of a trigger script that the sentences of a scene are made of.

#include "scenes/Scene.h"

namespace vistrel::tools {

using Results = Json::Array;

inline void Append(Json::Array& list, const Json::Array& more) {
    list.insert(list.end(), more.begin(), more.end());
}

// Numbered as in a level's description.
namespace script {

enum Event {
    Always = 0,
    WaitTime = 1,
    Click = 2,
    BeginDrag = 6,
    EndDrag = 8,
    GoalFound = 9,
    Hide = 10,
    Show = 11,
    Flow = 20
};
enum Comparison { Less, Greater, Equal, AtMost, AtLeast, Unequal };
enum Operation { Subtract, Add, Set };
enum Playback { Play, Stop, Pause, Resume, Kill };
enum Placing { Position = 5, Scale = 6, Rotation = 7 };

Json EventOf(Event kind);
Json ShowAndHide(const std::vector<SceneClip*>& shown, const std::vector<SceneClip*>& hidden);
Json ChangeValue(const SceneClip& clip, Operation operation, int value);
Json Animate(const SceneClip& clip, int animation, Playback playback = Play);
Json Place(const SceneClip& clip, Placing what, Json value, bool adds = false);
Json Paint(const SceneClip& clip, const std::string& colour);
// A step below 1 means the next one.
Json ChangeStep(const SceneClip& clip, int step);
Json ValueTest(const SceneClip& clip, Comparison comparison, int value);

Json Vector(Point point, double z = 0);
Json Ids(const std::vector<SceneClip*>& clips);
// White, so opaque.
std::string Opacity(double opacity);

} // namespace script

} // namespace vistrel::tools
