#pragma once

#include "engine/base/Single.h"
#include "engine/scene/Node.h"
#include "shell/hub/WindowRoles.h"

#include <map>
#include <optional>
#include <span>

namespace vistrel {

struct Props;

// The five buttons of the bottom bar, from the left.
enum class ModeFamily { Decode, Detective, Museum, Find, Challenge };

// What opens a panel: so many passed decode levels.
struct PanelCondition {
    int (*levels)();
    std::string_view lockedKey; // a text with their number; none: the tip names the last of them
    std::string_view openedKey; // what the panel's guide says
};

struct PanelRow {
    int id;
    ModeFamily family;
    std::string_view name; // of its template under "Rect/"
    std::string_view titleKey;
    bool Props::* unlockFlag = nullptr; // none: always open
    PanelCondition opensAfter = {};
    std::string_view pageEvent;
    std::string_view visitedKey;   // a preference that exists once the panel has been shown
    std::string_view tutorKey;     // another
    bool (*isOffered)() = nullptr; // none: always
};

// The panels of the modes. Each is the template "Rect/NAME", with a BaseMenuRect on its root.
class MenuPanels : public Single<MenuPanels> {
public:
    MenuPanels();

    // Behind the others of its family.
    void Add(const PanelRow& row);
    static std::span<const PanelRow> Rows();
    // Null for an id that is no panel.
    static const PanelRow* Find(int id);

    // Those on offer, in the order of their tabs.
    static std::vector<int> InFamily(ModeFamily family);
    // Unlocked by the player.
    static bool IsOpen(int id);
    static bool IsOpen(ModeFamily family);

    const Node* Original(int id) const;
    // For tests: another template for a panel.
    void Substitute(int id, std::unique_ptr<Node> original);

private:
    std::vector<PanelRow> rows;
    std::map<int, std::unique_ptr<Node>> substitutes;
};
extern template class Single<MenuPanels>;

} // namespace vistrel
