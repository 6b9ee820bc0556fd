#include "shell/shop/PopInWindow.h"

#include "engine/ui/CanvasGroup.h"
#include "shell/windows/Curves.h"
#include "shell/windows/effects/Confetti.h"

namespace vistrel {
namespace {

constexpr float fadeSeconds = 0.3f;
constexpr float popSeconds = 0.6f;

} // namespace

void PopInWindow::Wake() {
    m_BGMask = Child<CanvasGroup>("BG");
    m_Person = Field("m_Person");
    fireworks = Child<Confetti>("Ribbon_levelUpParticle");
    UIWindowBase::Wake();
}

void PopInWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    entry.Kill();
    m_BGMask->alpha = 0;
    m_Person->SetScale(0);
    entry = tween::Sequence(this)
                .Append(tween::Scale(*m_Person, 1, popSeconds).SetEase(Curves::I().ElasticityCurve))
                .Join(tween::Fade(*m_BGMask, 1, fadeSeconds))
                .SetUnscaled()
                .OnComplete([this] { fireworks->Burst(); });
}

} // namespace vistrel
