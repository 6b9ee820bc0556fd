#include "modes/level/RatingPrompt.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr int firstAfterLevel = 5;
constexpr int secondAfterLevel = 9;
constexpr std::string_view lastAskedKey = "rate_20221118";

bool HasDayPassed() {
    return TimeUtility::TickCount() - PersistentDate::LoadPastTimestamp(lastAskedKey) >= DateTime::secondsPerDay;
}

} // namespace

bool RatingPrompt::TakeTurn(int levelID, bool goesToNextLevel) {
    if (KeyValueUtils::HasKey(SystemDefine::Commented))
        return false;
    if (!KeyValueUtils::HasKey(SystemDefine::FirstComment)) {
        if (levelID > firstAfterLevel)
            KeyValueUtils::SetFlag(SystemDefine::FirstComment);
        return levelID > firstAfterLevel;
    }
    const bool isDue = KeyValueUtils::HasKey(SystemDefine::SecondComment) ? goesToNextLevel && HasDayPassed()
                                                                          : levelID > secondAfterLevel;
    if (isDue) {
        KeyValueUtils::SetFlag(SystemDefine::SecondComment);
        PersistentDate::SaveDatetime(lastAskedKey);
    }
    return isDue;
}

bool RatingPrompt::ShowIfDue(int levelID, bool goesToNextLevel, PauseContextData context) {
    const Node* original = GameUtility::LoadUIResource("UICommentViceWindow2");
    if (!original || !GameUtility::MayInterrupt() || !TakeTurn(levelID, goesToNextLevel))
        return false;
    original->Clone(UICenterMasterManager::I().UITopWidowRoot()).Get<UIWindowBase>()->ShowWindow(std::move(context));
    return true;
}

} // namespace vistrel
