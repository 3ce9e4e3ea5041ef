#include "client/shell/app/app.h"
#include <cstdio>
#include <cstdlib>

int main(int count, char** arguments) {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY") && !std::getenv("QT_QPA_PLATFORM")) {
        std::fputs("corvane needs a display. Start it in a desktop session.\n", stderr);
        return 1;
    }
    CNewCorvaneApp app({arguments + 1, arguments + count});
    return app.Run();
}
