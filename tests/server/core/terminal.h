// The far end of a serial line: a pseudo-terminal that a port name leads to.
#pragma once
#include "server/core/serialport.h"
#include <algorithm>
#include <cstdlib>
#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

class Terminal {
public:
    explicit Terminal(CString port) : m_port(std::move(port)) {
        m_file = posix_openpt(O_RDWR | O_NOCTTY);
        // The other side can't be opened before grantpt and unlockpt, so the name is registered
        // after them.
        grantpt(m_file);
        unlockpt(m_file);
        SetPortFile(m_port, ptsname(m_file));
    }
    ~Terminal() {
        PullOut();
        SetPortFile(m_port, "");
    }
    // ptsname may reuse one static buffer, so use the result before the next call.
    const char* Name() const { return ptsname(m_file); }
    void PullOut() {
        if (m_file >= 0) close(m_file);
        // The destructor calls this again, and by then the old number could belong to another
        // file.
        m_file = -1;
    }
    void Send(std::span<const BYTE> bytes) {
        [[maybe_unused]] const auto n = write(m_file, bytes.data(), bytes.size());
    }
    bool WaitForMore(int ms = 5000) {
        pollfd line{m_file, POLLIN, 0};
        return poll(&line, 1, ms) > 0;
    }
    /// What arrives within the time, at most `count` bytes.
    std::vector<BYTE> Receive(std::size_t count, int ms = 10000) {
        std::vector<BYTE> got;
        pollfd line{m_file, POLLIN, 0};
        // The time limit starts anew with each block, so a slow sender can stretch the whole call
        // beyond ms.
        while (got.size() < count && poll(&line, 1, ms) > 0) {
            BYTE block[600];
            // Never takes more than is still wanted; the rest stays for the next call.
            const auto n = read(m_file, block, std::min(sizeof block, count - got.size()));
            if (n <= 0) break;
            got.insert(got.end(), block, block + n);
        }
        return got;
    }

private:
    CString m_port;
    int m_file = -1;
};
