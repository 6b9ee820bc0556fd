#pragma once

#include "modes/scenes/authoring/AuthoringTool.h"

namespace vistrel {

// The authoring tool of the classic big maps: it groups the goals, numbers and checks them, and reads and writes a
// map's description.
class BigMapFindObjToolScripts : public scenes::AuthoringTool {
public:
    static constexpr int copiesOfAGoal = 5;

    // A file that cannot be read leaves the scene as it is.
    void LocalLoad() override;
    void LocalSave();
    void Clear();

    // Gathers the clips that show a picture of the level's collection, in groups of exactly five.
    void GetTarObj();
    // Logs how the goals are spread over the areas, and what is wrong with them.
    void CheckTarItem();

    std::string GetPath(const std::string& name) const override;
    std::string GetTarPath(const std::string& name) const;
    static std::vector<std::string> GetCollectionPaths(const std::string& folder);

    void Wake() override;

    // Spares: nothing in the game calls these.

    // Null when there is none.
    scenes::ZuTrigger* FindItemByID(int id) const { return Stage().GetTriggerScriptByID(id); }

private:
    std::string BundlePrefix() const override { return "bigmap_"; }
    std::string_view DescriptionName() const override { return "_Config"; }
    scenes::SceneLevel Frame() const override;
    void OnStageBuilt() override;
    // Outlines the four areas.
    void SetLevelImg() const;
    // Lets the stage be zoomed.
    void SetInit() const;
    std::string FolderOf(const std::string& name) const;

    Json scenery; // shown, and written back as it was read
};

} // namespace vistrel
