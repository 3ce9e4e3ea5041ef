/*
 * Opens a pseudo-terminal pair in raw mode and passes bytes through its master side, while another
 * program opens the slave side by name. Both descriptors reach the same terminal settings, so a
 * speed set by that program can be read back here and turned into a time per character. The master
 * is non-blocking, so reading and writing return at once.
 */
#include "tools/transmitter/line/line.h"
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <system_error>
#include <termios.h>
#include <unistd.h>

PseudoTerminal::PseudoTerminal() : m_master(posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC | O_NONBLOCK)), m_slave(-1) {
    char name[100];
    if (m_master >= 0 && grantpt(m_master) == 0 && unlockpt(m_master) == 0 &&
        ptsname_r(m_master, name, sizeof name) == 0)
        m_slave = open(name, O_RDWR | O_NOCTTY | O_CLOEXEC);
    // m_slave is still -1 if an earlier step failed, so one test covers them all. The destructor
    // doesn't run after a throwing constructor, so the master is closed here, after errno is saved
    // from being overwritten.
    if (m_slave < 0) {
        const int error = errno;
        if (m_master >= 0) close(m_master);
        throw std::system_error(error, std::generic_category(), "no pseudo-terminal");
    }
    m_name = name;
    termios settings;
    tcgetattr(m_slave, &settings);
    cfmakeraw(&settings);
    cfsetspeed(&settings, B38400);
    tcsetattr(m_slave, TCSANOW, &settings);
}
PseudoTerminal::~PseudoTerminal() {
    close(m_master);
    close(m_slave);
}

bool PseudoTerminal::Read(Bytes& into) {
    std::uint8_t part[600];
    const ssize_t n = read(m_master, part, sizeof part);
    if (n > 0) into.insert(into.end(), part, part + n);
    return n > 0;
}
int PseudoTerminal::Speed() const {
    static constexpr struct {
        speed_t code;
        int rate;
    } kRates[] = {{B1200, 1200},   {B2400, 2400},   {B4800, 4800},   {B9600, 9600},
                  {B19200, 19200}, {B38400, 38400}, {B57600, 57600}, {B115200, 115200}};
    termios settings;
    tcgetattr(m_slave, &settings);
    for (const auto& r : kRates)
        if (r.code == cfgetospeed(&settings)) return r.rate;
    return 0;
}
std::chrono::nanoseconds PseudoTerminal::CharacterTime(int speed) {
    // At 9600 baud, 11 bits take 11000000000 / 9600 = 1145833 ns.
    constexpr int bits = 11;
    return std::chrono::nanoseconds(speed ? 1000000000LL * bits / speed : 0);
}
void PseudoTerminal::Write(ByteView bytes) {
    (void)!write(m_master, bytes.data(), bytes.size());  // a full line loses characters, as lines do
}
