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

DecodePagesData ReadSavedScene(const std::string& path, bool multiPage) {
    const Json json = SaveStore::I().Read(path).value_or(Json());
    if (multiPage)
        return FromJson<DecodePagesData>(json);
    return {.clipDatas = FromJson<std::vector<DecodeClipData>>(json)};
}

void WriteSavedScene(const std::string& path, const DecodePagesData& saved, bool multiPage) {
    SaveStore::I().Write(path, multiPage ? ToJson(saved) : ToJson(saved.clipDatas));
}

} // namespace vistrel::scenes
