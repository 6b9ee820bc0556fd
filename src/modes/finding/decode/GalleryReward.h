#pragma once

#include <functional>
#include <string>

namespace vistrel {

namespace scenes {
class ShowingItem_Decode;
}

// The popup that hands out what a decode level wins for the museum. The window looks for it among its components.
// `head` is that of the level's asset name. A callback gets false when the next exhibit takes the popup over.
class GalleryReward {
public:
    using Callback = std::function<void(bool isLast)>;

    virtual void Clear() = 0;
    // Queues the curio of a goal. False when there is none, or the player has it.
    virtual bool ReadyShow(const std::string& head, int goalID, scenes::ShowingItem_Decode& entry, Callback done) = 0;
    // Shows the next queued curio; false when it does not.
    virtual bool Show() = 0;
    // Gives the player the level's painting, if there is one to win. It can be shown later.
    virtual void WinPainting(const std::string& head) = 0;
    // Shows the painting that has just been won; calls back at once when there is none.
    virtual void ShowPainting(Callback done) = 0;
    // One is shown, or about to be.
    virtual bool HasExhibit() const = 0;

protected:
    ~GalleryReward() = default;
};

} // namespace vistrel
