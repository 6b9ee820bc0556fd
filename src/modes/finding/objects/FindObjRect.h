#pragma once

#include "host/Message.h"
#include "shell/menu/bars/Entrance.h"
#include "shell/menu/panels/BaseMenuRect.h"

namespace vistrel {

class ADItem;
class FindObjItem;
class Label;
class LevelGrid;
struct IncentiveVideoMessage;

// The panel of the find-objects mode: a card for each level, house ads among them, and a last one that promises more.
// Scripts find a level's card as "FindObjRect/Level_1".
class FindObjRect : public BaseMenuRect, public IMessageCallback {
public:
    void Show(Action onComplete) override;
    void Hide() override;
    void MoveToFirstUnlockItem() override;
    void UnlockAllADLevel() override;

    void Wake() override;
    void OnMessageReceived(const Message& msg) override;

private:
    // Answers the first level that is marked as new, or null.
    FindObjItem* ReadInfo();
    void RemoveLevelItems();
    void SetBlockADItems();
    void OnHostAdList(std::string_view text);
    void OnHostAd(int slot, std::string_view text);
    ADItem& GetADItem(std::optional<int> slot = {});
    void HideADItems();
    void Arrange();
    void OnVideoGranted(const IncentiveVideoMessage& video);

    LevelGrid* grid = nullptr;
    Label* m_StarsText = nullptr;
    Node* unCompleteItem = nullptr;
    Entrance m_UrgeBtn;
    std::vector<FindObjItem*> levelItems;
    std::vector<ADItem*> _adItemsFree;
    bool hasNewLevel = false; // the new levels have been pointed out in this run
};

} // namespace vistrel
