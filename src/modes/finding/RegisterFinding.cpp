#include "modes/finding/RegisterFinding.h"

#include "engine/scene/Templates.h"
#include "modes/finding/FindingCommands.h"
#include "modes/finding/FindingModes.h"
#include "modes/finding/Guides.h"
#include "modes/finding/decode/AcquireGalleryItem.h"
#include "modes/finding/decode/DecodeCommands.h"
#include "modes/finding/decode/DecodeGuides.h"
#include "modes/finding/decode/DecodeItem.h"
#include "modes/finding/decode/DecodeRect.h"
#include "modes/finding/differences/DifferentGameWindow.h"
#include "modes/finding/differences/DifferentRect.h"
#include "modes/finding/festivals/Festival.h"
#include "modes/finding/festivals/FestivalCommands.h"
#include "modes/finding/festivals/FestivalGuides.h"
#include "modes/finding/hidden/ChapterItem.h"
#include "modes/finding/hidden/FindHideGameWindow.h"
#include "modes/finding/hidden/FindHideItem.h"
#include "modes/finding/hidden/FindHideRect.h"
#include "modes/finding/hidden/UIChapterWindow.h"
#include "modes/finding/objects/FindObjGameWindow.h"
#include "modes/finding/objects/FindObjItem.h"
#include "modes/finding/objects/FindObjRect.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoPayouts.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_FourthMode, "FourthMode", ClassOf<class FindHideGameWindow>},
    {WindowID_SeventhMode, "SeventhMode", ClassOf<class UISeventhModeWindow>},
    {WindowID_SixthMode, "SixthMode", ClassOf<class FindObjGameWindow>},
    {WindowID_EighthMode, "EighthMode", ClassOf<class DifferentGameWindow>},
    {WindowID_Chapter, "Chapter", ClassOf<class UIChapterWindow>},
    {WindowID_HalloweenThemeWindow, "HalloweenThemeWindow", ClassOf<class UIHalloweenThemeWindow>},
    {WindowID_FestivalChapter, "FestivalChapter", ClassOf<class UIFestivalChapterWindow>},
    {WindowID_ChristmasThemeWindow, "ChristmasThemeWindow", ClassOf<class UIChristmasThemeWindow>},

    // Spares: nothing in the game opens these.
    {WindowID_FestivalGuidWindow, "FestivalGuidWindow", ClassOf<class UIFestivalGuidWindow>},
};

namespace {

void AddVideoPayouts() {
    VideoPayouts& videos = VideoPayouts::I();
    videos.Add(AdDefine::AD_AcquireFreeLevel_FindHide, [](const IncentiveVideoMessage&) {
        AcquirePicHelper::EarlyAcquireFindHideLevel();
        RedDotHelper::RedDotEvent::Trigger(RedDotHelper::FindItemRect);
    });
    videos.Add(AdDefine::AD_AcquireFreeLevel_Decode, [](const IncentiveVideoMessage& video) {
        DecodeItem::RealEarlyAcquire(ParseInt(video.Subject()).value_or(0));
    });
    for (const Festival* festival : {&Festival::halloween, &Festival::christmas})
        videos.Add(festival->videoId, [festival](const IncentiveVideoMessage& video) {
            festival->PayVideo(ParseInt(video.Subject()).value_or(0));
        });
}

} // namespace

void RegisterFinding() {
    WindowTable::I().Add(windows);
    for (const LevelMode* mode : {&findObjMode, &findHideMode, &differentMode, &decodeMode, &festivalMode})
        LevelModes::I().Add(*mode);
    AddVideoPayouts();
    RegisterFindingGuides();
    RegisterFindingCommands();
    RegisterDecodeCommands();
    RegisterDecodeGuides();
    RegisterFestivalCommands();
    RegisterFestivalGuides();

    Templates& templates = Templates::I();
    templates.Register<AcquireGalleryItem>("AcquireGalleryItem");
    templates.Register<ChapterItem>("ChapterItem");
    templates.Register<DecodeItem>("DecodeItem");
    templates.Register<DecodeRect>("DecodeRect");
    templates.Register<DifferentItem>("DifferentItem");
    templates.Register<DifferentRect>("DifferentRect");
    templates.Register<FindHideItem>("FindHideItem");
    templates.Register<FindHideRect>("FindHideRect");
    templates.Register<FindHideSpChapter>("FindHideSpChapter");
    templates.Register<FindObjItem>("FindObjItem");
    templates.Register<FindObjRect>("FindObjRect");
}

} // namespace vistrel
