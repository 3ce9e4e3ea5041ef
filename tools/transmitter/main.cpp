// The simulated transmitter as a program: prints its terminal, and takes faults and orders on the standard input.
#include "catalogue/models.h"
#include "tools/transmitter/transmitter.h"
#include <charconv>
#include <csignal>
#include <cstdio>
#include <iostream>
#include <poll.h>
#include <stdexcept>
#include <sys/signalfd.h>
#include <unistd.h>

namespace {
// The usual values come from default settings and the models from the catalogue, so neither has to
// be kept up to date here.
void PrintHelp(std::ostream& out) {
    const TransmitterSettings usual;
    out << "transmitter [OPTIONS] simulates a transmitter on a pseudo-terminal, and prints the device file to connect "
           "to.\nIt answers HART and Modbus.\n"
        << "  --type N       its model, usually " << usual.type << "; they are listed below\n"
        << "  --revision N   of its software; 45 is 4.5\n"
        << "  --address N    for HART, usually " << usual.pollingAddress << "\n"
        << "  --slave N      its address for Modbus, usually " << usual.slaveAddress << "\n"
        << "  --tag TEXT     usually " << usual.tag << "\n"
        << "  --link FILE    a name for the device file, which stays the same from start to start\n"
        << "  --paced        takes the time that its characters need at the speed of the port\n"
        << "  --still        the process doesn't vary\n"
        << "  --changes      prints each setting that changes\n"
        << "  --fault FAULT  what it does wrong, as below\n"
        << "  --ORDER WORDS  one of the orders below, such as --alarm A105\n"
        << "Models:\n";
    for (const Model& m : kModels) out << "  " << m.type << " " << m.name << "\n";
    out << "FAULT: good, silence, late MS, turn MS, latest MS, slow MS, pieces, cut, changed, other, busy, code N, "
           "stray N, remark N;\n"
           "  then, if wanted, command N, first N, address N, alarm N, writes, strays N, after N and times N\n"
           "A HART modem's line that is shared and noisy: --master 1 --burst on --garbled 20, with a power cut of 20 "
           "s\n"
           "  after a minute: --restart '20 60'. It goes at its true pace\n"
           "A fault or an order may also be a line on the standard input. The orders:\n";
    // The list of orders is the text of the exception that an empty order raises, so the help
    // needs a transmitter of its own for a moment.
    try {
        Transmitter().Tell("");
    } catch (const std::invalid_argument& orders) {
        out << orders.what();
    }
}
[[noreturn]] void Refuse(const std::string& reason) { throw std::invalid_argument(reason); }
// The number must fill the whole text: "12x" stops before the x and is refused, as are an empty
// text, a leading blank or plus, and a value too large for an int. The limits themselves are
// allowed.
int Number(const std::string& option, const std::string& text, int least, int most) {
    int n = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), n);
    if (error != std::errc() || end != text.data() + text.size() || n < least || n > most)
        Refuse(option + " takes a whole number from " + std::to_string(least) + " to " + std::to_string(most) +
               ", not " + text);
    return n;
}
// False means that the text is no fault and the transmitter was left alone, so main can refuse it
// or try it as an order.
bool Misbehave(Transmitter& t, const std::string& fault) {
    const auto m = ParseMisbehaviour(fault);
    if (m) t.Misbehave(*m);
    return m.has_value();
}
// A refused order from the standard input is only printed, and the program goes on. Orders from
// the command line don't come through here; their exception reaches main and ends the program.
void Tell(Transmitter& t, const std::string& order) try { t.Tell(order); } catch (const std::invalid_argument& e) {
    std::cerr << e.what();
}
// The caller keeps `known` between calls. Moving it on after printing makes each call report only
// what has changed since the last one.
void PrintChanges(const Transmitter& t, Snapshot& known) {
    for (const SettingChange& change : t.ChangesSince(known)) std::cout << change << std::endl;
    known = t.snapshot();
}
}  // namespace

int main(int count, char** words) try {
    TransmitterSettings s;
    bool printsChanges = false;
    std::string fault = "good";
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        // The order of these tests matters. Options without a value come first, because the test
        // of `++i` then steps on to the value for all the rest. What no test recognizes becomes an
        // order without its dashes: "--alarm A105" is stored as "alarm A105".
        if (word == "--paced")
            s.paced = true;
        else if (word == "--still")
            s.moving = false;
        else if (word == "--changes")
            printsChanges = true;
        else if (word == "--help" || word == "-h")
            return PrintHelp(std::cout), 0;
        else if (!word.starts_with("--"))
            Refuse("not understood: " + word);
        else if (++i == count)
            Refuse(word + " is no option, or lacks its value");
        else if (word == "--type")
            s.type = Number(word, words[i], 0, 255);
        else if (word == "--revision")
            s.revision = Number(word, words[i], 0, 255);
        else if (word == "--address")
            s.pollingAddress = Number(word, words[i], 0, 63);
        else if (word == "--slave")
            s.slaveAddress = Number(word, words[i], 1, 247);
        else if (word == "--tag")
            s.tag = words[i];
        else if (word == "--link")
            s.link = words[i];
        else if (word == "--fault")
            fault = words[i];
        else
            s.orders.push_back(word.substr(2) + " " + words[i]);
    }
    // Number only kept the type within 0 to 255; whether such a model exists is settled here,
    // before a transmitter is built.
    if (!modelOf(s.type)) Refuse("no model has the type " + std::to_string(s.type));
    sigset_t ends;
    sigemptyset(&ends);
    // A signalfd receives only signals that are blocked, and new threads inherit the mask.
    // Unblocked, either signal would end the process at once, without running the transmitter's
    // destructor.
    for (const int signal : {SIGINT, SIGTERM}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // before the line's thread starts: the link goes with us

    Transmitter transmitter(s);
    if (!Misbehave(transmitter, fault)) Refuse("no such fault: " + fault);
    // std::endl flushes, so a program that reads this through a pipe gets the name at once.
    std::cout << transmitter.port() << std::endl;
    std::setvbuf(stdin, nullptr, _IONBF, 0);  // poll doesn't see lines that wait in a buffer
    pollfd ready[] = {{signalfd(-1, &ends, SFD_CLOEXEC), POLLIN, 0}, {STDIN_FILENO, POLLIN, 0}};
    Snapshot known = transmitter.snapshot();
    constexpr int kLookMs = 500;
    // Without --changes there is nothing to look for, so poll waits without limit. With it, poll
    // returns at least every 500 ms, and a change is printed even if no input comes. A pending
    // signal ends the loop, and returning from main destroys the transmitter.
    while (poll(ready, 2, printsChanges ? kLookMs : -1) >= 0 && !ready[0].revents) {
        if (printsChanges) PrintChanges(transmitter, known);
        if (!ready[1].revents) continue;
        std::string line;
        // At the end of the input, poll would report the descriptor as ready again and again. A
        // negative descriptor is ignored by poll, so the transmitter runs on until a signal. Other
        // lines are tried as a fault first, and as an order only if they are none.
        if (!std::getline(std::cin, line))
            ready[1].fd = -1;
        else if (!Misbehave(transmitter, line))
            Tell(transmitter, line);
    }
    return 0;
} catch (const std::invalid_argument& reason) {  // also an unknown order's, with a list of all
    // This handler must come before the one for std::exception, its base class, which would
    // otherwise catch these too. Status 2 means that the command line was refused, 1 that
    // something else failed.
    std::cerr << "transmitter: " << reason.what() << "\n`transmitter --help` says more.\n";
    return 2;
} catch (const std::exception& e) {
    std::fprintf(stderr, "transmitter: %s\n", e.what());
    return 1;
}
