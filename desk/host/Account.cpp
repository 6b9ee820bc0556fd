#include "Account.h"

#include "engine/data/Files.h"

namespace vistrel::desk {

Account::Account(std::string file) : path(std::move(file)) {
    const Json saved = path.empty() ? Json() : saves::Read(path).value_or(Json());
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
    if (!path.empty())
        saves::Write(path, Json::Object({{"owned", Json::Array(owned.begin(), owned.end())}, {"signedIn", signedIn}}));
}

} // namespace vistrel::desk
