#pragma once

#include "host/MessageCallback.h"
#include "modes/level/lists/CardLook.h"
#include "shell/menu/panels/LevelGrid.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

class ADItem;

// The house-ad cards of one list: those of the game's own rotation, and those that the host sends under the list's tag.
class HouseAdCards : public Component, public IMessageCallback {
public:
    struct Style {
        std::string tag;
        std::string pattern; // the cards' template
        std::string logText; // of a card's position
        int firstSlot = 1;   // the id of the list's first place
        bool showvice = true;
        CardLook look = CardLook::Normal;
        bool takesSingleUpdates = true; // else the host can only replace all its cards
    };

    Style style;
    // The host has changed a card, so the list must be laid out anew.
    Action onChanged;

    // Places the rotation's cards before or among that many levels.
    void SetBlockADItems(int levelCount);
    void HideADItems();
    // Puts the shown cards among the levels' cells.
    void InsertInto(std::vector<LevelGrid::Cell>& cells);

    // It sits on the node of the list's LevelGrid.
    void Wake() override;
    void OnMessageReceived(const Message& msg) override;

private:
    void OnHostAdList(std::string_view text);
    void OnHostAd(int slot, std::string_view text);
    ADItem& GetADItem(std::optional<int> slot = {});

    LevelGrid* grid = nullptr;
    std::vector<ADItem*> adItems;
};

} // namespace vistrel
