#include "scenes/Results.h"

#include <cstdio>

namespace vistrel::tools::script {

Json EventOf(Event kind) {
    return Json::Object({{"triggerType", static_cast<int>(kind)}});
}

Json ShowAndHide(const std::vector<SceneClip*>& shown, const std::vector<SceneClip*>& hidden) {
    return Json::Object({{"resultType", 1}, {"showItems", Ids(shown)}, {"hideItems", Ids(hidden)}});
}

Json ChangeValue(const SceneClip& clip, Operation operation, int value) {
    return Json::Object(
        {{"resultType", 2}, {"stateItem", clip.id}, {"opeType", static_cast<int>(operation)}, {"stateValue", value}});
}

Json Animate(const SceneClip& clip, int animation, Playback playback) {
    return Json::Object(
        {{"resultType", 0}, {"animItem", clip.id}, {"animOpeType", static_cast<int>(playback)}, {"animID", animation}});
}

Json Place(const SceneClip& clip, Placing what, Json value, bool adds) {
    return Json::Object({{"resultType", static_cast<int>(what)},
                         {"tsfItemID", clip.id},
                         {"increment", adds},
                         {"endValue", std::move(value)}});
}

Json Paint(const SceneClip& clip, const std::string& colour) {
    return Json::Object({{"resultType", 3}, {"colorTargetGo", clip.id}, {"targetColor", colour}});
}

Json ChangeStep(const SceneClip& clip, int step) {
    return Json::Object({{"resultType", 27}, {"logicItemID", clip.id}, {"logicid", step}});
}

Json ValueTest(const SceneClip& clip, Comparison comparison, int value) {
    return Json::Object({{"targetID", clip.id}, {"compareType", static_cast<int>(comparison)}, {"stateValue", value}});
}

Json Vector(Point point, double z) {
    return Json::Array{point.x, point.y, z};
}

Json Ids(const std::vector<SceneClip*>& clips) {
    Json::Array ids;
    for (const SceneClip* clip : clips)
        ids.emplace_back(clip->id);
    return ids;
}

std::string Opacity(double opacity) {
    char text[16];
    std::snprintf(text, sizeof text, "#FFFFFF%02X", Round(std::clamp(opacity, 0.0, 1.0) * 255));
    return text;
}

} // namespace vistrel::tools::script
