#include "modes/scenes/format/SavedScene.h"

#include "engine/data/SaveStore.h"

namespace vistrel::scenes {

DecodePagesData ReadSavedScene(const std::string& path) {
    const Json json = SaveStore::I().Read(path).value_or(Json());
    if (json.IsArray())
        return {.clipDatas = FromJson<std::vector<DecodeClipData>>(json)};
    return FromJson<DecodePagesData>(json);
}

void WriteSavedScene(const std::string& path, const DecodePagesData& saved, bool withPages) {
    SaveStore::I().Write(path, withPages ? ToJson(saved) : ToJson(saved.clipDatas));
}

} // namespace vistrel::scenes
