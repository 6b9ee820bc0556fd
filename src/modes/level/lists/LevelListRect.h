#pragma once

#include "modes/level/lists/LevelItemData.h"
#include "shell/menu/bars/Entrance.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "shell/menu/panels/LevelGrid.h"

#include <string_view>
#include <vector>

namespace vistrel {

struct IncentiveVideoMessage;

// A panel of the menu that lists levels or chapters: a title, a grid of cards, and a last card that promises more. Its
// template uses "Menu/LevelListRect". Scripts find a level's card as "FindObjRect/Level_1".
class LevelListRect : public BaseMenuRect {
public:
    void Show(Action onComplete) override;
    void Hide() override;
    void MoveToFirstUnlockItem() override;
    void UnlockAllADLevel() override;
    void AllowScrolling(bool allow) override;

    // Reads the saves again and redraws the cards, if the panel is shown.
    void Refresh();

    void Wake() override;

protected:
    struct Style {
        std::string_view pageName; // as the host knows it
        const char* redDot;
        int mostWithoutTopButton = 5; // open levels
    };

    explicit LevelListRect(Style style) : style(style) {}

    // From the tables and the saves.
    virtual std::vector<LevelItemData> ReadInfo() = 0;
    // The grid's content, from `levelItemDatas`.
    virtual std::vector<LevelGrid::Cell> MakeCells() = 0;
    // Once in each show, between ReadInfo and MakeCells.
    virtual void SetBlockADItems() {}
    // While the panel rises.
    virtual void ScrollOnShow() { MoveToFirstUnlockItem(); }
    // For the cards to call.
    Action RefreshAction();
    // For a granted video of the unlock window: enters its level, unless the panel has gone meanwhile.
    void OnUnlockVideo(const IncentiveVideoMessage& video);

    std::vector<LevelItemData> levelItemDatas;
    LevelGrid* grid = nullptr;
    Node* unCompleteItem = nullptr;

private:
    void Arrange();

    Style style;
    Entrance m_UrgeBtn;
};

} // namespace vistrel
