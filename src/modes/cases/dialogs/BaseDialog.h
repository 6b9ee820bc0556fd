#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Templates.h"
#include "modes/cases/module/BuildConfig.h"
#include "modes/cases/module/GlobalManager.h"

namespace vistrel::cases {

// A pop-up of the play screen, which the window manager does not know. It grows in, and goes on a tap beside it, the
// back key or one of its buttons; "Close" and "Continue" need no code. Then its end step runs, and after that the
// action of its dismissal.
class BaseDialog : public Component, public OnReturnLogicCallback {
public:
    // What sets one kind of dialog apart.
    struct Traits {
        const char* templateName;
        const char* pageSuffix;
        const char* showClip = Sounds::dialog_show; // null for none
        Vec2 defaultSize{940, 1600};
        bool cantouchOutCancel = true;
    };

    // Does nothing while it is closing already.
    void OnDismiss(Action action = {});
    void OnReturnLogic() override;

protected:
    // Makes a T from its `traits`, and shows it.
    template <class T> static T& Create(Node& parent) {
        T& dialog =
            Templates::I().Instantiate(PathConstant::GetDialogPath(T::traits.templateName), parent).template Add<T>();
        dialog.Show(T::traits);
        return dialog;
    }

    // For the button of that name; it is deaf once the dialog is closing.
    void OnClick(std::string_view name, Action action);
    void SetText(std::string_view field, std::string text);

    // It has grown to its full size, or leaves before that.
    virtual void ShowEnd();
    virtual Tween Leave();

    Node* animationObj = nullptr;
    Action hideEnd;

private:
    void Show(const Traits& traits);
    float FitScale(Vec2 defaultSize) const;

    std::string pageName;
    Tween entry;
    bool isClose = false;
    bool isClickBack = false; // the back key closes it
};

} // namespace vistrel::cases
