#include "levels/Preview.h"

#include <cstdio>
#include <string>
#include <vector>

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    try {
        if (arguments.size() == 3 && arguments[0] == "--preview")
            return vistrel::PreviewLevel(arguments[1], arguments[2]) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    std::fputs("usage: vistrel-content --preview LEVEL.svg OUT.png\n", stderr);
    return 2;
}
