#pragma once

#include <memory>
#include <string>
#include <vector>

namespace vistrel {

class Bundle;
using BundlePtr = std::shared_ptr<const Bundle>;

struct BundleLimits {
    size_t entries = 4096;
    size_t entryBytes = 64 << 20;
    size_t totalBytes = 256 << 20;
    // One budget for all that it would take in memory once its pictures are decoded and its texts parsed.
    size_t openedBytes = 384 << 20;
};

// A zip file, or a folder of the same shape, read whole into memory and checked. It never changes, so any thread may
// open and read one. Names in it are only ever keys: nothing is unpacked to disk.
class Bundle {
public:
    // What lies under "sprites/" is a sprite, a ".wav" or ".ogg" is a sound, and all else is plain data.
    enum class Kind { Data, Sprite, Sound };

    struct Entry {
        std::string name; // without folder and extension
        Kind kind;
        std::string bytes;
    };

    // Null, with the reason in `error`, when it is missing, empty, damaged or beyond the limits.
    static BundlePtr Open(const std::string& path, std::string* error = nullptr, const BundleLimits& limits = {});
    static BundlePtr FromZip(std::string_view zip, std::string* error = nullptr, const BundleLimits& limits = {});

    // In stored order; those of a folder are sorted by path.
    const std::vector<Entry>& Entries() const { return entries; }
    // The last one of that name, or null.
    const Entry* Find(std::string_view name, Kind kind = Kind::Data) const;

private:
    class Reader;
    std::vector<Entry> entries;
};

} // namespace vistrel
