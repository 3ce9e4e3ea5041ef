/*
 * Drives a serial port through termios, with settings in the form of a Win32 DCB. Open only marks
 * the port as lost and leaves the work to Reopen, which also brings back a line that failed;
 * OpenFile puts the new file under the old number. Received bytes go through Fill into m_input,
 * from which GetInQueueBytes, WaitForInput and Read are served. Write reckons in m_lineFree when
 * the line falls silent, and Drain waits for that. No thread holds m_guard while it polls or
 * sleeps.
 */
#include "server/core/serialport.h"
#include "platform/base/ports.h"
#include "platform/opc/node.h"
#include "server/core/settings.h"
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <map>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <termios.h>
#include <thread>
#include <unistd.h>
#include <utility>

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

namespace {
// Fill reads no further once it holds this many bytes; the last block may take it up to 511
// beyond.
constexpr std::size_t kInputQueue = 4096;
std::mutex g_filesGuard;
std::map<CString, std::string> g_files;

/// "com3:" is COM3; a name that is no port's is empty.
CString PlainName(CString name) {
    if (name.ends_with(L':')) name.pop_back();
    for (wchar_t& c : name)
        if (c >= L'a' && c <= L'z') c -= 32;
    // One to three digits without a leading zero: com12: gives COM12, while COM0 and COM1000 give
    // an empty name.
    const bool port = name.starts_with(L"COM") && name.size() > 3 && name.size() <= 6 && name[3] != L'0' &&
                      name.find_first_not_of(L"0123456789", 3) == name.npos;
    return port ? name : CString();
}

std::string DeviceFile(const CString& plainName) {
    if (plainName.empty()) return {};
    std::lock_guard held(g_filesGuard);
    // A file set by SetPortFile takes precedence over the usual one.
    const auto it = g_files.find(plainName);
    return it != g_files.end() ? it->second : PortFile(plainName).string();
}

speed_t SpeedOf(DWORD baud) {
    static constexpr std::pair<DWORD, speed_t> speeds[] = {
        {300, B300},   {600, B600},     {1200, B1200},   {2400, B2400},   {4800, B4800},
        {9600, B9600}, {19200, B19200}, {38400, B38400}, {57600, B57600}, {115200, B115200}};
    for (auto [rate, speed] : speeds)
        if (rate == baud) return speed;
    // To termios B0 means hanging up, so it is free to stand for an unknown rate, which Apply
    // refuses.
    return B0;
}

/// What a modem needs after its supply (the modem lines) was switched on.
constexpr std::chrono::milliseconds kSettlePause{500};

/// Terminals without modem lines (pseudo-terminals, some adapters) refuse these calls: that is no failure.
int ModemLines(int file, int lines, bool on) {
    if (ioctl(file, on ? TIOCMBIS : TIOCMBIC, &lines) == 0 || errno == ENOTTY || errno == EINVAL) return 0;
    return errno;
}
/// These carry whole bytes, whatever character format is asked for.
bool IsPseudoTerminal(const struct stat& info) { return major(info.st_rdev) >= 136 && major(info.st_rdev) <= 143; }
bool IsPseudoTerminal(int file) {
    struct stat info;
    return fstat(file, &info) == 0 && IsPseudoTerminal(info);
}
/// An adapter that was pulled out gets its former name only when nobody holds that any more. The number stays valid:
/// a thread may be waiting on it.
void LetGo(int file) {
    const int nothing = open("/dev/null", O_RDONLY | O_CLOEXEC);
    if (nothing < 0) return;
    // Closes the adapter's file and puts /dev/null under its number in one step, so that no other
    // open can get the number in between.
    dup3(nothing, file, O_CLOEXEC);
    close(nothing);
}
}  // namespace

void SetPortFile(const CString& port, const std::string& file) {
    const CString name = PlainName(port);
    std::lock_guard held(g_filesGuard);
    if (file.empty())
        g_files.erase(name);
    else if (!name.empty())
        g_files[name] = file;
}

// Non-blocking, so that a waiter doesn't hang on the read if another has emptied it first. If it
// can't be had, OpenFile refuses with EMFILE.
CSerialPort::CSerialPort() : m_wake(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}
CSerialPort::~CSerialPort() {
    CSerialPort::Close();
    if (m_wake >= 0) close(m_wake);
}

// The callback runs in the thread that requests the stop, or right here if that has already
// happened.
CSerialPort::Endable::Endable(CSerialPort& port, const std::stop_token& stop)
    : m_port(port), m_onStop(stop, [&port] { port.OnEnded(); }) {
    port.m_stop = stop;
    port.m_mayEnd = true;
}
void CSerialPort::EndReads() {
    m_isClosing = true;
    OnEnded();
}

HRESULT CSerialPort::Result(int error) {
    // With these errors the device itself is gone: the mark makes the next Reopen open it anew.
    // Other errors leave the port as it is, and a success sets the last error to 0.
    if (error == EIO || error == ENXIO || error == ENODEV) m_lost = true;
    m_error = DWORD(error);
    return error ? E_FAIL : S_OK;
}

HRESULT CSerialPort::Open(const CString& portName) {
    {
        std::lock_guard held(m_guard);
        if (m_file >= 0) return Result(EBUSY);
        if (PlainName(portName).empty()) return Result(ENOENT);
        m_name = portName;
        // Reopen does nothing for a port that isn't lost, so a first opening passes as the return
        // of a lost one.
        m_lost = true;
    }
    return Reopen();
}

HRESULT CSerialPort::OpenFile(const CString& portName) {
    if (m_wake < 0) return Result(EMFILE);
    const std::string path = DeviceFile(PlainName(portName));
    struct stat info;
    if (path.empty() || stat(path.c_str(), &info) != 0) return Result(ENOENT);
    if (!S_ISCHR(info.st_mode)) return Result(ENOTTY);
    if (AreRealPortsRefused() && !IsPseudoTerminal(info)) return Result(EPERM);
    // O_NOCTTY keeps the line from becoming the process's controlling terminal. O_NONBLOCK keeps
    // open from waiting for a carrier, and lets Fill and Write come back when nothing can be
    // moved.
    const int file = open(path.c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return Result(errno);
    // The lock is advisory and stops only those who ask for it too; for real ports TIOCEXCL below
    // adds a refusal of later opens.
    if (!isatty(file) || flock(file, LOCK_EX | LOCK_NB) != 0) {
        // Kept before close, which may change errno.
        const int error = errno;
        close(file);
        return Result(error);
    }
    if (!IsPseudoTerminal(info)) ioctl(file, TIOCEXCL);  // there it would outlast a killed server
    if (m_file >= 0) {                                   // a thread may be waiting on the old number: it stays valid
        dup3(file, m_file, O_CLOEXEC);
        close(file);
    } else {
        m_file = file;
    }
    // What came in before the loss belongs to an exchange that was cut off.
    m_input.clear();
    HRESULT hr = Apply(m_dcb.inForce);
    if (SUCCEEDED(hr)) hr = SetModemLines();
    if (FAILED(hr)) {
        close(m_file);
        m_file = -1;
    }
    return hr;
}

HRESULT CSerialPort::Close() {
    std::lock_guard held(m_guard);
    // Reset even if no file is open, so that an earlier EndReads doesn't carry over to the next
    // opening.
    m_isClosing = m_lost = false;
    if (m_file < 0) return Result(0);
    // The exclusive mark belongs to the terminal and not to this file: it would last as long as
    // anyone else had the terminal open.
    ioctl(m_file, TIOCNXCL);
    const int error = close(m_file) == 0 ? 0 : errno;
    m_file = -1;
    m_input.clear();
    return Result(error);
}

HRESULT CSerialPort::Connect(const COPCSerialPort& node, const CString& portName) {
    if (PlainName(portName).empty()) return E_FAIL;  // the open port stays as it is
    // The same port is kept only if its input can be cleared, which also shows that the file still
    // answers. In all other cases it is closed and opened again.
    const bool isThere = PlainName(portName) == PlainName(GetPortName()) && SUCCEEDED(Purge(PURGE_RXCLEAR));
    if (!isThere && IsOpen())
        if (const HRESULT hr = Close(); FAILED(hr)) return hr;
    // Starts from the settings in force, so that whatever the node doesn't set keeps its value.
    DCB dcb = Get(m_dcb.inForce);
    dcb.BaudRate = node.GetBaudRate();
    dcb.ByteSize = node.GetByteSize();
    dcb.fOutxCtsFlow = node.GetOutxCtsFlow();
    dcb.fParity = node.GetParityChecking();
    dcb.Parity = node.GetParityScheme();
    dcb.fRtsControl = node.GetRtsControl();
    dcb.StopBits = node.GetStopBits();
    if (!isThere) {
        // With no port open they go straight into force, since OpenFile applies them.
        Set(m_dcb.inForce, dcb);
        return Open(portName);
    }
    // An open port takes the way through the edited copy: EndDCB touches the line only if
    // something differs, and keeps the old settings if the new ones are refused.
    BeginDCB();
    Set(m_dcb.edited, dcb);
    return EndDCB();
}

HRESULT CSerialPort::Reopen() {
    {
        std::lock_guard held(m_guard);
        if (!m_lost) return m_file >= 0 ? S_OK : Result(EBADF);
        if (m_file >= 0) {
            // The old file is still open, and its lock and exclusive mark would make OpenFile fail
            // on the same device.
            flock(m_file, LOCK_UN);
            ioctl(m_file, TIOCNXCL);
            if (!IsPseudoTerminal(m_file)) LetGo(m_file);  // its name might go to another program's
        }
        const HRESULT hr = OpenFile(m_name);
        // After a failure it stays lost, so that the next Reopen tries again.
        m_lost = FAILED(hr);
        if (m_lost) return hr;
    }
    if (!IsPseudoTerminal(Get(m_file))) std::this_thread::sleep_for(kSettlePause);  // those supply no modem
    OnOpened();
    return S_OK;
}

bool CSerialPort::IsOpen() const { return Get(m_file) >= 0; }
CString CSerialPort::GetPortName() const { return Get(m_name); }
DWORD CSerialPort::GetLastError() const { return Get(m_error); }

void CSerialPort::BeginDCB() {
    std::lock_guard held(m_guard);
    // Only the outermost call takes a copy; inner pairs go on editing it, and the last EndDCB
    // applies it once.
    if (m_dcb.level++ == 0) m_dcb.edited = m_dcb.inForce;
}
HRESULT CSerialPort::EndDCB() {
    std::lock_guard held(m_guard);
    if (--m_dcb.level > 0 || m_dcb.edited == m_dcb.inForce) return S_OK;
    // A lost line has nothing to apply them to: they are only stored, and OpenFile applies them
    // when it is back.
    if (!m_lost)
        if (const HRESULT hr = Apply(m_dcb.edited); FAILED(hr)) return hr;
    const DCB before = std::exchange(m_dcb.inForce, m_dcb.edited);
    const bool lines = before.fRtsControl != m_dcb.inForce.fRtsControl;
    return lines && !m_lost ? SetModemLines() : S_OK;  // a new rate must not key a modem
}

HRESULT CSerialPort::Apply(const DCB& dcb) {
    if (m_file < 0) return Result(EBADF);
    const speed_t speed = SpeedOf(dcb.BaudRate);
    // The size and the parity are indexes into the tables below, so nothing outside 5 to 8 and 0
    // to 4 may pass.
    if (speed == B0 || dcb.ByteSize < 5 || dcb.ByteSize > 8 || dcb.Parity > SPACEPARITY || dcb.StopBits > TWOSTOPBITS)
        return Result(EINVAL);
    termios t{};
    if (tcgetattr(m_file, &t) != 0) return Result(errno);
    cfmakeraw(&t);
    cfsetspeed(&t, speed);
    static constexpr tcflag_t sizes[] = {CS5, CS6, CS7, CS8};
    // In the order of the Win32 numbers: none, odd, even, mark, space. CMSPAR makes the parity bit
    // a constant, 1 with PARODD and 0 without.
    static constexpr tcflag_t parities[] = {0, PARENB | PARODD, PARENB, PARENB | PARODD | CMSPAR, PARENB | CMSPAR};
    t.c_cflag &= ~(CSIZE | PARENB | PARODD | CMSPAR | CSTOPB | CRTSCTS);
    t.c_cflag |= CREAD | CLOCAL | sizes[dcb.ByteSize - 5] | parities[dcb.Parity];
    // One and a half stop bits become two, as termios has nothing in between.
    if (dcb.StopBits != ONESTOPBIT) t.c_cflag |= CSTOPB;
    if (dcb.fOutxCtsFlow || dcb.fRtsControl == RTS_CONTROL_HANDSHAKE) t.c_cflag |= CRTSCTS;
    t.c_iflag &= ~(INPCK | IXON | IXOFF | IXANY);
    if (dcb.fParity) t.c_iflag |= INPCK;  // a damaged character arrives as 0, which the frame's check finds
    t.c_cc[VMIN] = 1;                     // so that a read of 0 bytes means a lost line
    t.c_cc[VTIME] = 0;
    if (tcsetattr(m_file, TCSANOW, &t) != 0 && !(errno == EINVAL && IsPseudoTerminal(m_file))) return Result(errno);
    return S_OK;
}

HRESULT CSerialPort::SetModemLines() {
    const DCB& dcb = m_dcb.inForce;
    int error = ModemLines(m_file, TIOCM_DTR, true);
    // Under handshake the driver moves RTS itself. With RTS_CONTROL_TOGGLE it starts low, and
    // Write raises it for each frame.
    if (!error && dcb.fRtsControl != RTS_CONTROL_HANDSHAKE)
        error = ModemLines(m_file, TIOCM_RTS, dcb.fRtsControl == RTS_CONTROL_ENABLE);
    return Result(error);
}

double CSerialPort::CharacterTime() const {
    const DCB dcb = Get(m_dcb.inForce);
    // The start bit, the data bits, a parity bit if there is one, and the stop bits: 8 data bits
    // with odd parity and one stop bit make 11 bits, about 9.2 ms at 1200 baud.
    return (1 + dcb.ByteSize + (dcb.Parity != NOPARITY) + (dcb.StopBits != ONESTOPBIT ? 2 : 1)) / double(dcb.BaudRate);
}

// Takes what has arrived without waiting for more. The caller holds m_guard.
HRESULT CSerialPort::Fill(std::size_t enough) {
    if (m_file < 0) return Result(EBADF);
    if (m_lost) return Result(EIO);
    BYTE block[512];
    while (m_input.size() < std::min(enough, kInputQueue)) {
        const ssize_t n = read(m_file, block, sizeof block);
        if (n < 0 && errno == EINTR) continue;
        if (n < 0 && errno == EAGAIN) break;
        if (n <= 0) return Result(n == 0 ? EIO : errno);
        m_input.insert(m_input.end(), block, block + n);
        // A block that wasn't filled has emptied the queue, which saves a further read.
        if (std::size_t(n) < sizeof block) break;
    }
    return Result(0);
}

DWORD CSerialPort::GetInQueueBytes(DWORD enough) {
    std::lock_guard held(m_guard);
    return SUCCEEDED(Fill(enough)) ? DWORD(m_input.size()) : 0;
}

// S_OK once that many bytes are there, S_FALSE when the time is up or Wake was called; what has
// come in by then stays in m_input for Read.
HRESULT CSerialPort::WaitForInput(DWORD bytes, DWORD ms) {
    const auto end = Clock::now() + milliseconds(ms);
    for (;;) {
        pollfd lines[2] = {{-1, POLLIN, 0}, {m_wake, POLLIN, 0}};
        {
            std::lock_guard held(m_guard);
            if (const HRESULT hr = Fill(bytes); FAILED(hr)) return hr;
            if (m_input.size() >= bytes) return S_OK;
            // Fetched anew in each round, since the port may be closed or opened while poll waits
            // without the lock.
            lines[0].fd = m_file;
        }
        // Rounded up, so that a remaining 0.4 ms waits 1 ms instead of polling with 0 over and
        // over.
        const auto left = std::chrono::ceil<milliseconds>(end - Clock::now()).count();
        if (ms != INFINITE && left <= 0) return S_FALSE;
        // poll takes an int, so a long wait is cut at 2^30 ms, about 12 days, and the loop goes
        // round again.
        poll(lines, 2, ms == INFINITE ? -1 : int(std::min<long long>(left, 1 << 30)));
        // The read sets the counter back to 0: several calls of Wake end one wait, and one made
        // while nobody waits ends the next that gets as far as poll.
        if (std::uint64_t count; lines[1].revents && read(m_wake, &count, sizeof count) > 0) return S_FALSE;
    }
}

void CSerialPort::Wake() {
    const std::uint64_t one = 1;
    [[maybe_unused]] const auto written = write(m_wake, &one, sizeof one);
}

// Doesn't wait: with nothing there it returns S_OK and a count of 0.
HRESULT CSerialPort::Read(std::span<BYTE> buffer, DWORD& count) {
    count = 0;
    const DWORD wanted = DWORD(buffer.size());
    std::lock_guard held(m_guard);
    if (const HRESULT hr = Fill(wanted); FAILED(hr)) return hr;
    count = std::min(wanted, DWORD(m_input.size()));
    std::copy_n(m_input.begin(), count, buffer.begin());
    m_input.erase(m_input.begin(), m_input.begin() + count);
    return S_OK;
}

HRESULT CSerialPort::Write(std::span<const BYTE> bytes, DWORD& written) {
    written = 0;
    const bool keyed = Get(m_dcb.inForce.fRtsControl) == RTS_CONTROL_TOGGLE;
    if (keyed) EscapeFunction(SETRTS);
    const std::chrono::duration<double> onLine(CharacterTime() * double(bytes.size()));
    milliseconds limit(Get(m_writeTimeout));
    // Without a timeout of its own, twice the time on the line and a second more: 20 characters of
    // 11 bits at 1200 baud take 183 ms, which gives 1366 ms.
    if (limit.count() == 0) limit = milliseconds(std::int64_t(2000 * onLine.count()) + 1000);
    const auto start = Clock::now();
    const auto end = start + limit;
    int error = 0;
    while (!error && written < bytes.size()) {
        pollfd line{Get(m_file), POLLOUT, 0};
        const ssize_t n = write(line.fd, bytes.data() + written, bytes.size() - written);
        const auto left = std::chrono::ceil<milliseconds>(end - Clock::now()).count();
        if (n > 0)
            written += DWORD(n);
        else if (n < 0 && errno != EAGAIN && errno != EINTR)
            error = errno;
        else if (left <= 0)
            error = ETIMEDOUT;
        else
            poll(&line, 1, int(std::min<long long>(left, 1 << 30)));
    }
    {
        std::lock_guard held(m_guard);
        // Follows on from what is still being sent, or from the start if the line was free: two
        // frames of 100 ms written in quick succession keep it busy for 200 ms.
        m_lineFree = std::max(m_lineFree, start) + std::chrono::duration_cast<Clock::duration>(onLine);
    }
    if (keyed) {
        // RTS must stay up until the last bit has gone out, or the modem would cut off the end of
        // the frame.
        Drain();
        EscapeFunction(CLRRTS);
    }
    std::lock_guard held(m_guard);
    return Result(m_lost ? EIO : error);
}

HRESULT CSerialPort::Drain() {
    const auto character = std::chrono::duration<double>(CharacterTime());
    const auto lineFree = Get(m_lineFree);
    // Allows a second beyond the reckoned end, after which the rest counts as stuck.
    const auto end = std::max(lineFree, Clock::now()) + std::chrono::seconds(1);
    const int file = Get(m_file);
    int queued = 0;
    while (ioctl(file, TIOCOUTQ, &queued) == 0 && queued > 0 && Clock::now() < end)
        std::this_thread::sleep_for(character * queued);
    // tcdrain is called only when nothing was left in the queue, because behind a halted flow
    // control it could wait without end.
    int error = 0;
    if (queued > 0) {  // held up by flow control: what is left would go out into a later exchange
        tcflush(file, TCOFLUSH);
        error = ETIMEDOUT;
    } else if (tcdrain(file) != 0) {
        error = errno;
    }
    if (!error) std::this_thread::sleep_until(lineFree);  // adapters say "empty" while their own buffer still sends
    std::lock_guard held(m_guard);
    return Result(error);
}

HRESULT CSerialPort::Purge(DWORD flags) {
    std::lock_guard held(m_guard);
    if (m_file < 0) return Result(EBADF);
    if (flags & PURGE_RXCLEAR) m_input.clear();
    // Output that was thrown away no longer occupies the line, so Drain needn't wait for it.
    if (flags & (PURGE_TXABORT | PURGE_TXCLEAR)) m_lineFree = {};
    const bool in = flags & PURGE_RXCLEAR, out = flags & (PURGE_TXABORT | PURGE_TXCLEAR);
    if (!in && !out) return Result(0);
    return Result(tcflush(m_file, in && out ? TCIOFLUSH : in ? TCIFLUSH : TCOFLUSH) == 0 ? 0 : errno);
}

HRESULT CSerialPort::EscapeFunction(DWORD code) {
    std::lock_guard held(m_guard);
    if (m_file < 0) return Result(EBADF);
    switch (code) {
        case SETRTS:
            return Result(ModemLines(m_file, TIOCM_RTS, true));
        case CLRRTS:
            return Result(ModemLines(m_file, TIOCM_RTS, false));
    }
    return Result(EINVAL);
}
