// A program that does one thing and ends.
#pragma once
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

/// 0 when it did so without an error.
inline int RunToItsEnd(std::string program, std::string argument) {
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t pid = 0;
    int how = -1;
    if (posix_spawn(&pid, program.c_str(), nullptr, nullptr, arguments, environ) == 0) waitpid(pid, &how, 0);
    return how;
}
