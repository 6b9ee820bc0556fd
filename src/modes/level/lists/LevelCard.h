#pragma once

#include "modes/level/lists/LevelItemData.h"
#include "shell/menu/panels/LevelGrid.h"

#include <memory>
#include <string>
#include <vector>

namespace vistrel {

class Button;
class Image;
class Label;

// The card of one level in a list: preview, title, stars and lock. A tap plays the level, offers the video that opens
// it, or says what must come first. Its template uses "Parts/LevelCard". A card changes only the saves, and then has
// its list read them again.
class LevelCard : public Component {
public:
    // Such as "Level_3".
    static std::string NameOf(int levelID);
    static LevelGrid::Cell CellFor(std::string pattern, const LevelItemData& level, Action onChanged);

    void SetInfo(const LevelItemData& level, Action onChanged);
    const LevelItemData& Data() const { return *m_LevelData; }
    Button& GetPlayBtn() const { return *playButton; }

    void Wake() override;
    void OnDestroy() override;

protected:
    // The code of the video that the unlock window offers.
    virtual int UnlockVideo() const;
    virtual void RefreshDisplay();
    // Unlocks and saves this level, whatever the card shows by then.
    virtual Action UnlockAction() const;
    virtual void PlayButtonOnClick();
    void ShowLockedTip() const;

    Action onChanged;
    Button* playButton = nullptr;
    Label* levelnameText = nullptr;
    Label* hintText = nullptr;
    Node* lockImg = nullptr;
    Node* adImg = nullptr;
    Node* starsTf = nullptr;
    Image* showingImg = nullptr;
    void SetGrey(bool grey);

private:
    void SetShowingImage(bool fadeIn);

    // A new one for each level, so that the preview of the last one cannot arrive here.
    std::unique_ptr<LevelItemData> m_LevelData;
    Image* bgImg = nullptr;
    Label* m_Number = nullptr;
    Node* vicebgImg = nullptr;
    Node* newImg = nullptr;
    Node* m_Play = nullptr;
    Node* m_Passed = nullptr;
    Node* fullStarFrame = nullptr;
    std::vector<Node*> litStars;
};

// A card that offers a reward package once its level has three stars.
class PackageLevelCard : public LevelCard {
public:
    void Wake() override;

protected:
    // How the reports name the level.
    virtual std::string PackageName() const = 0;
    virtual std::string PackageLabel() const = 0;
    void RefreshDisplay() override;

private:
    void PackageButtonOnClick();

    Button* packageButton = nullptr;
};

} // namespace vistrel
