#include "client/shell/app.h"

int main(int count, char** arguments) {
    CNewCorvaneApp app({arguments + 1, arguments + count});
    return app.Run();
}
