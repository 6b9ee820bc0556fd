#include "modes/museum/windows/UIMuseumLoadWindow.h"

#include "engine/ui/Image.h"
#include "shell/windows/ClassOf.h"

namespace vistrel::museum {

void UIMuseumLoadWindow::InitWindowOnAwake() {
    processRect = Child<Image>("Container/process/Fill");
    returnPreLogic = [] { return true; };
}

void UIMuseumLoadWindow::ShowWindow(const WindowContext& context) {
    SetProcess(0);
    UIWindowBase::ShowWindow(context);
}

void UIMuseumLoadWindow::SetProcess(float value) {
    processRect->fillAmount = Lerp(0.2f, 1.f, Clamp01(value));
}

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIMuseumLoadWindow>();
