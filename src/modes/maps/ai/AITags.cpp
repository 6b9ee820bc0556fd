#include "modes/maps/ai/AITags.h"

#include "engine/data/Files.h"

namespace vistrel::maps {
namespace {

std::string Inside(const std::string& folder, const std::string& name) {
    if (!files::IsPlainName(name))
        throw std::invalid_argument(Concat("\"", name, "\" cannot be a tag"));
    return Concat(folder, "/", name);
}

std::string TagFolder(const std::string& tag) {
    return Inside(Concat(Folders::I().data, "/", AI_Const::AI_TagPath_Edit), tag);
}

std::string TagFile(const std::string& tag, const std::string& sTag) {
    return Inside(Inside(TagFolder(tag), sTag), AI_Const::AI_TagJson);
}

} // namespace

void AI_TagSave::AddTag(const std::string& tag, const std::string& sTag) {
    if (tag.empty() || tag == AI_Const::TagAllStr)
        return;
    files::MakeFolder(TagFolder(tag));
    if (!sTag.empty() && !files::Exists(TagFile(tag, sTag)))
        CreateNewSave(tag, sTag);
}

void AI_TagSave::SaveTagResData(const AI_TagJsonData& data, const std::string& tag, const std::string& sTag) {
    files::Replace(TagFile(tag, sTag), ToJson(data).Dump(2));
}

// Spares: nothing in the game calls these.
std::optional<AI_TagJsonData> AI_TagSave::GetJsonData(const std::string& tag, const std::string& sTag) {
    if (tag == AI_Const::TagAllStr)
        return {};
    AddTag(tag, sTag);
    std::optional<AI_TagJsonData> data = ParseRecord<AI_TagJsonData>(files::Read(TagFile(tag, sTag)).value_or(""));
    if (data) {
        data->Tag = tag;
        data->sTag = sTag;
    }
    return data;
}

} // namespace vistrel::maps
