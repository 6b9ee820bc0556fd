#include "App.h"

#include "player/PlayerComponents.h"
#include "services/ServicesComponents.h"
#include "windows/WindowsComponents.h"

namespace vistrel {

App::App(const AppOptions& options) : engine(options.engine) {
    RegisterServicesComponents();
    RegisterPlayerComponents();
    RegisterWindowsComponents();
}

void App::Start() {}

} // namespace vistrel
