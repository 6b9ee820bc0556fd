#include "App.h"

#include "services/ServicesComponents.h"

namespace vistrel {

App::App(const AppOptions& options) : engine(options.engine) {
    RegisterServicesComponents();
}

void App::Start() {}

} // namespace vistrel
