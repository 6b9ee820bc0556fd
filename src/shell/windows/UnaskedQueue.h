#pragma once

#include "core/base/PopupGate.h"
#include "core/base/ZuSingleton.h"

#include <deque>

namespace vistrel {

// What comes unasked waits its turn here: gifts, late purchases, trouble with a save, offers, prompts, news of the
// museum, and the guides and lessons that start by themselves. One at a time, it is shown over a page on which nothing
// else is up; only gifts and late purchases may cover a popup. What it gives is granted before: the queue only decides
// when the player hears of it.
//
// The answer to what the player has just asked for is shown at once and not added here.
class UnaskedQueue : public ZuSingleton<UnaskedQueue> {
public:
    // Opens a window or starts a guide. False when it is no longer due: its turn goes to the next one.
    using Show = std::function<bool()>;

    // It lapses with its owner.
    void Add(Owner owner, Show show);
    // A gift or a late purchase comes at once, also over a popup, unless a guide or a level runs.
    void ShowGift(Show show);
    // For what the player must know before the next level: it may cover a level's result, too.
    void AddUrgent(Show show);
    // A level's result has come up, as a window or over the menu. The next level may follow without a page in between.
    void OnResult(Node& node);

    // Held by whatever must not be covered and is neither a popup nor a level's window, such as a guide.
    PopupGate gate;

    // Nothing waits, and nothing is up that must not be covered.
    bool IsIdle() const { return entries.empty() && IsFree(); }

    void LateUpdate() override;

private:
    struct Entry {
        Owner owner;
        Show show;
        bool isUrgent = false;
    };

    void ShowUrgent();

    bool IsFree() const;

    std::deque<Entry> entries;
    Ref<Node> result;
    bool isShowing = false;
    float freeSeconds = 0;   // since a window was last in front of the page
    float resultSeconds = 0; // since the result has come up
};
extern template class ZuSingleton<UnaskedQueue>;

} // namespace vistrel
