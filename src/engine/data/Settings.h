#pragma once

#include "engine/base/Single.h"
#include "engine/data/Json.h"

namespace vistrel {

// Addresses, account ids, tokens and switches: "settings.json" of the content, overlaid by a file of the same name in
// the data folder. Its values belong in no log.
class Settings : public Single<Settings> {
public:
    Settings();

    // By a path such as "cloud.storage"; null when there is no such setting.
    const Json& operator[](std::string_view path) const;
    // For this run only.
    void Override(std::string_view path, Json value);

private:
    Json root;
};
extern template class Single<Settings>;

} // namespace vistrel
