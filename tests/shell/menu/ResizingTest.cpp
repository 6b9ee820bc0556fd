#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "shell/menu/MenuTest.h"

namespace vistrel {
namespace {

class ResizingTest : public MenuTest {
public:
    using Places = std::map<std::string, Vec2>;

    void Resize(Vec2 pixelSize) {
        Screen::I().pixelSize = pixelSize;
        Wait(0.2);
    }

    static Places ButtonsOf(int panelID) {
        Places places;
        for (const Button* button : Menu().FindPanel(panelID)->GetNode().GetAll<Button>(false))
            places[button->GetNode().Path()] = button->GetNode().WorldBounds().Center() / Screen::worldPerUnit;
        return places;
    }
};

TEST_F(ResizingTest, EveryPageIsArrangedAtOnceForItsNewWindow) {
    const std::pair<Vec2, Vec2> changes[] = {{{1600, 900}, {540, 960}}, {{540, 960}, {1600, 900}}};
    Start();
    for (const auto& [size, detour] : changes)
        for (const int panelID : {PanelID::FixGame, PanelID::Detective, PanelID::Detective2, PanelID::Different,
                                  PanelID::BigMap, PanelID::FindCat, PanelID::AIFind, PanelID::Challenge}) {
            SCOPED_TRACE(Concat(MenuPanels::Find(panelID)->name, " at ", size.x));
            Resize(size);
            Menu().GotoTargetPanel(panelID);
            Wait(2);
            const Places before = ButtonsOf(panelID);
            ASSERT_FALSE(before.empty());
            Resize(detour);
            EXPECT_NE(ButtonsOf(panelID), before);
            Resize(size);
            for (const auto& [path, place] : ButtonsOf(panelID))
                EXPECT_LT((place - before.at(path)).Length(), 20) << path;
        }
}

} // namespace
} // namespace vistrel
