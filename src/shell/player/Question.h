#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace vistrel {

class Toggle;
struct QuestionConfig;

// One question in a survey window. Its template has a label "Title" and, under "Options", one toggle with a label
// "Text", which is copied for each option of the question.
class Question : public Component {
public:
    int id = 0;          // of its row in the survey's table
    Action optionAction; // runs whenever an option is switched

    bool Complete() const { return !GetSelectedOptions().empty(); }
    // Their ids, in the order of the options.
    std::vector<int> GetSelectedOptions() const;
    void RefreshText();

    void Wake() override;

    template <class F> friend void Describe(F& f, Question& r) { f("id", r.id); }

private:
    struct QuestionnaireOption {
        int id;
        Toggle* toggle;
    };

    void OnOptionChanged();

    const QuestionConfig* config = nullptr;
    std::vector<QuestionnaireOption> options;
};

} // namespace vistrel
