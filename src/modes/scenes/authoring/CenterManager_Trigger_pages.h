#pragma once

#include "core/base/GameType.h"
#include "modes/scenes/authoring/AuthoringTool.h"
#include "modes/scenes/hooks/DecodeLevelBase.h"

namespace vistrel::scenes {

// Whose levels the tool edits.
struct PagedMode {
    GameType gameType = GameType::Decode;
    std::string_view folder = "DecodeLvRes/Res/decodelevel_"; // up to the level's name
    std::string_view bundleHead = "decodelevel_";
};

// Edits paged levels, and plays them as a preview. Rooms, scrolling and the tutorial mask are those of its stage.
class CenterManager_Trigger_pages : public AuthoringTool {
public:
    explicit CenterManager_Trigger_pages(PagedMode mode = {}) : mode(mode) {}

    const PagedMode mode;
    // None in a level that does not scroll.
    std::optional<TheScrollInfo> scrollInfo;

    // A file that cannot be read leaves the scene as it is.
    void LocalLoad() override;
    void LocalSave();
    void Clear();

    void NativeKeyDown(const std::string& key) const;
    // The preview shows no video.
    void OpenDecodeIncentiveVideo(int triggerId) const;
    void ResetButtonOnclick() const;

    void Wake() override;
    void Update() override;
    void Blink(Vec3 seconds) override;
    void InvokeAction(const result::InvokeAction& call) override;

private:
    std::string GetPath(const std::string& name) const override;
    std::string BundlePrefix() const override;
    SceneLevel Frame() const override;
    void OnStageBuilt() override;

    std::unique_ptr<DecodeLevelBase> LevelBase;
};

} // namespace vistrel::scenes
