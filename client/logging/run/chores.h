#pragma once
#include <chrono>
#include <memory>

class QorTransmitter;

/// While it lives, what the program asks a Modbus transmitter by itself, its status and its identity, falls into the
/// pauses between two records.
class Chores {
public:
    static bool WouldDisturb(std::chrono::milliseconds period);
    Chores();
    Chores(const Chores&) = delete;
    ~Chores();
    void Do();  ///< after a record: one of them, if it is due

private:
    const std::shared_ptr<QorTransmitter> m_transmitter;
    std::chrono::steady_clock::time_point m_due;
    bool m_isStatusNext = false;  // a pause has no room for both
};
