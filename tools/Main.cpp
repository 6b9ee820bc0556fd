#include "levels/Preview.h"
#include "pipeline/Build.h"

#include <cstdio>
#include <string>
#include <vector>

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    try {
        if (arguments.size() == 3 && arguments[0] == "--preview")
            return vistrel::PreviewLevel(arguments[1], arguments[2]) ? 0 : 1;
        if (arguments.size() == 2 && !arguments[0].starts_with("--"))
            return vistrel::BuildContent(arguments[0], arguments[1]) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    std::fputs("usage: vistrel-content SOURCE_DIR OUT_DIR            builds what has changed\n"
               "       vistrel-content --preview LEVEL.svg OUT.png   draws and checks one level\n",
               stderr);
    return 2;
}
