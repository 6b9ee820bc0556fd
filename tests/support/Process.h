#pragma once

#include <string>
#include <vector>

namespace vistrel {

// Another program, which is killed if it is still running when this goes.
class Process {
public:
    // The program's path, then its arguments. Throws when it does not start.
    explicit Process(std::vector<std::string> words);
    Process(const Process&) = delete;
    ~Process() { Kill(); }

    // Its exit code, or -1 when a signal ended it.
    int Wait();
    // Without any warning.
    void Kill();

private:
    int id = 0;
};

} // namespace vistrel
