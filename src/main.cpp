#include "App.h"

int main() {
    vistrel::App app({});
    app.Start();
    app.engine.Run();
}
