#include "modes/scenes/format/SavedScene.h"

#include "core/config/ReadTable.h"
#include "engine/data/SaveStore.h"

namespace vistrel::scenes {
namespace {

// Older saves tell a clip's place, but not whether it was just drawn there.
void RecogniseFormerPlaces(std::string_view fileName, std::vector<DecodeClipData>& clips) {
    const Json table = ReadTableJson("Configs/FormerClipPlaces");
    const Json& places = table[fileName];
    for (DecodeClipData& clip : clips)
        if (const Json& place = places[Concat(clip.zuID)]; place.IsArray())
            clip.isInPlace |= (FromJson<Vec2>(place) - clip.pos).Length() < 1;
}

} // namespace

DecodePagesData ReadSavedScene(const std::string& path) {
    const Json json = SaveStore::I().Read(path).value_or(Json());
    DecodePagesData saved;
    if (json.IsArray())
        saved.clipDatas = FromJson<std::vector<DecodeClipData>>(json);
    else
        saved = FromJson<DecodePagesData>(json);
    RecogniseFormerPlaces(std::string_view(path).substr(path.rfind('/') + 1), saved.clipDatas);
    return saved;
}

void WriteSavedScene(const std::string& path, const DecodePagesData& saved, bool withPages) {
    SaveStore::I().Write(path, withPages ? ToJson(saved) : ToJson(saved.clipDatas));
}

} // namespace vistrel::scenes
