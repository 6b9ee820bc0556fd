/*
 * Picks one job from the command line and turns its outcome into an exit code: 0 for success, 1
 * for a job that failed or threw, 2 with the usage text when no form fits. Each form is told by
 * the number of arguments and the leading option, and the first match returns. The previews share
 * one option, so the tests for maps, scenes and cases must stay ahead of the general one, which
 * takes any file left over.
 */
#include "cases/CaseBuilder.h"
#include "levels/Preview.h"
#include "levels/Recurrence.h"
#include "maps/MapBuilder.h"
#include "pipeline/Build.h"
#include "scenes/SceneBuilder.h"
#include "texts/LanguageFiles.h"

#include <cstdio>
#include <malloc.h>
#include <string>
#include <vector>

namespace {

// The renderer asks for a picture-sized buffer again and again; fresh pages from the system each time would take a
// third of the build.
void KeepFreedMemory() {
    constexpr int Megabyte = 1 << 20;
    // One arena for all threads, so that a buffer freed by one thread can serve the next request
    // of another.
    mallopt(M_ARENA_MAX, 1);
    // Without mmap, large blocks come from the heap and go back to its free lists, not to the
    // system.
    mallopt(M_MMAP_MAX, 0);
    // 1024 megabytes is 2^30, which still fits an int; 2048 would not.
    mallopt(M_TRIM_THRESHOLD, 1024 * Megabyte);
}

} // namespace

int main(int argc, char** argv) {
    KeepFreedMemory();
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    try {
        if (arguments.size() == 3 && arguments[0] == "--preview" && vistrel::tools::IsMap(arguments[1]))
            return vistrel::tools::PreviewMap(arguments[1], arguments[2]) ? 0 : 1;
        if (arguments.size() == 5 && arguments[0] == "--preview" && vistrel::tools::IsMap(arguments[1])) {
            const vistrel::tools::Point around{std::stod(arguments[3]), std::stod(arguments[4])};
            return vistrel::tools::PreviewMap(arguments[1], arguments[2], around) ? 0 : 1;
        }
        if (arguments.size() == 3 && arguments[0] == "--preview" && vistrel::tools::IsScene(arguments[1])) {
            vistrel::tools::PreviewScene(arguments[1], arguments[2]);
            return 0;
        }
        if (arguments.size() == 3 && arguments[0] == "--preview" && vistrel::tools::IsCase(arguments[1])) {
            vistrel::tools::PreviewCase(arguments[1], arguments[2]);
            return 0;
        }
        if (arguments.size() == 3 && arguments[0] == "--preview")
            return vistrel::tools::Preview(arguments[1], arguments[2]) ? 0 : 1;
        if (arguments.size() == 2 && arguments[0] == "--recurring") {
            vistrel::tools::ReportRecurrence(arguments[1]);
            return 0;
        }
        if ((arguments.size() == 2 || arguments.size() == 3) && arguments[0] == "--texts")
            return vistrel::tools::ReportTranslation(arguments[1], arguments.size() == 3 ? arguments[2] : "") ? 0 : 1;
        const bool hasCache = arguments.size() == 4 && arguments[2] == "--cache";
        // A leading "--" is refused here, so a misspelt option with one argument ends at the usage
        // text instead of being taken for a source folder.
        if ((arguments.size() == 2 || hasCache) && !arguments[0].starts_with("--"))
            return vistrel::tools::BuildContent(arguments[0], arguments[1], hasCache ? arguments[3] : "") ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    std::fputs("usage: vistrel-content SOURCE_DIR OUT_DIR [--cache DIR]   builds what has changed\n"
               "       vistrel-content --preview FILE.svg OUT.png         draws any SVG file, and checks a level\n"
               "       vistrel-content --preview MAP.svg OUT.png X Y      draws one screen of a huge map\n"
               "       vistrel-content --recurring SOURCE_DIR             lists what many levels share\n"
               "       vistrel-content --texts SOURCE_DIR [LANGUAGE]      lists the texts that a language lacks\n",
               stderr);
    return 2;
}
