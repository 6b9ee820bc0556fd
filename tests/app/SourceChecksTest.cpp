#include "app/checks/CheckSources.h"
#include "engine/data/Files.h"
#include "support/ProgramTest.h"

namespace vistrel {
namespace {

using SourceChecksTest = GameTest;

TEST_F(SourceChecksTest, AWrongKeyAWrongFieldAndAPictureWithoutARowAreNamed) {
    files::Replace(dataFolder + "/src/Window.cpp", R"code(
        a = GameUtility::GetText("Confirm") + GameUtility::GetText("Confrim") + GameUtility::GetText("Tip_" + id);
        b = Field<Label>("m_VersionText");
        c = Field<Label>("m_VersoinText");
        d = Child<Label>("Container/Titel")->GetNode().AddChild("MadeByCode");)code");
    files::Replace(dataFolder + "/content/levels/findobj/99_forgotten.svg", "");
    EXPECT_EQ(Join(CheckSources(dataFolder), "\n"), R"(src/Window.cpp: there is no text "Confrim"
src/Window.cpp: no template has the field "m_VersoinText"
src/Window.cpp: no template has the node "Titel"
content/levels/findobj/99_forgotten.svg: no table has a row for it)");
}

TEST_F(SourceChecksTest, AnIncludeAgainstTheOrderIsRefused) {
    const struct {
        const char* file;
        const char* header;
        int status;
    } cases[] = {
        {"modes/finding/A.cpp", "modes/level/B.h", 0},   {"shell/hub/A.cpp", "core/base/B.h", 0},
        {"core/base/A.cpp", "shell/hub/B.h", 1},         {"core/base/A.h", "core/config/B.h", 1},
        {"modes/finding/A.cpp", "modes/outcome/B.h", 1}, {"shell/unknown/A.cpp", "engine/B.h", 1},
        {"modes/unknown/A.cpp", "modes/level/B.h", 0},   {"modes/unknown/A.cpp", "modes/finding/B.h", 1},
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
