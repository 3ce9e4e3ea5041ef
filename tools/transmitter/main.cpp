// The simulated transmitter as a program: prints the terminal to connect to, and takes faults on the standard input.
#include "tools/transmitter/transmitter.h"
#include <csignal>
#include <cstdio>
#include <iostream>
#include <poll.h>
#include <stdexcept>
#include <sys/signalfd.h>
#include <unistd.h>

namespace {
int Usage() {
    std::fputs(
        "transmitter [--type N] [--revision N] [--address N] [--slave N] [--tag TEXT] [--link FILE] [--paced] "
        "[--still]\n"
        "            [--fault FAULT]\n"
        "FAULT, also as a line on the standard input: good, silence, late MS, cut, changed, other, busy, code N;\n"
        "            then, if wanted, command N and times N\n",
        stderr);
    return 2;
}
bool Misbehave(Transmitter& t, const std::string& fault) {
    const auto m = ParseMisbehaviour(fault);
    if (m) t.Misbehave(*m);
    return m.has_value();
}
}  // namespace

int main(int count, char** words) try {
    TransmitterSettings s;
    std::string fault = "good";
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word == "--paced")
            s.paced = true;
        else if (word == "--still")
            s.moving = false;
        else if (++i == count)
            return Usage();
        else if (word == "--type")
            s.type = std::stoi(words[i]);
        else if (word == "--revision")
            s.revision = std::stoi(words[i]);
        else if (word == "--address")
            s.pollingAddress = std::stoi(words[i]);
        else if (word == "--slave")
            s.slaveAddress = std::stoi(words[i]);
        else if (word == "--tag")
            s.tag = words[i];
        else if (word == "--link")
            s.link = words[i];
        else if (word == "--fault")
            fault = words[i];
        else
            return Usage();
    }
    sigset_t ends;
    sigemptyset(&ends);
    for (const int signal : {SIGINT, SIGTERM}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // before the line's thread starts: the link goes with us

    Transmitter transmitter(s);
    if (!Misbehave(transmitter, fault)) return Usage();
    std::cout << transmitter.port() << std::endl;
    std::setvbuf(stdin, nullptr, _IONBF, 0);  // poll doesn't see lines that wait in a buffer
    pollfd ready[] = {{signalfd(-1, &ends, SFD_CLOEXEC), POLLIN, 0}, {STDIN_FILENO, POLLIN, 0}};
    while (poll(ready, 2, -1) >= 0 && !ready[0].revents) {
        std::string line;
        if (!std::getline(std::cin, line))
            ready[1].fd = -1;
        else if (!Misbehave(transmitter, line))
            std::cerr << "not understood: " << line << "\n";
    }
    return 0;
} catch (const std::logic_error&) {  // a number that is none
    return Usage();
} catch (const std::exception& e) {
    std::fprintf(stderr, "transmitter: %s\n", e.what());
    return 1;
}
