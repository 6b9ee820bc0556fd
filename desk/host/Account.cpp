#include "Account.h"

#include "engine/base/Log.h"
#include "engine/data/SaveJournal.h"

namespace vistrel::desk {

Account::Account(std::string file) : path(std::move(file)) {
    const saves::Reading reading = path.empty() ? saves::Reading() : saves::Read(path);
    if (!reading.problem.empty())
        Log::Error(std::exchange(path, {}), ": cannot be read, and is left alone: ", reading.problem);
    const Json saved = reading.json.value_or(Json());
    for (const Json& product : saved["owned"].Items())
        owned.insert(product.AsString());
    signedIn = saved["signedIn"].AsBool();
}

void Account::SetOwned(const std::string& product, bool isOwned) {
    if (isOwned ? owned.insert(product).second : owned.erase(product) > 0)
        Save();
}

void Account::SetSignedIn(bool value) {
    signedIn = value;
    Save();
}

void Account::Save() const {
    if (path.empty())
        return;
    const Json json = Json::Object({{"owned", Json::Array(owned.begin(), owned.end())}, {"signedIn", signedIn}});
    if (const std::string failure = saves::Write({{path, std::make_shared<Json>(json)}}).Problem(); !failure.empty())
        Log::Error(failure);
}

} // namespace vistrel::desk
