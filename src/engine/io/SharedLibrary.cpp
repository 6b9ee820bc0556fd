#include "engine/io/SharedLibrary.h"

#include <dlfcn.h>
#include <stdexcept>

namespace vistrel {

void* SharedLibrary::Find(const char* name) const {
    // Never closed: threads of its own may outlive whoever opened it.
    void* handle = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    return handle ? dlsym(handle, name) : nullptr;
}

void* SharedLibrary::Require(const char* name) const {
    if (void* address = Find(name))
        return address;
    const char* reason = dlerror();
    throw std::runtime_error(std::string(name) + " is missing: " + (reason ? reason : path));
}

} // namespace vistrel
