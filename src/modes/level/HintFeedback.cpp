#include "modes/level/HintFeedback.h"

#include "host/text/I18n.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

void AskForHintFeedback(std::string hint, TipsFeedBackMsg about, Action onSent) {
    about.language = I18n::I().CurrentLanguageExtend().Name;
    const auto thank = [onSent = std::move(onSent)] {
        GameUtility::ShowTip(GameUtility::GetText("Feedback_tips_11"));
        Invoke(onSent);
    };
    UICenterMasterManager::I().ShowWindow(
        WindowID_TipsFeedBack2Window,
        TipsFeedBackContextData{.tips = std::move(hint), .msg = std::move(about), .submitCallback = thank});
}

} // namespace vistrel
