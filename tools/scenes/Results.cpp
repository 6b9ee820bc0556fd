/*
 * Builds the Json records of a script. Those that have a kind go through Record, which writes the
 * kind first and then the other members. Clips are referred to by the id they have at the time of
 * the call, so they must be numbered before.
 */
#include "scenes/Results.h"

#include <cstdio>

namespace vistrel::tools::script {

// The kind is written as its name if it has one, as a gesture does, and otherwise as its number.
Json Record(Kind kind, const Json::Members& rest) {
    Json record = Json::Object({{kind.key, kind.name ? Json(kind.name) : Json(kind.number)}});
    for (const auto& [key, value] : rest)
        record.Set(key, value);
    return record;
}

// Reads back the number that Record stored for an ActionType. It is for events only, since results
// and conditions keep theirs under other keys.
ActionType KindOf(const Json& event) {
    return static_cast<ActionType>(event["triggerType"].AsInt());
}

Json ShowAndHide(const std::vector<SceneClip*>& shown, const std::vector<SceneClip*>& hidden) {
    return Record(ResultType::ChangeSprite, {{"showItems", Ids(shown)}, {"hideItems", Ids(hidden)}});
}

Json ChangeValue(const SceneClip& clip, OperationType operation, int value) {
    return Record(ResultType::ChangeState,
                  {{"stateItem", clip.id}, {"opeType", static_cast<int>(operation)}, {"stateValue", value}});
}

Json Animate(const SceneClip& clip, int animation, AnimationOperationType playback) {
    return Record(ResultType::Animation,
                  {{"animItem", clip.id}, {"animOpeType", static_cast<int>(playback)}, {"animID", animation}});
}

Json Place(const SceneClip& clip, ResultType what, Json value, bool adds) {
    return Record(what, {{"tsfItemID", clip.id}, {"increment", adds}, {"endValue", std::move(value)}});
}

Json Paint(const SceneClip& clip, const std::string& colour) {
    return Record(ResultType::ChangeColor, {{"colorTargetGo", clip.id}, {"targetColor", colour}});
}

Json ChangeStep(const SceneClip& clip, int step) {
    return Record(ResultType::ChangeLogicID, {{"logicItemID", clip.id}, {"logicid", step}});
}

// Made without Record, so it carries no kind.
Json ValueTest(const SceneClip& clip, CompareType comparison, int value) {
    return Json::Object({{"targetID", clip.id}, {"compareType", static_cast<int>(comparison)}, {"stateValue", value}});
}

Json Vector(Point point, double z) {
    return Json::Array{point.x, point.y, z};
}

// Starts from an Array, so that no clips give an empty list and not null.
Json Ids(const std::vector<SceneClip*>& clips) {
    Json::Array ids;
    for (const SceneClip* clip : clips)
        ids.emplace_back(clip->id);
    return ids;
}

// The clamp keeps the number between 0 and 255 and so within two digits: 0.2 becomes 51, which
// gives "#FFFFFF33".
std::string Opacity(double opacity) {
    char text[16];
    std::snprintf(text, sizeof text, "#FFFFFF%02X", Round(std::clamp(opacity, 0.0, 1.0) * 255));
    return text;
}

} // namespace vistrel::tools::script
