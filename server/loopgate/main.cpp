/*
 * Runs the server that Loopgate describes; RunProgram's result is the exit code.
 */
#include "server/hart/loopgate.h"

int main(int argc, char** argv) { return RunProgram<Loopgate>(argc, argv); }
