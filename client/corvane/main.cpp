/*
 * Starts the client: answers a request for help, refuses to run when the environment names no
 * display or Qt platform, and otherwise passes the arguments to the application and returns its
 * result.
 */
#include "client/shell/app/app.h"
#include <cstdio>
#include <cstdlib>
#include <string>

int main(int count, char** arguments) {
    const std::string first = count > 1 ? arguments[1] : "";
    if (first == "--help" || first == "-h") {
        std::puts("corvane opens its window, from which it connects to a transmitter. It has no options.");
        return 0;
    }
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY") && !std::getenv("QT_QPA_PLATFORM")) {
        std::fputs("corvane needs a display. Start it in a desktop session.\n", stderr);
        return 1;
    }
    CNewCorvaneApp app({arguments + 1, arguments + count});
    return app.Run();
}
