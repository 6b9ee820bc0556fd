#pragma once

#include "base/Files.h"

#include <map>

namespace vistrel::tools {

// What an output folder holds: for each job, the fingerprint of what it was made from and the files that it made.
struct Manifest {
    struct Entry {
        std::string fingerprint; // empty when the files cannot be trusted
        std::vector<std::string> files;
        std::string key; // like the fingerprint, but of only those pieces of the kit that were used
    };

    std::map<std::string, Entry> jobs;

    // A missing or damaged manifest only means that everything is built again.
    static Manifest Load(const fs::path& file);
    void Save(const fs::path& file) const;
};

} // namespace vistrel::tools
