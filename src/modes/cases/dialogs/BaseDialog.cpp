#include "modes/cases/dialogs/BaseDialog.h"

#include "core/reports/AdjustHelper.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "modes/cases/module/AudioManager.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"

namespace vistrel::cases {
namespace {

constexpr float moveSeconds = 0.3f;
constexpr int pageType = 3;

} // namespace

void BaseDialog::Show(const Traits& traits) {
    animationObj = Child("Container");
    pageName = Concat(Bridge::FLAG, traits.pageSuffix);
    if (traits.showClip)
        AudioManager::PlaySound(traits.showClip);
    const bool canCancel = traits.cantouchOutCancel;
    for (const char* name : {"Backdrop", "Close", "Continue"})
        if (canCancel && GetNode().FindBelow(name))
            OnClick(name, [this] { OnDismiss(); });

    GlobalManager::I().AddReturnLogic(this);

    const float scale = FitScale(traits.defaultSize);
    CanvasGroup& group = GetNode().GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    animationObj->SetScale(scale / 2);
    entry = tween::Sequence(this)
                .Append(tween::Fade(group, 1, moveSeconds))
                .Join(tween::Scale(*animationObj, scale, moveSeconds).SetEase(Ease::OutBack))
                .OnComplete([this, canCancel] {
                    isClickBack = canCancel;
                    ShowEnd();
                });
}

float BaseDialog::FitScale(Vec2 defaultSize) const {
    constexpr float tabletAspect = 1080.f / 1900;
    const Vec2 design = Screen::designSize;
    const float aspect = Screen::I().pixelSize.x / Screen::I().pixelSize.y;
    const Vec2 share{defaultSize.x / design.x, defaultSize.y / design.y};
    if (aspect > 1)
        return share.y * GetNode().Size().y / design.y;
    return aspect > tabletAspect ? std::min(share.x, share.y) : std::max(share.x, share.y);
}

void BaseDialog::OnClick(std::string_view name, Action action) {
    GetNode().FindBelow(name)->Get<Button>()->onClick.Add(this, [this, action = std::move(action)] {
        if (!isClose)
            action();
    });
}

void BaseDialog::SetText(std::string_view field, std::string text) {
    Field<Label>(field)->SetText(std::move(text));
}

void BaseDialog::OnReturnLogic() {
    if (isClickBack)
        OnDismiss();
}

void BaseDialog::OnDismiss(Action action) {
    if (std::exchange(isClose, true))
        return;
    const bool isGrowing = entry.IsActive();
    entry.Kill();
    Leave().OnComplete([this, action = std::move(action)] {
        GetNode().Destroy();
        AdjustHelper::SendPageClosedEvent(pageName, pageType);
        Invoke(hideEnd);
        Invoke(action);
    });
    if (isGrowing)
        ShowEnd();
}

void BaseDialog::ShowEnd() {
    AdjustHelper::SendPageOpenEvent(pageName, pageType);
}

Tween BaseDialog::Leave() {
    return tween::Sequence(this)
        .Append(tween::Fade(*GetNode().Get<CanvasGroup>(), 0, moveSeconds))
        .Join(tween::Scale(*animationObj, 0, moveSeconds));
}

} // namespace vistrel::cases
