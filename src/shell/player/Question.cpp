#include "shell/player/Question.h"

#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "shell/player/QuestionnaireHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr float disabledAlpha = 0.45f;

std::string AdRemovalPrice() {
    const auto& prices = ConfigurationManager::I().priceConfigs;
    const PriceConfig* row = FindRow(prices, &PriceConfig::sku, SystemDefine::SkuTakeoutad());
    return row ? row->price : "$1.99";
}

} // namespace

void Question::Wake() {
    config = QuestionnaireHelper::GetQuestion(id);
    if (!config)
        throw std::invalid_argument(Concat("The survey has no question ", id));

    Node& list = *Child("Options");
    Node& pattern = list.ChildAt(0);
    for (const QuestionConfig::Option& option : config->options) {
        Node& row = pattern.Clone(list);
        row.name = Concat(option.id);
        Toggle* toggle = list.Child<Toggle>(row.name);
        toggle->onChanged.Add(this, [this](bool) { OnOptionChanged(); });
        options.push_back({option.id, toggle});
    }
    pattern.SetActive(false);
    RefreshText();
}

std::vector<int> Question::GetSelectedOptions() const {
    std::vector<int> ids;
    for (const QuestionnaireOption& option : options)
        if (option.toggle->IsOn())
            ids.push_back(option.id);
    return ids;
}

void Question::RefreshText() {
    if (!config)
        return; // its page has not been shown yet
    Child<Label>("Title")->SetText(GameUtility::GetFormattedText(config->titleKey, AdRemovalPrice()));
    for (size_t i = 0; i < options.size(); ++i)
        options[i].toggle->GetNode().Child<Label>("Text")->SetText(GameUtility::GetText(config->options[i].textKey));
}

void Question::OnOptionChanged() {
    const bool isFull = config->maxOption > 0 && std::ssize(GetSelectedOptions()) >= config->maxOption;
    for (const QuestionnaireOption& option : options) {
        const bool canChange = !isFull || option.toggle->IsOn();
        option.toggle->interactable = canChange;
        option.toggle->GetNode().GetOrAdd<CanvasGroup>().alpha = canChange ? 1 : disabledAlpha;
    }
    Invoke(optionAction);
}

} // namespace vistrel
