#pragma once

#include "engine/base/Single.h"
#include "engine/data/Json.h"

#include <map>

namespace vistrel {

// Small values by key, kept between runs. A value of another kind than the one asked for reads as the fallback.
// Changes reach the disk with the other saves of their frame.
class Preferences : public Single<Preferences> {
public:
    Preferences();
    ~Preferences();

    static std::string Path();

    bool Has(std::string_view key) const;
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetString(std::string_view key, std::string_view fallback = {}) const;

    void SetInt(std::string_view key, int value);
    // For what changes by itself all the time, such as the seconds of play. It takes no write of its own for half a
    // minute, but goes along with the next one.
    void SetCounter(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);
    void Delete(std::string_view key);
    void DeleteByPrefix(std::string_view prefix);
    // Leaves no backup behind.
    void DeleteAll();

    // For what was paid for: the frame does not end before its saves are on the disk.
    void Save();
    // For SaveStore, at the end of a batch. Does nothing before something is due.
    void HandOver();

private:
    const Json& Get(std::string_view key) const;
    void Set(std::string_view key, Json value, double dueTime = atOnce);
    void Write();

    static constexpr double atOnce = 0;

    std::string path;
    std::map<std::string, Json, std::less<>> values;
    std::optional<double> due; // by when the changes must be handed over, in unscaled seconds
};
extern template class Single<Preferences>;

} // namespace vistrel
