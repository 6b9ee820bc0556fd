#include "App.h"

#include "host/DeskLink.h"
#include "host/HostComponents.h"
#include "host/InternalVexelContext.h"
#include "player/PlayerComponents.h"
#include "services/ServicesComponents.h"
#include "windows/WindowsComponents.h"

namespace vistrel {

App::App(const AppOptions& options) : engine(options.engine) {
    DeskLink::I().Open(options.hostScript);
    RegisterHostComponents();
    RegisterServicesComponents();
    RegisterPlayerComponents();
    RegisterWindowsComponents();
}

void App::Start() {
    InternalVexelContext::Install();
    DeskLink::I().StartGame();
}

} // namespace vistrel
