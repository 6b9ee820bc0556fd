#pragma once

#include "engine/ui/Button.h"

namespace vistrel::trials {

// Each is the template "Developer/NAME".
constexpr const char* testScenes[] = {"Downloads", "RaceBundles", "Effects", "Tiles",
                                      "Services",  "Experiments", "CaseList"};

// Fills the screen, in place of any other test scene.
Node& OpenTestScene(std::string_view name);
void RegisterTestScenes();

// The components of the scenes, by their source files.
void RegisterDownloadTools();
void RegisterEffectButtons();
void RegisterTilePuzzle();
void RegisterServiceTests();
void RegisterExperiments();

// The base of the scenes' components.
class Trial : public Component {
protected:
    void OnClick(std::string_view field, Action action) { Field<Button>(field)->onClick.Add(this, std::move(action)); }
};

} // namespace vistrel::trials
