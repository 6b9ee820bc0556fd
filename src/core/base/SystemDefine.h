#pragma once

#include "core/base/GameType.h"
#include "engine/base/Single.h"

#include <string>

namespace vistrel {

// What the whole game shares: message ids, keys and paths, the level that was opened last (through I()), the one-time
// tutorial and purchase flags, and the size of the screen in design units.
struct SystemDefine : Single<SystemDefine> {
    GameType CurrentGameType = GameType::None;
    int CurrentChapterID = 0;
    int CurrentLevelID = 0;

    // True while the tutorial is still to be shown.
    static bool HasTutorial(int id);
    static std::string GetTutorialStr(int id);
    static void WriteTutorial(int id);
    static void ResetTutorial(int id);

    // The opposite question: true once it is done.
    static bool CompletedMuseumTutorial(int id);
    static std::string GetMuseumTutorialStr(int id);
    static void WriteMuseumTutorial(int id);
    static void ResetMuseumTutorial(int id);

    static bool IsWidthScaler();
    static float RealWidth();
    static float RealHeight();
    static float GetRealScale();
    // The extra zoom for a screen of this width to height.
    static float CalculateZoomValue(float currentScale);

    // The products whose id an AB test chooses.
    static std::string SkuInfiniteGlass();
    static std::string SkuPackage();
    static std::string SkuTakeoutad();

    // True until it has been bought.
    static bool IsFirstPurchase();
    static void WriteFirstPurchase();
    static bool IsNewwelfare();
    static void WriteNewwelfare();
    static bool IsOldPlayer();

    static constexpr int CurrentInfoVersion = 1;
    static constexpr float CheckIncentiveVideoInterval = 3;
    static constexpr char separatorChar = '_';
    static constexpr float StandardScale = 0.5625f;
    static constexpr float MaxScale = 0.75f;
    static constexpr float TotalZoomScaleValue = 0.2f;

    // Host messages
    static constexpr int ADListCode = 1001;
    static constexpr int RefreshADCode = 1002;
    static constexpr int GetPriceCode = 1003;
    static constexpr int PurchaseCode = 1004;
    static constexpr int GradeCode = 1005;
    static constexpr int FeedbakCode = 1006;
    static constexpr int SendPassedLevel = 1008;
    static constexpr int AdjustCode = 1009;
    static constexpr int PolicyCode = 1010;
    static constexpr int ServiceyCode = 1011;
    static constexpr int HideBanner = 1012;
    static constexpr int TableADCallback = 1013;
    static constexpr int ConversionCode = 1014;
    static constexpr int IncentiveVideo = 1015;
    static constexpr int UnlockPet = 1016;
    static constexpr int Logout = 1017;
    static constexpr int IncentiveVideoButtons = 1018;
    static constexpr int Firebase_Checkin = 1019;
    static constexpr int NewAdjust = 1020;
    static constexpr int SendException = 1021;
    static constexpr int AbTest = 1023;
    static constexpr int SendPassedLevelCount = 1025;
    static constexpr int ReceivePause = 1027;
    static constexpr int UMeng_Adjsut = 1029;
    static constexpr int ShowShare = 1030;
    static constexpr int OpenUrl = 1035;
    static constexpr int ReturnSwitch = 1036;
    static constexpr int GetSettingState = 1039;
    static constexpr int Oppo = 1040;
    static constexpr int AudioSwitch = 1041;
    static constexpr int SendGameState = 1046;
    static constexpr int PropsConsumption = 1047;
    static constexpr int RetentionDay = 1048;
    static constexpr int OldPlayerRequire = 1050;
    static constexpr int Weekcard_OverDue = 1052;
    static constexpr int Weekcard_ReBuy = 1053;
    static constexpr int Scan_GetItemNum = 1054;
    static constexpr int Weekcard_NotExist = 1055;
    static constexpr int Weekcard_Free_Show = 1056;
    static constexpr int GetOnlineParameter = 1057;
    static constexpr int ShowWechatBtn = 1058;
    static constexpr int CheckDirtyWord = 1059;
    static constexpr int GetCurrentVersion = 1061;
    static constexpr int FireBaseTapper = 1062;
    static constexpr int MoreGame = 1063;
    static constexpr int HideMoreGame = 1064;
    static constexpr int CheckNetWork = 1065;
    static constexpr int ModeOpenOrClose = 1066;
    static constexpr int ClassicPuzzleShake = 1067;
    static constexpr int HideTimeOutCertificationBtn = 1068;
    static constexpr int HideCertificationCloseBtn = 1069;
    static constexpr int VexelDebugLog = 1070;
    static constexpr int HasSaveFile = 1071;
    static constexpr int ShowComment = 1072;
    static constexpr int GetSelfADHeight = 1073;
    static constexpr int ShowCustomFeedBack = 1074;
    static constexpr int ShowNativeAD = 1076;
    static constexpr int HideNativeAD = 1077;
    static constexpr int GetAppChannel = 1078;
    static constexpr int SendNotifyData = 1079;
    static constexpr int RequireNotifyData = 1080;
    static constexpr int CloseCommentVice = 1081;
    static constexpr int GameLoadOver = 1082;
    static constexpr int CheckNotifyOpen = 1083;
    static constexpr int OpenNotify = 1084;
    static constexpr int GetUserId = 1085;
    static constexpr int GoogleDownloadState = 1086;
    static constexpr int ShowQuestion = 1087;
    static constexpr int ShowLogin = 1088;
    static constexpr int CheckLogin = 1089;
    static constexpr int AdCallReport = 1090;
    static constexpr int SdkxInitOver = 1091;
    static constexpr int Restore = 1100;
    static constexpr int ListenNativeKey = 1101;
    static constexpr int DecodeIncentiveVideo = 1102;
    static constexpr int UMengModeIdleTime = 1105;
    static constexpr int SpecialGift = 1200;
    static constexpr int IOSGetSystemOpenTime = 1201;
    static constexpr int Account_Login = 5001;
    static constexpr int Account_GetXToken = 5002;
    static constexpr int Account_Unbind = 5003;

    // Analytics
    static constexpr int DEPTHREPORT_PAGE_OPEN = 3001;
    static constexpr int DEPTHREPORT_PAGE_CLOSED = 3002;
    static constexpr int DEPTHREPORT_STAGE = 3003;
    static constexpr int DEPTHREPORT_AD = 3004;
    static constexpr int DEPTHREPORT_MUSEUM = 3005;
    static constexpr int DEPTHREPORT_PUCHASE = 3006;
    static constexpr int DEPTHREPORT_PROPS = 3007;
    static constexpr int DEPTHREPORT_GOALTIEMSTEP = 3008;
    static constexpr int DEPTHREPORT_MUSEUMBTN = 3009;
    static constexpr int PL_PUBLIC_PROPERTY = 3010;
    static constexpr int PL_COMMON_KEY = 3011;
    static constexpr int KEY_VALUE_MSG = 3012;
    static constexpr const char* umengAdjust1 = "ab_network_def";

    // Products
    static constexpr const char* sku_glass5 = "inapp_find_1";
    static constexpr const char* sku_glass10 = "inapp_find_3";
    static constexpr const char* sku_glass20_2 = "inapp_find_2_2";
    static constexpr const char* sku_glass50 = "inapp_find_4";
    static constexpr const char* sku_timer5 = "inapp_time_1";
    static constexpr const char* sku_timer10 = "inapp_time_3";
    static constexpr const char* sku_timer20_2 = "inapp_time_2_2";
    static constexpr const char* sku_timer50 = "inapp_time_4";
    static constexpr const char* sku_scanner10 = "inapp_scanner_10";
    static constexpr const char* sku_scanner20 = "inapp_scanner_20";
    static constexpr const char* sku_scanner50 = "inapp_scanner_50";
    static constexpr const char* sku_takeoutad = "noads";
    static constexpr const char* sku_takeoutad_b = "noads_b";
    static constexpr const char* sku_infinite_glass = "inapp_infinite_glass";
    static constexpr const char* sku_infinite_glass_b = "inapp_infinite_glass_b";
    static constexpr const char* sku_infinite_glass_only = "inapp_infinite_glass_only";
    static constexpr const char* sku_vip = "vip";
    static constexpr const char* sku_package = "inapp_sale";
    static constexpr const char* sku_package_b = "inapp_sale_b";
    static constexpr const char* sku_newwelfare = "inapp_gift_once";
    static constexpr const char* sku_salepkg = "inapp_gift_time";
    static constexpr const char* sku_weekcard = "inapp_weekly_1";

    // Preference keys
    static constexpr const char* HasTakeoutAD = "takeout";
    static constexpr const char* HasInfiniteGlass = "Infinite_Glass";
    static constexpr const char* HasVip = "vip";
    static constexpr const char* FirstPurchase = "firstPurchase";
    static constexpr const char* Newwelfare = "newwelfare";
    static constexpr const char* ShowQuesionSaveKey = "ShowQuestion_SaveKey";
    static constexpr const char* ShowCommentKey = "CheckNeedComment";
    static constexpr const char* WEEKCARD_FREE_SHOW_KEY = "Weekcard_Free_Show_Key";
    static constexpr const char* WEEKCARD_FREE_COUNT = "WeekCard_Free_Count";
    static constexpr const char* NEW_GAMER_SCANNER = "New_Gamer_Scanner";
    static constexpr const char* DecodeVideoCountSaveKey = "DecodeVideoCountSaveKey";
    static constexpr const char* FirstTime_ChangeItem_Key = "FirstTime_ChangeItem";
    static constexpr const char* DecodeClearOnce = "DecodeClearOnce";
    static constexpr const char* PLAYER_HAVE_SAVE_FILE = "Player_HasSaveFile";
    static constexpr const char* FirstComment = "firstcomment";
    static constexpr const char* SecondComment = "secondcomment";
    static constexpr const char* Commented = "commented";
    static constexpr const char* AD_SHORTGOAL_INTERSTITIAL = "AD_ShortGoal_Interstitial";
    static constexpr const char* AD_SHORTGOAL_INSPIRING = "AD_ShortGoal_Inspiring";
    static constexpr const char* FACEBOOK_WINDOW_SHOW = "Facebook_Window_Show";
    static constexpr const char* FACEBOOK_CLICKED = "facebook_clicked";
    static constexpr const char* Questionnaire = "Questionnaire";
    static constexpr const char* QUESTIONNAIRE_HAS_SUBMIT = "Questionnaire_Has_Submit";
    static constexpr const char* Player_Type = "Player_Type";
    static constexpr const char* Tutur_Different = "Tutur_Different";
    static constexpr const char* Tutur_FindObj = "Tutur_FindObj";

    // Notifications
    static constexpr const char* NotifyEventID_1 = "Notify_1";
    static constexpr const char* NotifyEventID_2 = "Notify_2";
    static constexpr const char* NotifyEventID_3 = "Notify_3";
    static constexpr const char* NotifyEventID_4 = "Notify_4";

    // House-ad lists
    static constexpr const char* adlist_findobj_free = "findobj_free";
    static constexpr const char* adlist_findobj_ad = "findobj_ad";
    static constexpr const char* adlist_chapter = "chapter_findhide";
    static constexpr const char* adlist_findhide = "findhide";
    static constexpr const char* adlist_different_free = "different_free";
    static constexpr const char* adlist_different_ad = "different_ad";
    static constexpr const char* adlist_story = "story";

    // Tables
    static constexpr const char* Path_LocalFindObjConfig = "Configs/WebFindObjConfig_Android";
    static constexpr const char* Path_LocalFindHideConfig = "Configs/WebFindHideConfig_Android";
    static constexpr const char* Path_LocalDecodeConfig = "Configs/WebDecodeConfig_Android";
    static constexpr const char* Path_LocalDecodeConfig_old = "Configs/WebDecodeConfig_Android_old";
    static constexpr const char* Path_LocalDifferentConfig = "Configs/WebDifferentConfig_Android";
    static constexpr const char* Path_LocalBigMapConfig = "Configs/BigMapConfig_I";
    static constexpr const char* Path_LocalBigMapPassLevelConfig = "Configs/BigMapPassLevelConfig_I";
    static constexpr const char* Path_LocalDecodeU18Config = "Configs/WebDecodeConfig_V_Inland_U18";
    static constexpr const char* Path_SpriteTagsConfig_1 = "SpriteTagsConfig_1.csv";
    static constexpr const char* Path_SpriteTagsConfig_2 = "SpriteTagsConfig_2.csv";
    static constexpr const char* Path_SpriteTagsConfig_3 = "SpriteTagsConfig_3.csv";
    static constexpr const char* Path_SpriteTagsConfig_Infinite = "SpriteTagsConfig_infinite.csv";
};

} // namespace vistrel
