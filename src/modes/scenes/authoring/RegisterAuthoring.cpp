#include "modes/scenes/authoring/RegisterAuthoring.h"

#include "core/base/StartUp.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptVocabulary.h"
#include "engine/ui/Label.h"
#include "modes/scenes/authoring/CenterManager.h"
#include "modes/scenes/authoring/CenterManager_Trigger_pages.h"
#include "modes/scenes/authoring/TriggerEditors.h"

namespace vistrel::scenes {
namespace {

template <class T> AuthoringTool& Open() {
    return AuthoringTool::Open<T>();
}

struct Tool {
    // Some tools look alike, so the screen says which one it is.
    AuthoringTool& Open() const {
        AuthoringTool& tool = open();
        tool.GetNode().Child<Label>("commands/close/Text")->SetText(Concat("close ", name));
        return tool;
    }

    std::string_view name;
    AuthoringTool& (*open)();
};

struct Tools : Single<Tools> {
    std::vector<Tool> all{
        {"pages", Open<CenterManager_Trigger_pages>},
        {"page", Open<CenterManager_Trigger>},
        {"rooms", Open<CenterManager_Trigger1>},
        {"layout", Open<CenterManager>},
    };
};

class AuthoringKey : public Component {
public:
    void Update() override {
        if (!Input::I().WasKeyPressed(Key::F7))
            return;
        const std::vector<Tool>& tools = Tools::I().all;
        index = opened ? index + 1 : 0;
        if (index < std::size(tools))
            opened = tools[index].Open();
        else
            AuthoringTool::Close();
    }

private:
    Ref<AuthoringTool> opened;
    size_t index = 0;
};

} // namespace

AuthoringTool& OpenAuthoringTool(std::string_view name) {
    const std::vector<Tool>& tools = Tools::I().all;
    const auto tool = std::ranges::find(tools, name, &Tool::name);
    if (tool == std::end(tools)) {
        std::string names;
        for (const Tool& known : tools)
            names += Concat(' ', known.name);
        throw std::runtime_error(Concat("there is no tool \"", name, "\": try one of", names));
    }
    return tool->Open();
}

void AddAuthoringTool(std::string_view name, AuthoringTool& (*open)()) {
    Tools::I().all.push_back({name, open});
}

void RegisterAuthoring() {
    ScriptVocabulary::I().commands["author"] = {
        2, [](Pilot&, const Script::Words& words) { OpenAuthoringTool(words[0]).OpenLevel(words[1]); }};
    StartUp::I().Add([] { vistrel::Scene::Root().AddChild("AuthoringKey").Add<AuthoringKey>(); });
}

} // namespace vistrel::scenes
