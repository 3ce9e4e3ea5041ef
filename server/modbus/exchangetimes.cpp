#include "server/modbus/exchangetimes.h"
#include "server/core/settings.h"
#include <algorithm>

using std::chrono::milliseconds;

ExchangeTimes ExchangeTimes::Of(DWORD baudRate, DWORD read, DWORD write) {
    const DWORD attempt = baudRate == 1200 ? 1600 : baudRate == 2400 ? 800 : baudRate == 4800 ? 500 : 400;
    const float pause = std::max(4.0f * (10.0f / float(baudRate)), GetMinimumRTUFrameTimeout());
    return {read, write, attempt, std::max(read, attempt), DWORD(pause * 1000.0f + 1.0f)};
}

/// Noise takes a request now and then, whatever the rest: after one that is missed in spite of it the next goes
/// without.
void CModbusRest::Note(bool isHeardAtOnce, std::chrono::steady_clock::duration rested) {
    if (rested > (isHeardAtOnce ? Get() : kLongest) + kAdapterDelay) return;
    m_missed = isHeardAtOnce ? 0 : m_missed + 1;
    if (m_missed == 0) return;
    m_isKept = m_missed > 1;
    if (m_missed > 2) m_length = m_length < kLongest ? std::min(2 * m_length, kLongest) : std::chrono::milliseconds(25);
}
