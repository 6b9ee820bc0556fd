#pragma once

#include "core/base/PlAreaID.h"
#include "engine/data/Json.h"

namespace vistrel {

// The analytics events and user properties, on their way to the host. An empty text stands for none.
class PlReportHelper {
public:
    // How a level or a step was finished.
    enum Flag { Normal = 1, Tools = 2, SkipAd = 3, SkipTools = 4 };

    static void SendCommonMessage(std::string_view eventName, Json::Members parameters = {});
    static void SendKeyValueMessage(std::string_view key, std::string_view value, int state, std::string_view type);

    // Says where the player is, and plays the music of that area.
    static void PublicContentReport(PlAreaID area, std::optional<std::string> sceneId = {}, int pos = -1);
    static PlAreaID GetAreaIDByModeType(int modeType, int gameType);

    static void LevelStartReport();
    static void LevelCompleteReport(int flag, int seconds, int score);
    static void LevelFailedReport(int seconds);
    static void LevelExitReport(int seconds);
    static void LevelRestartReport(int seconds);
    static void LevelStepReport(int flag, std::string_view stepId, int order, int seconds = 0);
    static void LevelStepFailedReport(std::string_view stepId, int order);
    // Once for each key. Type 2 is a skip.
    static void LevelPassedReport(int type, std::string_view key);
    // Once for each level, until the reset.
    static void LevelDownloadReport(bool success, PlAreaID area, std::string_view assetName);
    static void ResetLevelDownLoadReport();

    // With a resEvtId the gain is reported as part of that package.
    static void ResGetReport(std::string_view resEvtKey, std::string_view resId, int amount,
                             std::string_view resEvtId = {});
    static void ResUseReport(std::string_view resId, std::string_view resEvtKey, int amount,
                             std::string_view stepId = {}, int order = -1);
    static void PropReport(int type, int resId, std::string_view key, int64_t value, std::string_view subKey);

    static void BtnClickReport(std::string_view id, int flags = -1);
    static void WindowShowReport(std::string_view id);
    static void TipsFeedbackReport(std::string_view target, std::string_view language, std::string_view button = {});
    static void LoginReport(int progre, int adCount, std::string_view loginType, bool isLogin);

    static void MuseumReport(std::string_view eventName, std::string_view target, std::string_view flags = {});
    // A step of the museum's guide, 1 to 10.
    static void ArtBtnClickReport(int step);
    static void MuseumTimeCostReport(int seconds);

    // The download of the level package. 1: started; 2: ended; 3: failed.
    static void DownLoadCouting(int state);
    // Each state counts once in the life of an install. Here 1 is success; from the store, 0 is.
    static void ChangeFirebaseDownloadState(int state);
    static void ChangeGoogleDownloadState(int state);

    static std::string GetGlassADIdByAreaID(PlAreaID area);
    static std::string GetThreeStarPackageADKey(PlAreaID area);
};

} // namespace vistrel
