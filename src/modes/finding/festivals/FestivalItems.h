#pragma once

#include "modes/finding/festivals/Festival.h"
#include "modes/level/lists/LevelCard.h"

namespace vistrel {

// A level in a festival's list. While it waits for its time, it counts down and offers a video that opens it at once.
class FestivalLevelItem : public LevelCard {
public:
    // Days and hours, or a clock for the last day.
    static std::string TimeText(int64_t seconds);

    void RefreshTimeText();

    void Wake() override;

private:
    const Festival& Own() const { return *Festival::OfModeType(Data().modeType); }
    // None when it is open, or waits for other levels.
    std::optional<int64_t> SecondsLeft() const;
    int UnlockVideo() const override { return Own().videoId; }
    void RefreshDisplay() override;
    void PlayButtonOnClick() override;

    Node* m_CountDown = nullptr;
    Label* m_CountDownText = nullptr;
};

// A festival in the chapter list.
class FestivalChapterItem : public Component {
public:
    // A mode type that is no festival's leaves the card empty.
    void SetInfo(int modeType);

    void Wake() override;
    void OnDestroy() override;

private:
    const Festival* festival = nullptr;
    std::optional<LevelItemData> firstLevel; // whose preview it shows
};

} // namespace vistrel
