#pragma once

// The records of a trigger script that the sentences of a scene are made of.

#include "scenes/Scene.h"

namespace vistrel::tools {

using Results = Json::Array;

inline void Append(Json::Array& list, const Json::Array& more) {
    list.insert(list.end(), more.begin(), more.end());
}

namespace script {

using namespace scenes;
using enum CompareType;
using enum OperationType;
using enum AnimationOperationType;

// What a record is, which always stands first in it.
struct Kind {
    constexpr Kind(ActionType type) : key("triggerType"), number(static_cast<int>(type)) {}
    constexpr Kind(ResultType type) : key("resultType"), number(static_cast<int>(type)) {}
    constexpr Kind(ConditionType type) : key("cdtType"), number(static_cast<int>(type)) {}
    constexpr Kind(const char* gesture) : key("gesture"), name(gesture) {} // of a solution

    const char* key;
    int number = 0;
    const char* name = nullptr;
};

Json Record(Kind kind, const Json::Members& rest = {});
ActionType KindOf(const Json& event);
Json ShowAndHide(const std::vector<SceneClip*>& shown, const std::vector<SceneClip*>& hidden);
Json ChangeValue(const SceneClip& clip, OperationType operation, int value);
Json Animate(const SceneClip& clip, int animation, AnimationOperationType playback = Play);
// Changes its position, scale or rotation.
Json Place(const SceneClip& clip, ResultType what, Json value, bool adds = false);
Json Paint(const SceneClip& clip, const std::string& colour);
// A step below 1 means the next one.
Json ChangeStep(const SceneClip& clip, int step);
Json ValueTest(const SceneClip& clip, CompareType comparison, int value);

Json Vector(Point point, double z = 0);
Json Ids(const std::vector<SceneClip*>& clips);
// White, so opaque.
std::string Opacity(double opacity);

} // namespace script

} // namespace vistrel::tools
