#pragma once

namespace vistrel {

// The keys of the messages between the game and its host, as both sides know them.
struct HostCodes {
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
};

} // namespace vistrel
