#include "app/devtools/RegisterDeveloperTools.h"

#include "app/devtools/trials/TestScenes.h"
#include "core/base/StartUp.h"
#include "engine/data/Settings.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

class DebugKey : public Component {
public:
    void Update() override {
        if (Input::I().WasKeyPressed(Key::F8))
            UICenterMasterManager::I().ShowWindow(WindowID_Debug);
    }
};

} // namespace

constexpr WindowRow windows[] = {
    {WindowID_Test, "Test", ClassOf<class UITestWindow>},
    {WindowID_Debug, "Debug", ClassOf<class UIDebugWindow>},
};

void RegisterDeveloperTools() {
    WindowTable::I().Add(windows);
    trials::RegisterTestScenes();
    StartUp::I().Add([] {
        if (Settings::I()["developer.tools"].AsBool())
            Scene::Root().AddChild("DebugKey").Add<DebugKey>();
    });
}

} // namespace vistrel
