/*
 * Runs the server that Busgate describes; RunProgram does the work.
 */
#include "server/modbus/busgate.h"

int main(int argc, char** argv) { return RunProgram<Busgate>(argc, argv); }
