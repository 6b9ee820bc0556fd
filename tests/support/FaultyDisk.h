#pragma once

#include <functional>
#include <string>

namespace vistrel {

// For as long as it lives, it is asked before each system call of the main thread on a file below `folder`, and answers
// the errno with which the call fails, or 0.
class FaultyDisk {
public:
    enum class Call { OpenToRead, Read, OpenToWrite, Write, Flush, Rename, Link, Unlink };
    using Fault = std::function<int(Call, const std::string& path)>;

    FaultyDisk(std::string folder, Fault fault);
    FaultyDisk(const FaultyDisk&) = delete;
    ~FaultyDisk();

    static bool Changes(Call call) { return call != Call::OpenToRead && call != Call::Read; }

    const std::string folder;
    const Fault fault;
};

} // namespace vistrel
