#include "support/ProgramTest.h"

namespace vistrel {
namespace {

using FloorsTest = GameTest;

TEST_F(FloorsTest, AnIncludeAgainstTheOrderIsRefused) {
    const struct {
        const char* file;
        const char* header;
        int status;
    } cases[] = {
        {"modes/finding/A.cpp", "modes/level/B.h", 0},   {"shell/hub/A.cpp", "core/base/B.h", 0},
        {"core/base/A.cpp", "shell/hub/B.h", 1},         {"core/base/A.h", "core/config/B.h", 1},
        {"modes/finding/A.cpp", "modes/outcome/B.h", 1}, {"modes/unknown/A.cpp", "engine/B.h", 1},
    };
    const std::string tree = dataFolder + "/src";
    for (const auto& [file, header, status] : cases) {
        files::Remove(tree);
        files::Replace(Concat(tree, "/", file), Concat("#include \"", header, "\"\n"));
        EXPECT_EQ(Process({SourceRoot() + "/scripts/check-floors", tree}).Wait(), status) << file << " " << header;
    }
}

} // namespace
} // namespace vistrel
