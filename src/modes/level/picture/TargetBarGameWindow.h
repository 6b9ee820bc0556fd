#pragma once

#include "engine/base/Ref.h"
#include "engine/draw/Sprite.h"
#include "modes/level/picture/PictureGameWindow.h"

namespace vistrel {

class BoosterCount;
class ItemBase;
class Node;
class Scanner;
class ShowingItem_FindObj;
class TargetBar;
class TargetTip;

// A picture level whose targets are listed in a bar below it. Stars fly to the bar, its entries offer the magnifier,
// and there is a scanner. Its template uses "Parts/TargetBarLevel".
class TargetBarGameWindow : public PictureGameWindow {
public:
    using PictureGameWindow::PictureGameWindow;

    // Null when there is none.
    ShowingItem_FindObj* GetShowingItemForID(int id) const;
    void MoveShowingItemToCenter(const ShowingItem_FindObj& entry, Action onComplete = {});

    void RefreshText() override;

protected:
    void AddTarget(SpriteClip& target, SpritePtr icon);
    void InitWindowOnAwake() override;
    void ShowFind(SpriteClip& target, bool passed) override;

private:
    void ShowEarlierFind(SpriteClip& target) override;
    void Land(ShowingItem_FindObj& entry, bool passed);
    void OnPlayStarted() override;
    void EndPlay() override;

    void RefreshPropsCount() override;
    void ShowTipWindow(ShowingItem_FindObj& entry);
    void CloseTipWindow() override;
    void TipWindowBtnOnClick();
    void MarkItem(ItemBase& item) override;
    void CloseGlassToolView() override;
    void ScannBtnOnClick();

    TargetBar* m_Bar = nullptr;
    TargetTip* m_Tip = nullptr;
    Scanner* m_Scanner = nullptr;
    BoosterCount* m_TipCount = nullptr;
    BoosterCount* m_ScanCount = nullptr;
    Node* m_Rings = nullptr;
};

} // namespace vistrel
