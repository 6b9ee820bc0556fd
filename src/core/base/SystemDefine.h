#pragma once

#include "core/base/GameType.h"
#include "engine/base/Single.h"
#include "host/Codes.h"

#include <string>

namespace vistrel {

// What the whole game shares: keys and paths, the level that was opened last (through I()), the one-time
// tutorial and purchase flags, and the size of the screen in design units.
struct SystemDefine : Single<SystemDefine>, HostCodes {
    GameType CurrentGameType = GameType::None;
    int CurrentChapterID = 0;
    int CurrentLevelID = 0;

    // True while the tutorial is still to be shown.
    static bool HasTutorial(int id);
    static std::string GetTutorialStr(int id);
    static void WriteTutorial(int id);

    // The opposite question: true once it is done.
    static bool CompletedMuseumTutorial(int id);
    static std::string GetMuseumTutorialStr(int id);
    static void WriteMuseumTutorial(int id);
    static void ResetMuseumTutorial(int id);

    static bool IsWidthScaler();
    static float RealWidth();
    static float RealHeight();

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

    // Analytics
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

    // Spares: nothing in the game calls these.
    static void ResetTutorial(int id);
    static float GetRealScale();
    // The extra zoom for a screen of this width to height.
    static float CalculateZoomValue(float currentScale);
};

} // namespace vistrel
