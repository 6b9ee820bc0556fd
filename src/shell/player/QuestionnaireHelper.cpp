#include "shell/player/QuestionnaireHelper.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/ReadTable.h"
#include "host/VexelAgent.h"
#include "host/text/I18n.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

template <class F> void Describe(F& f, QuestionConfig::Option& r) {
    f("id", r.id);
    f("textKey", r.textKey);
}

template <class F> void Describe(F& f, QuestionConfig& r) {
    f("id", r.id);
    f("titleKey", r.titleKey);
    f("maxOption", r.maxOption);
    f("options", r.options);
}

namespace {

struct QuestionTable : Single<QuestionTable> {
    const std::vector<QuestionConfig> rows = ReadResourcesCfg<std::vector<QuestionConfig>>("SurveyConfig");
};

bool IsSubmitted() {
    return KeyValueUtils::HasKey(SystemDefine::QUESTIONNAIRE_HAS_SUBMIT);
}

bool WasOpened(const QuestionnaireInfo& info) {
    return KeyValueUtils::HasKey(SystemDefine::Questionnaire) &&
           KeyValueUtils::GetString(SystemDefine::Questionnaire) == info.id;
}

// In the player's language, else in English. It comes from outside, so nothing but a web address will do.
std::optional<std::string> LinkOf(const QuestionnaireInfo& info) {
    for (const SystemLanguageExtend& language : {I18n::I().CurrentLanguageExtend(), SystemLanguageExtend::English}) {
        const auto link = info.url.find(std::string(language.Name));
        if (link != info.url.end() && (link->second.starts_with("https://") || link->second.starts_with("http://")))
            return link->second;
    }
    return std::nullopt;
}

} // namespace

bool QuestionnaireHelper::IsOffered(const std::optional<QuestionnaireInfo>& info, bool openURL) {
    const bool switchedOn = (info && info->switch_on) || KeyValueUtils::GetInt(SystemDefine::ShowQuesionSaveKey) != 0;
    if (!switchedOn || IsSubmitted())
        return false;
    return !openURL || (info && LinkOf(*info) && !WasOpened(*info));
}

void QuestionnaireHelper::Open(const std::optional<QuestionnaireInfo>& info, bool openURL) {
    if (!openURL)
        return UICenterMasterManager::I().ShowWindow(WindowID_Questionnaire);
    const std::optional<std::string> link = info ? LinkOf(*info) : std::nullopt;
    if (!link)
        return;
    VexelAgent::SendMessage(SystemDefine::OpenUrl, 0, *link);
    KeyValueUtils::SetString(SystemDefine::Questionnaire, info->id);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::Questionnaire);
}

bool QuestionnaireHelper::Submit(const std::vector<int>& optionIDs) {
    if (IsSubmitted())
        return false;
    const std::string answers = ToJsonText(optionIDs);
    Debuger::Log("Vexel:问卷调查:", answers);
    GameUtility::UmengAdjust("Questionnaire", "data", answers);
    KeyValueUtils::SetFlag(SystemDefine::QUESTIONNAIRE_HAS_SUBMIT);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::Questionnaire);
    return true;
}

const QuestionConfig* QuestionnaireHelper::GetQuestion(int id) {
    return FindRow(QuestionTable::I().rows, &QuestionConfig::id, id);
}

} // namespace vistrel
