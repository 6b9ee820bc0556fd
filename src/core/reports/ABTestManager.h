#pragma once

#include "core/base/ZuSingleton.h"
#include "host/MessageCallback.h"

#include <map>

namespace vistrel {

// Which variant of each running experiment this player gets, as a letter. The host assigns the letters of the cells
// in "Configs/ABTests"; developers set them in the setting "abTests.override". What the letters mean is in ABTests.h.
class ABTestManager : public ZuSingleton<ABTestManager>, public IMessageCallback {
public:
    // Registers the table's cells and asks the host for their letters. An answer that comes after the menu has stopped
    // waiting holds from the next start, so that no system changes its rules while it is open.
    void Initialize();

    bool HasTest() const { return !cells.empty(); }
    // "A" without an assignment.
    std::string GetOption(std::string_view key);
    // Of the last cell.
    std::string GetCurrentTestOption();

    // Offers a further step that the table's cells can name under "confirm": it runs when their letter has arrived.
    void SetConfirmStep(std::string name, Owner owner, Action step);

    // The host has answered.
    bool received = false;

    void OnMessageReceived(const Message& msg) override;

private:
    struct Cell {
        std::string key;
        std::vector<std::string> confirm;

        template <class F> friend void Describe(F& f, Cell& r) {
            f("key", r.key);
            f("confirm", r.confirm);
        }
    };

    void ReadCells();
    void Confirm(const Cell& cell);
    void Store(const std::string& key, const std::string& letter, bool holdsAtOnce);

    std::vector<Cell> cells;
    std::map<std::string, std::string, std::less<>> optionsOfThisRun; // where a later one is stored
    std::map<std::string, Action> confirmSteps;
    double answerDeadline = 0;
};

} // namespace vistrel
