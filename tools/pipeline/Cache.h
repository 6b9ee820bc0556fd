#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// The outputs of earlier jobs by a hash of what they were made from, shared by all checkouts on a machine.
class Cache {
public:
    explicit Cache(fs::path folder) : folder(std::move(folder)) {}

    // Takes the job's outputs from the cache, or else runs it and keeps them. Tells whether it was run.
    bool Run(const Job& job, const std::string& key, Outputs& outputs) const;

    // Removes the entries that were used longest ago.
    void Shrink() const;

private:
    fs::path folder;
};

} // namespace vistrel::tools
