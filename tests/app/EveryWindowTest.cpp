#include "core/config/ConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectClip.h"
#include "host/text/I18n.h"
#include "host/text/TextHolders.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

// A phone, a tall phone with a notch, a tablet, and the window of a desktop.
const std::pair<Vec2, Insets> screens[] = {
    {{1080, 1920}, {}}, {{720, 1600}, {0, 70, 0, 30}}, {{1536, 2048}, {}}, {{1600, 900}, {}}};

std::vector<std::string> WindowNames() {
    RegisterRooms();
    std::vector<std::string> names;
    for (const WindowRow& row : WindowTable::I().Rows())
        names.emplace_back(row.name);
    Singles::DropAll();
    return names;
}

// With VISTREL_SHOTS set to a folder, it leaves a picture of each case there.
class EveryWindowTest : public GameTest, public testing::WithParamInterface<std::string> {
protected:
    WindowID Id() const { return std::ranges::find(WindowTable::I().Rows(), GetParam(), &WindowRow::name)->id; }

    static void ExpectAllFits(const Node& window) {
        for (Label* label : window.GetAll<Label>(false))
            EXPECT_FALSE(label->IsTruncated()) << label->GetNode().Path() << " cuts off " << label->Text();

        const Screen& screen = Screen::I();
        const Rect safePixels = Rect{{-1, -1}, screen.pixelSize + Vec2{1, 1}}.Shrunk(screen.notchPixels);
        for (const Button* button : window.GetAll<Button>(false)) {
            const Node& node = button->GetNode();
            const Rect pixels{screen.ToPixel(node.WorldBounds().min), screen.ToPixel(node.WorldBounds().max)};
            const bool isBackdrop = pixels.Size().y >= safePixels.Size().y - 2;
            const bool scrollsIntoView = node.GetAbove<RectClip>() != nullptr;
            EXPECT_TRUE(isBackdrop || scrollsIntoView ||
                        (safePixels.Contains(pixels.min) && safePixels.Contains(pixels.max)))
                << node.Path() << " is out of reach";
        }
    }

    // By the back key where that leads anywhere, and else as its own code would.
    void Leave() {
        UICenterMasterManager& manager = UICenterMasterManager::I();
        manager.PopNavigationWindow();
        manager.CloseWindow(Id());
        EXPECT_TRUE(RunUntil([&] { return !manager.HasWindowShown(Id()); }, 3));
        manager.HideAllShownWindow(true);
        Frames();
    }
};

TEST_P(EveryWindowTest, OpensFitsAndCloses) {
    for (const auto& [pixelSize, notch] : screens) {
        options.engine.pixelSize = pixelSize;
        Restart();
        ConfigurationManager::I().ReadConfig(); // without the tables, lists and previews are empty
        Screen::I().notchPixels = notch;
        // Which language has the longest text differs from label to label.
        for (const SystemLanguageExtend language : I18n::I().CurrentHolder().Languages()) {
            const std::string name = Concat(GetParam(), "_", pixelSize.x, "x", pixelSize.y, "_", language.Name);
            SCOPED_TRACE(name);
            I18n::I().SetCurrentLanguageExtend(language);
            ASSERT_TRUE(OpenSampleWindow(GetParam()));
            Wait(1);

            const UIWindowBase* window = UICenterMasterManager::I().GetGameWindow(Id());
            ASSERT_TRUE(window && window->IsShown());
            ExpectAllFits(window->GetNode());
            if (const char* folder = std::getenv("VISTREL_SHOTS"))
                Shot(Concat(folder, "/", name, ".png"));
            Leave();
        }
    }
}

using WindowTableTest = GameTest;

TEST_F(WindowTableTest, EveryIdHasItsWindow) {
    const std::string header = files::Read(Folders::I().content + "/../../src/shell/windows/WindowID.h").value();
    int ids = 0;
    for (const std::string& line : Split(header, '\n'))
        if (const std::vector<std::string> sides = Split(ReplaceAll(line, ",", ""), '='); sides.size() == 2)
            if (const int id = ParseInt(sides[1]).value_or(0); id > 0 && ++ids)
                EXPECT_TRUE(FindWindowRow(static_cast<WindowID>(id))) << line;
    // A mode may number its own windows, beyond the list.
    EXPECT_EQ(ids, std::ranges::count_if(WindowTable::I().Rows(),
                                         [](const WindowRow& row) { return row.id <= WindowID_Debug; }));
}

INSTANTIATE_TEST_SUITE_P(Windows, EveryWindowTest, testing::ValuesIn(WindowNames()),
                         [](const auto& info) { return info.param; });

} // namespace
} // namespace vistrel
