#include "modes/cases/module/PrefsData.h"

#include "core/base/KeyValueUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Strings.h"
#include "modes/cases/module/BuildConfig.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel::cases {
namespace {

constexpr int full = BuildConfig::LOVE_COUNT;
constexpr int64_t interval = BuildConfig::HEART_TIME_DOWN;

constexpr const char* KEY_CUR_LEVEL = "bk_del_cur_level";
constexpr const char* KEY_RES_IS_PASS = "bk_del_level_is_pass_";
constexpr const char* KEY_RES_IS_GIFT = "bk_del_level_is_gift_";
constexpr const char* KEY_TIP_LEVEL = "bk_del_tip_level_";
constexpr const char* KEY_SHOW_CLICK_GUIDE = "bk_del_show_click_guide";
constexpr const char* KEY_GLOBAL_HEART = "bk_del_global_heart";
constexpr const char* KEY_GLOBAL_HEART_LAST_TIME = "bk_del_global_heart_last_time";

} // namespace

int PrefsData::GetCurLevel() {
    return KeyValueUtils::GetInt(KEY_CUR_LEVEL);
}

void PrefsData::UpCurLevel(int level) {
    KeyValueUtils::SetInt(KEY_CUR_LEVEL, level);
}

bool PrefsData::IsLevelPass(int level) {
    return KeyValueUtils::GetInt(Concat(KEY_RES_IS_PASS, level)) == 1;
}

void PrefsData::UpLevelPass(int level, bool isPass) {
    KeyValueUtils::SetInt(Concat(KEY_RES_IS_PASS, level), isPass);
}

bool PrefsData::IsLevelGift(int level) {
    return KeyValueUtils::GetInt(Concat(KEY_RES_IS_GIFT, level)) == 0;
}

void PrefsData::UpLevelGift(int level, bool isGet) {
    KeyValueUtils::SetInt(Concat(KEY_RES_IS_GIFT, level), isGet);
}

bool PrefsData::IsTipLevel(int resLevel, int childIndex) {
    return KeyValueUtils::GetInt(Concat(KEY_TIP_LEVEL, resLevel, "_", childIndex)) == 1;
}

void PrefsData::UpTipLevelState(int resLevel, int childIndex, bool isTip) {
    KeyValueUtils::SetInt(Concat(KEY_TIP_LEVEL, resLevel, "_", childIndex), isTip);
}

bool PrefsData::IsShowClickGuide() {
    return KeyValueUtils::GetInt(KEY_SHOW_CLICK_GUIDE, 1) == 1;
}

void PrefsData::UpShowClickGuideState(bool isShow) {
    KeyValueUtils::SetInt(KEY_SHOW_CLICK_GUIDE, isShow);
}

int PrefsData::GetGlobalHeart() {
    return std::clamp(KeyValueUtils::GetInt(KEY_GLOBAL_HEART), 0, full);
}

int PrefsData::AddGlobalHeart(int addCount) {
    const int count = std::clamp(GetGlobalHeart() + addCount, 0, full);
    KeyValueUtils::SetInt(KEY_GLOBAL_HEART, count);
    if (addCount < 0)
        PlReportHelper::ResUseReport("爱心", "in_level_prop", -addCount);
    return count;
}

int64_t PrefsData::GetGlobalHeartLastTime(int64_t now) {
    const int64_t saved = ParseInt64(KeyValueUtils::GetString(KEY_GLOBAL_HEART_LAST_TIME, "0")).value_or(-1);
    if (saved >= 0)
        return saved;
    UpGlobalHeartLastTime(now);
    return now;
}

void PrefsData::UpGlobalHeartLastTime(int64_t time) {
    KeyValueUtils::SetString(KEY_GLOBAL_HEART_LAST_TIME, Concat(time));
}

int64_t Hearts::CheckHeartTimeDown(int64_t now) {
    if (now < 0 || PrefsData::GetGlobalHeart() == full)
        return interval;
    const int64_t elapsed = now - PrefsData::GetGlobalHeartLastTime(now);
    // A clock that was set back takes nothing away.
    if (elapsed < 0) {
        PrefsData::UpGlobalHeartLastTime(now);
        return interval;
    }
    if (const int added = static_cast<int>(std::min<int64_t>(elapsed / interval, full)); added > 0)
        PrefsData::UpGlobalHeartLastTime(PrefsData::AddGlobalHeart(added) == full ? now : now - elapsed % interval);
    return interval - elapsed % interval;
}

void Hearts::Spend(int64_t now) {
    if (PrefsData::AddGlobalHeart(-1) == full - 1 && now >= 0)
        PrefsData::UpGlobalHeartLastTime(now);
}

void Hearts::Fill(int64_t now) {
    PrefsData::AddGlobalHeart(full);
    PlayerDataHelper::AddDelHeartCount(full);
    if (now >= 0)
        PrefsData::UpGlobalHeartLastTime(now);
}

std::string Hearts::Countdown(int64_t millis) {
    return Format("{0:00}:{1:00}", millis / 60'000, millis / 1000 % 60);
}

} // namespace vistrel::cases
