// watched PROGRAM ARGUMENTS...: runs a test, and fails if a sanitizer reports anything in it or in a program that it
// starts. The servers have no output, nobody asks how they end, and they outlive their client.
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <spawn.h>
#include <string>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

static void AddOptions(const char* variable, const std::string& options) {
    const char* own = std::getenv(variable);
    setenv(variable, (options + " " + (own ? own : "")).c_str(), 1);
}

static bool Passes(char** command) {
    pid_t test = 0;
    if (posix_spawn(&test, command[0], nullptr, nullptr, command, environ) != 0) {
        std::cout << "Can't start " << command[0] << "\n";
        return false;
    }
    int how = -1;
    for (pid_t ended = 0; ended >= 0 && ended != test;) ended = wait(&how);
    if (WIFSIGNALED(how)) std::cout << "Ended by signal " << WTERMSIG(how) << "\n";
    return how == 0;
}

static bool AllOthersEnd() {
    constexpr unsigned kPatienceSeconds = 120;
    struct sigaction interrupts {};
    interrupts.sa_handler = [](int) {};
    sigaction(SIGALRM, &interrupts, nullptr);
    alarm(kPatienceSeconds);
    while (wait(nullptr) > 0) {
    }
    if (errno == ECHILD) return true;
    std::cout << "A program that the test has started doesn't end\n";
    return false;
}

int main(int argc, char** argv) {
    char reports[] = "/tmp/corvane-reports-XXXXXX";
    if (argc < 2 || !mkdtemp(reports)) return 2;
    fs::permissions(reports, fs::perms::all | fs::perms::sticky_bit);  // one test changes its user
    const std::string log = "log_exe_name=1 log_path=" + std::string(reports) + "/report";
    AddOptions("ASAN_OPTIONS", log);
    AddOptions("TSAN_OPTIONS", log + " suppressions='" THREAD_SUPPRESSIONS "'");
    prctl(PR_SET_CHILD_SUBREAPER, 1);

    bool passed = Passes(argv + 1);
    passed &= AllOthersEnd();
    for (const auto& entry : fs::directory_iterator(reports)) {
        std::cout << entry.path().filename().string() << ":\n" << std::ifstream(entry.path()).rdbuf() << std::endl;
        passed = false;
    }
    fs::remove_all(reports);
    return !passed;
}
