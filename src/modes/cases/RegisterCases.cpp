#include "modes/cases/RegisterCases.h"

#include "core/base/StartUp.h"
#include "core/content/CheckedTable.h"
#include "core/time/TimeUtility.h"
#include "engine/scene/Templates.h"
#include "modes/cases/list/DetectiveRect.h"
#include "modes/cases/list/HomeList.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "modes/cases/module/PrefsData.h"
#include "modes/cases/module/Spares.h"
#include "modes/cases/module/Widgets.h"
#include "modes/cases/play/DetectiveGame.h"
#include "modes/cases/play/GameMain.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/VideoPayouts.h"

namespace vistrel::cases {

// A video that names no case was for hearts.
static void PayVideo(const IncentiveVideoMessage& video) {
    if (const std::optional<int> listIndex = ParseInt(video.Subject()))
        HomeItem::Unlock(*listIndex);
    else
        Hearts::Fill(TimeUtility::TickCountms());
}

// The video of a case's reward names the case, as ShowPassLevelPackage has said.
static void MarkGift(const IncentiveVideoMessage& video) {
    const std::string gift = video.Subject(), mode = Concat(Bridge::ModeName, "-");
    if (video.VideoName == AdDefine::AD_Package && gift.starts_with(mode))
        if (const std::optional<int> listIndex = ParseInt(gift.substr(mode.size())))
            PrefsData::UpLevelGift(*listIndex, true);
}

void RegisterCases() {
    VideoPayouts::I().Add(AdDefine::AD_Detective, PayVideo);
    StartUp::I().Add([] { AdManager::I().onVideoGranted.Add(AdManager::I(), MarkGift); });
    Templates& templates = Templates::I();
    templates.Register<BuildConfig>("Cases.BuildConfig");
    templates.Register<CircleView>("Cases.CircleView");
    templates.Register<DetectiveRect>("Cases.DetectiveRect");
    templates.Register<DetectiveGame>("Cases.DetectiveGame");
    templates.Register<GameMain>("Cases.GameMain");
    templates.Register<HomeItem>("Cases.HomeItem");
    templates.Register<HomeItemAd>("Cases.HomeItemAd");
    templates.Register<HomeList>("Cases.HomeList");
    templates.Register<LangLabel>("Cases.LangLabel");
    templates.Register<MainScript>("Cases.MainScript");
    templates.Register<MaskImage>("Cases.MaskImage");
    templates.Register<ScrollRectPro>("Cases.ScrollRectPro");
    templates.Register<VideoButton>("Cases.VideoButton");
    ContentChecks::I().Add(CheckCases);
    RegisterCaseCommands();
}

} // namespace vistrel::cases
