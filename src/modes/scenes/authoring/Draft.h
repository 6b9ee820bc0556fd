#pragma once

#include "modes/scenes/format/SceneLevel.h"

#include <functional>

namespace vistrel::scenes {

// A clip being authored. It holds its children, so they stay its own whatever happens to the ids.
struct DraftClip {
    ClipInfo info;
    bool mask = false;
    Json record; // as it was read, for a tool whose file has more than a ClipInfo
    std::vector<DraftClip> children;
};

struct DraftPage {
    ScenePage head;               // without its clips
    std::vector<DraftClip> clips; // in the order of their layers

    // From a page object. Throws FormatError, also for a layer that no page has.
    static DraftPage Read(const Json& json, const Dialect& dialect = dialects::authoring);
    // Under the clip with that id, if there is one.
    void Add(DraftClip clip, const std::function<bool(const DraftClip&)>& isParent);
    // Parents before their children, as they stand in the scene.
    std::vector<DraftClip*> InSceneOrder();
    ScenePage Flattened() const;
    // As the paged tools write a page. Of one that need not have a picture, an empty name is left out.
    Json Write(bool needsPicture = true) const;
    // With "objName" and "Mask", or without as the older tools write them.
    Json WriteClips(bool isPagedTool) const;
};

using Draft = std::vector<DraftPage>;

std::vector<DraftClip*> ClipsOf(Draft& draft);
std::vector<TriggerInfo*> TriggersOf(Draft& draft);

// Gives each trigger without an id the next after the largest.
void AllocateID(Draft& draft);
// These two leave the scripts as they are.
void RestarAllocateID(Draft& draft);
void ClearID(Draft& draft);
// Gives every clip a trigger, and then an id.
void SpawnTrigger(Draft& draft);
// Logs the count, and every id that comes again.
void CheckTriggerID(Draft& draft);

} // namespace vistrel::scenes
