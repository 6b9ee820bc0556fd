#pragma once

#include "modes/scenes/authoring/PanelTool.h"

namespace vistrel {
class Image;
class Toggle;
} // namespace vistrel

namespace vistrel::scenes {

// Lays out the clips of a find-objects picture, which have no triggers. A clip's animations are written back as they
// were read, and are previewed with a scene's kinds.
class CenterManager : public PanelTool {
public:
    void ChangePlayMode(bool on);

    void Wake() override;

private:
    std::string BundlePrefix() const override { return "findobjlevel_"; }
    Json Export() override;
    Reading Import(const Json& root) override;
    void OnStageBuilt() override;

    Node* playBtn = nullptr;
    Image* bgColorImg = nullptr;
    Toggle* useBoundary = nullptr;
    TextField* dragArea_x = nullptr;
    TextField* dragArea_y = nullptr;
};

} // namespace vistrel::scenes
