#include "engine/data/Settings.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"

namespace vistrel {

template class Single<Settings>;

Settings::Settings() {
    for (const std::string& folder : {Folders::I().content, Folders::I().data}) {
        const std::string path = folder + "/settings.json";
        std::string error;
        if (const auto json = Json::Parse(files::Read(path).value_or("{}"), &error))
            root.Overlay(*json);
        else // only the place: the reason quotes the text, which may be a key
            Log::Error(path, ": broken at ", error.substr(0, error.find(':')));
    }
}

const Json& Settings::operator[](std::string_view path) const {
    const Json* value = &root;
    for (const std::string& key : Split(path, '.'))
        value = &(*value)[key];
    return *value;
}

void Settings::Override(std::string_view path, Json value) {
    const std::vector<std::string> keys = Split(path, '.');
    for (auto key = keys.rbegin(); key != keys.rend(); ++key)
        value = Json::Object({{*key, std::move(value)}});
    root.Overlay(value);
}

} // namespace vistrel
