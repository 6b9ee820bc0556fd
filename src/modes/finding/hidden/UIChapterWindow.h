#pragma once

#include "core/config/LevelRecords.h"
#include "modes/level/lists/LevelItemData.h"
#include "shell/hub/WindowRoles.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowData.h"

#include <string_view>
#include <vector>

namespace vistrel {

class HouseAdCards;
class Image;
class Label;
class LevelGrid;
class SalePackage;

// The levels of one find-hidden chapter. Scripts find a card as "UIChapterWindow/Level_1".
class UIChapterWindow : public UIWindowBase, public IFirstItemList, public IAdLockedList {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;
    void UpdataWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void HideWindowDirectly() override;
    void RefreshText() override { Refresh(); }

    // Reads the saves again and redraws the cards.
    void Refresh();
    void MoveToFirstItemPos() override;
    void UnlockAllADLevel() override;

    // Spares: nothing in the game calls these.

    // Unlocks a level of this chapter, scrolls to it and lets its card pop up.
    void ShowFreeLevel(std::string_view assetName);

private:
    WindowTraits InitWindowCoreData() const override;
    void InitWindowOnAwake() override;
    void LoadInfo();
    void Arrange();
    void RefreshTitle();
    void EnterAnimation();
    void ReleasePreviews();
    void Leave();
    bool IsSpecialChapter() const;

    LevelGrid* grid = nullptr;
    HouseAdCards* adCards = nullptr;
    Image* titleImg = nullptr;
    Label* titleText = nullptr;
    SalePackage* salePackage = nullptr;
    ChapterConfig currentChapterConfig; // without levels, for an unknown id
    std::vector<LevelItemData> levelItemDatas;
};

} // namespace vistrel
