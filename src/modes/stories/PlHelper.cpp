#include "modes/stories/PlHelper.h"

#include "core/config/ConfigurationManager.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"

namespace vistrel::stories {
namespace {

void Report(std::string_view event, Json::Members parameters) {
    BigMapMiddlewareUtil::TrackEvent(EventEndPoint::PL, event, std::move(parameters));
}

std::string StepID(const Story& story, int position) {
    return Format("detective_Level_{0}_{1}_{2}", story.chapterID, story.levelID, position + 1);
}

} // namespace

void PlHelper::TulReport(std::string_view key) {
    Report("guide", {{"guide_evt_key", std::string(key)}});
}

void PlHelper::LvStart(const Story& story, int position) {
    Report("progre_start", {{"step_id", StepID(story, position)}});
}

void PlHelper::LvCompleted(std::string_view flags, int seconds, const Story& story, int position) {
    Report("progre_completed", {{"flags", std::string(flags)},
                                {"time_cost", seconds},
                                {"step_id", StepID(story, position)},
                                {"stars", ConfigurationManager::I().GetStarCount()}});
}

void PlHelper::LvExit(const Story& story, int position, int seconds) {
    Report("progre_exit", {{"time_cost", seconds}, {"step_id", StepID(story, position)}});
}

void PlHelper::ProgreSkip(const Story& story, int position) {
    Report("progre_skip", {{"step_id", StepID(story, position)}});
}

// Spares: nothing in the game calls these.
void PlHelper::BtnClickReport(std::string_view key) {
    Report("button_click", {{"button_id", std::string(key)}});
}

} // namespace vistrel::stories
