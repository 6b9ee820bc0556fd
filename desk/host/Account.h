#pragma once

#include <set>
#include <string>

namespace vistrel::desk {

// What a phone's store, sign-in and settings would remember of the player. It is written to its file at every change.
class Account {
public:
    // With an empty path nothing is kept.
    explicit Account(std::string path);

    const std::set<std::string>& Owned() const { return owned; }
    void SetOwned(const std::string& product, bool isOwned);

    bool IsSignedIn() const { return signedIn; }
    void SetSignedIn(bool value);

private:
    void Save() const;

    std::string path;
    std::set<std::string> owned;
    bool signedIn = false;
};

} // namespace vistrel::desk
