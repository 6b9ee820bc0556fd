#pragma once

#include <string>

namespace vistrel {

// The host's folders, asked for once; the engine's own when the host cannot be asked. A host may answer with the empty
// text, so check before building a path on it.
class PathUtils {
public:
    static const std::string& FilesDir();
    static const std::string& CacheDir();
};

} // namespace vistrel
