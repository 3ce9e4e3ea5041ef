// One socket to another process of the same user.
#pragma once
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

namespace com {
class Channel {
public:
    explicit Channel(int socket) : m_socket(socket), m_buffer(16 << 10) {}
    Channel(const Channel&) = delete;
    ~Channel();
    /// False when the other side is another user, another build, or silent.
    bool Greet(std::uint64_t fingerprint);
    bool Send(std::span<const char>);          ///< all of it, from any thread; false when the other side doesn't read
    bool Receive(void* to, std::size_t size);  ///< one thread at a time
    void Shutdown();

private:
    bool Fill(char* to, std::size_t room, std::size_t& got);
    int m_socket;
    std::mutex m_sending;
    std::vector<char> m_buffer;
    std::size_t m_begin = 0, m_end = 0;
};
}  // namespace com
