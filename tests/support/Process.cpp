/*
 * Spawns a child with posix_spawn and reaps it with waitpid, where an id of 0 means that nothing
 * is left to wait for.
 */
#include "support/Process.h"

#include <csignal>
#include <spawn.h>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace vistrel {

Process::Process(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    if (posix_spawn(&id, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0)
        throw std::runtime_error(words[0] + " does not start");
}

int Process::Wait() {
    int status = 0;
    // Clearing the id first makes a second Wait return -1, and keeps Kill from signalling a
    // process id that may be reused.
    const bool ended = id != 0 && waitpid(std::exchange(id, 0), &status, 0) > 0;
    return ended && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

void Process::Kill() {
    if (id != 0)
        kill(id, SIGKILL);
    Wait();
}

} // namespace vistrel
