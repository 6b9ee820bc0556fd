#include "modes/scenes/format/SavedScene.h"

#include "engine/data/SaveStore.h"

namespace vistrel::scenes {

DecodePagesData ReadSavedScene(const std::string& path, bool withPages) {
    const Json json = SaveStore::I().Read(path).value_or(Json());
    if (withPages)
        return FromJson<DecodePagesData>(json);
    return {.clipDatas = FromJson<std::vector<DecodeClipData>>(json)};
}

void WriteSavedScene(const std::string& path, const DecodePagesData& saved, bool withPages) {
    SaveStore::I().Write(path, withPages ? ToJson(saved) : ToJson(saved.clipDatas));
}

} // namespace vistrel::scenes
