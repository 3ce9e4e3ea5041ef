#pragma once
#include <chrono>

/// What the program asks a Modbus transmitter by itself, its status and its identity, put into the pauses between two
/// records.
class Chores {
public:
    static bool WouldDisturb(std::chrono::milliseconds period);
    void Do();  ///< after a record: one of them, if it is due

private:
    std::chrono::steady_clock::time_point m_due;
    bool m_isStatusNext = false;  // a pause has no room for both
};
