#include "app/devtools/trials/TestScenes.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Canvas.h"

namespace vistrel::trials {
namespace {

constexpr const char* screenName = "TestScene";
constexpr int aboveTheGame = 90'000;

void CloseTestScene() {
    if (Node* screen = Scene::Root().Find(screenName))
        screen->Destroy();
}

} // namespace

Node& OpenTestScene(std::string_view name) {
    CloseTestScene();
    Node& scene = Templates::I().Instantiate(Concat("UIPrefab/Developer/", name),
                                             Canvas::Create(screenName, aboveTheGame).GetNode());
    scene.Field<Button>("m_CloseBtn")->onClick.Add(scene, CloseTestScene);
    return scene;
}

void RegisterTestScenes() {
    RegisterDownloadTools();
    RegisterEffectButtons();
    RegisterTilePuzzle();
    RegisterServiceTests();
    RegisterExperiments();
}

} // namespace vistrel::trials
