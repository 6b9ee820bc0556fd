#pragma once

#include <atomic>
#include <string>

namespace vistrel {

// A shared library that is opened when a name is first looked up, and then stays loaded. Any thread may call.
class SharedLibrary {
public:
    explicit SharedLibrary(std::string path) : path(std::move(path)) {}

    // Null when the library or the name is missing.
    void* Find(const char* name) const;
    // Throws std::runtime_error instead.
    void* Require(const char* name) const;

private:
    std::string path;
};

template <class Signature> class SharedFunction;

// A function of a shared library, bound at its first call. A failed look-up throws and is tried again next time.
template <class Result, class... Parameters> class SharedFunction<Result(Parameters...)> {
public:
    SharedFunction(const SharedLibrary& library, const char* name) : library(library), name(name) {}

    bool Exists() const { return address || library.Find(name); }

    Result operator()(Parameters... arguments) {
        if (!address)
            address = library.Require(name);
        return reinterpret_cast<Result (*)(Parameters...)>(address.load())(arguments...);
    }

private:
    const SharedLibrary& library;
    const char* name;
    std::atomic<void*> address = nullptr;
};

} // namespace vistrel
