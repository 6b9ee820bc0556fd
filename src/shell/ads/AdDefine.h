#pragma once

namespace vistrel {

// The codes of the rewarded videos: what the player is watching for. A new video takes the next number.
struct AdDefine {
    static constexpr int AD_DecodeTrigger = 1102;
    static constexpr int AD_ShopGlass = 10001;
    static constexpr int AD_ShopTimer = 10002;
    static constexpr int AD_CheckIn = 10003;
    static constexpr int AD_Package = 10004;
    static constexpr int AD_Comeback = 10005;
    static constexpr int AD_UnlockHideLevel = 10006;
    static constexpr int AD_UnlockObjLevel = 10007;
    static constexpr int AD_UnlockDecodeLevel = 10008;
    static constexpr int AD_UnlockDifferentLevel = 10009;
    static constexpr int AD_AcquireFreeLevel_FindHide = 10010;
    static constexpr int AD_AcquireFreeLevel_Decode = 10011;
    static constexpr int AD_NextLevel_Decode = 10012;
    static constexpr int AD_PvpFail_Different = 10013;
    static constexpr int AD_LimitTime = 10014;
    static constexpr int AD_LimitTimeFailGetGlass = 10015;
    static constexpr int AD_WeekCard = 10016;
    static constexpr int AD_Scanner = 10017;
    static constexpr int AD_PetGashapon = 10018;
    static constexpr int AD_Pet2LevelUp = 10019;
    static constexpr int AD_Avatar2Hire = 10020;
    static constexpr int MuseumOfflineIncentiveVideo = 10021;
    static constexpr int AD_MuseumAvatarBook = 10022;
    static constexpr int AD_MuseumReduceTime = 10023;
    static constexpr int AD_MuseumUnlockFloor = 10024;
    static constexpr int AD_MuseumUnlockTable = 10025;
    static constexpr int AD_MuseumGift = 10026;
    static constexpr int AD_MuseumRichMan = 10027;
    static constexpr int AD_MuseumHelp = 10028;
    static constexpr int AD_MuseumThief = 10029;
    static constexpr int AD_MuseumStar = 10030;
    static constexpr int AD_MuseumPermanent = 10031;
    static constexpr int AD_MuseumUnlockNewTableFrame = 10032;
    static constexpr int AD_MuseumTaskDouble = 10033;
    static constexpr int AD_AcquireFreeLevel_FixGame = 10034;
    static constexpr int AD_TurnTable = 10035;
    static constexpr int AD_TimedOffer = 10036;
    static constexpr int AD_ReduceTime = 10037;
    static constexpr int AD_LimitTimeShell = 10038;
    static constexpr int AD_LimitTimePipelining = 10039;
    static constexpr int AD_UnlockLevel_GlassWindow = 10047;
    static constexpr int AD_Halloween = 10048;
    static constexpr int AD_Christmas = 10049;
    static constexpr int AD_PvpSkipWait = 10050;
    static constexpr int AD_Detective = 10051;
    static constexpr int AD_BigMap = 10052;
};

} // namespace vistrel
