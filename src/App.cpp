#include "App.h"

namespace vistrel {

App::App(const AppOptions& options) : engine(options.engine) {}

void App::Start() {}

} // namespace vistrel
