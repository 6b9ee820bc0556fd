#pragma once

// Cuts paths and addresses apart. Each result is a view into the argument.

#include <string_view>

namespace vistrel::paths {

// "a/b/c.png" gives "c.png".
constexpr std::string_view LastName(std::string_view path) {
    return path.substr(path.rfind('/') + 1);
}

// "a/b/c.png" gives "a/b/", and "c.png" gives "".
constexpr std::string_view FolderOf(std::string_view path) {
    return path.substr(0, path.rfind('/') + 1);
}

// "a/b/c.png" gives "a/b/c".
constexpr std::string_view WithoutExtension(std::string_view path) {
    return path.substr(0, path.rfind('.'));
}

// "a/b/c.png" gives "c".
constexpr std::string_view Stem(std::string_view path) {
    return WithoutExtension(LastName(path));
}

} // namespace vistrel::paths
