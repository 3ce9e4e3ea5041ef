/*
 * Moves bytes over a connected local socket and checks who is at the other end. Greet comes first,
 * while its time limit for receiving is in force. Send may be called from several threads, as it
 * takes a lock; Receive keeps its buffer position without one, so one thread at a time may read.
 */
#include "platform/com/channel.h"
#include <algorithm>
#include <cerrno>
#include <cstdint>
#include <cstring>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

namespace com {
static constexpr timeval kPatience{10, 0}, kForever{0, 0};

Channel::~Channel() { close(m_socket); }
// Wakes a thread blocked in recv, while the descriptor stays reserved until the destructor closes
// it.
void Channel::Shutdown() { shutdown(m_socket, SHUT_RDWR); }

bool Channel::Greet(std::uint64_t mine) {
    ucred peer{};
    socklen_t size = sizeof peer;
    if (getsockopt(m_socket, SOL_SOCKET, SO_PEERCRED, &peer, &size) || peer.uid != geteuid()) return false;
    setsockopt(m_socket, SOL_SOCKET, SO_SNDTIMEO, &kPatience, sizeof kPatience);
    setsockopt(m_socket, SOL_SOCKET, SO_RCVTIMEO, &kPatience, sizeof kPatience);
    std::uint64_t theirs = 0;
    const bool same =
        Send({reinterpret_cast<const char*>(&mine), sizeof mine}) && Receive(&theirs, sizeof theirs) && mine == theirs;
    // Lifts the limit for receiving, since a connection may be idle for long. The 10 seconds for
    // sending stay.
    setsockopt(m_socket, SOL_SOCKET, SO_RCVTIMEO, &kForever, sizeof kForever);
    return same;
}
bool Channel::Send(std::span<const char> data) {
    // Held until all of `data` is out: send may take a part, and another thread's bytes mustn't
    // get in between.
    std::lock_guard lock(m_sending);
    while (!data.empty()) {
        // Without MSG_NOSIGNAL a closed peer would raise SIGPIPE, which ends the process by
        // default.
        const ssize_t n = send(m_socket, data.data(), data.size(), MSG_NOSIGNAL);
        if (n < 0 && errno == EINTR) continue;
        if (n <= 0) return false;
        data = data.subspan(std::size_t(n));
    }
    return true;
}
bool Channel::Fill(char* to, std::size_t room, std::size_t& got) {
    ssize_t n;
    do n = recv(m_socket, to, room, 0);
    while (n < 0 && errno == EINTR);
    // Zero from recv means that the peer has closed; it counts as failure, like an error.
    got = n > 0 ? std::size_t(n) : 0;
    return n > 0;
}
bool Channel::Receive(void* out, std::size_t size) {
    for (char* to = static_cast<char*>(out); size;) {
        std::size_t got = 0;
        // Going past the buffer is right only when it is empty; otherwise newer bytes would
        // overtake those waiting in it.
        if (m_begin == m_end && size >= m_buffer.size()) {  // large arrays go past the buffer
            if (!Fill(to, size, got)) return false;
        } else {
            if (m_begin == m_end) {
                m_begin = 0;
                if (!Fill(m_buffer.data(), m_buffer.size(), m_end)) return false;
            }
            got = std::min(size, m_end - m_begin);
            std::memcpy(to, m_buffer.data() + m_begin, got);
            m_begin += got;
        }
        to += got;
        size -= got;
    }
    return true;
}
}  // namespace com
