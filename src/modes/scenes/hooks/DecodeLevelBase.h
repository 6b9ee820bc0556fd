#pragma once

#include "engine/scene/Node.h"

namespace vistrel::scenes {

class ClipScene;
class ZuTrigger;
namespace result {
struct InvokeAction;
}

// Code for what one level's scripts cannot say. They reach it through InvokeAction results.
class DecodeLevelBase : public Object {
public:
    // What a hook may use of the window. A preview has only the scene.
    struct Stage {
        Ref<ClipScene> scene;
        Ref<Node> window;
        Ref<Node> blinkImg;
        std::function<std::string(std::string_view tag)> getTipsStrByTag;
    };

    explicit DecodeLevelBase(Stage stage) : stage(std::move(stage)) {}

    // Once the scene is built and has come in.
    virtual void Init() { mask = false; }
    // Each frame; nothing before Init.
    void Update();
    void InvokeAction(const result::InvokeAction& call);

protected:
    virtual void OnUpdate() {}
    // The values are never empty.
    virtual void OnAction(int /*triggerId*/, const std::vector<int>&) {}
    virtual void OnAction(int /*triggerId*/, const std::vector<float>&) {}
    virtual void OnAction(int /*triggerId*/, const std::vector<std::string>&) {}

    ZuTrigger* Clip(int id) const;

    const Stage stage;

private:
    bool mask = true;
};

// By the head of a level's asset name; null for most. Dropping a hook takes away all that it shows.
std::unique_ptr<DecodeLevelBase> GetDecodeLevelBaseWithName(std::string_view name, DecodeLevelBase::Stage stage);

} // namespace vistrel::scenes
