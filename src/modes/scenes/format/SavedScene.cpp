#include "modes/scenes/format/SavedScene.h"

#include "engine/data/SaveStore.h"

namespace vistrel {

bool ReadJson(const Json& json, Vec3& value) {
    value = {json.At(0).AsFloat(value.x), json.At(1).AsFloat(value.y), json.At(2).AsFloat(value.z)};
    return json.Items().size() == 3;
}

Json WriteJson(const Vec3& value) {
    return Json::Array{value.x, value.y, value.z};
}

} // namespace vistrel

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
