#pragma once

#include "core/config/MuseumRecords.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "modes/finding/decode/GalleryReward.h"

#include <deque>
#include <optional>
#include <string>

namespace vistrel {

class CanvasGroup;
class Image;
class ItemBase;
class Label;
class Node;

// The popup of the decode window that hands the player an exhibit for the museum: a curio for a goal, a painting for
// three stars. An exhibit is saved as soon as it is won, so leaving the level cannot lose it.
class AcquireGalleryItem : public Component, public GalleryReward {
public:
    void Clear() override;
    bool ReadyShow(const std::string& head, int goalID, scenes::ShowingItem_Decode& entry, Callback done) override;
    bool Show() override;
    void WinPainting(const std::string& head) override;
    void ShowPainting(Callback done) override;
    bool HasExhibit() const override { return state != State::Hidden || !galleryItemsQueue.empty(); }

    void Wake() override;

    // Spares: the game shows no ad below the exhibit, and so has none to hide.
    void ShowNativeAD();
    void HideNativeAD();

private:
    struct GalleryItem {
        WebMuseumThingsConfig info;
        SpritePtr standIn; // shown when the museum has no picture of it
        Ref<ItemBase> entry;
        Callback done;
    };

    enum class State { Hidden, Opening, Open, Closing };

    void Present(GalleryItem item);
    void SetState(State next);
    void ShowExhibit();
    void CloseButtonOnClick();
    void Hide();
    bool IsPainting() const { return current.info.type == WebMuseumThingsConfig::painting; }

    Node* m_Popup = nullptr;
    Image* m_Mask = nullptr;
    CanvasGroup* m_Light = nullptr;
    CanvasGroup* m_Other = nullptr;
    Node* m_Exhibit = nullptr;
    Image* m_Picture = nullptr;
    Node* m_Frame = nullptr;
    Label* m_TitleText = nullptr;
    Label* m_NameText = nullptr;
    std::deque<GalleryItem> galleryItemsQueue;
    std::optional<WebMuseumThingsConfig> wonPainting; // and not shown yet
    GalleryItem current;
    State state = State::Hidden;
    Tween animation;

    // For the spares.
    bool showNativeAD = false;
};

} // namespace vistrel
