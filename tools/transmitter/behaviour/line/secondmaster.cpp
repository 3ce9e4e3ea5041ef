// The plant's own HART master, which keeps reading the process variables.
#include "tools/transmitter/behaviour/behaviour.h"
#include "tools/transmitter/behaviour/line/modem.h"
#include <utility>

namespace simulated {
namespace {
class SecondMaster : public Behaviour, Neighbour {
    using Clock = SharedLine::Clock;

public:
    explicit SecondMaster(State& s) : Behaviour(s) {
        state.neighbours.push_back(this);
        OnOrder("master",
                "SECONDS [MS]: another HART master asks that often on a modem's line, 20 ms or that late in its turn; "
                "0: none",
                [this](std::istream& words) {
                    m_hold = kHold;
                    if (!(words >> m_period)) return false;
                    if (int ms; words >> ms) m_hold = std::chrono::milliseconds(ms);
                    return true;
                });
        OnOrder("masterwrites", "COMMAND BYTE...: it sends that once, too", [this](std::istream& words) {
            m_data.clear();
            const bool isGiven = bool(words >> m_command);
            for (int byte = 0; words >> byte;) m_data.push_back(std::uint8_t(byte));
            return isGiven;
        });
    }
    bool IsOn(int speed) const override { return speed == kModemSpeed && (m_period > 0 || m_command); }
    void Hear(const Transmission& t) override {
        const auto head = HeadOf(t.bytes);
        if (!head) return void(m_isNext = false);
        const bool toPrimary = head->address & kToPrimary;
        if (!t.sender) m_isPrimary = !toPrimary;
        // in burst mode the transmitter still has something to say after its reply
        const bool isLast = head->type == HartHead::Burst || (head->type == HartHead::Reply && !state.IsBursting());
        m_isNext = isLast && toPrimary != m_isPrimary;
    }
    Bytes Speak(const SharedLine& line) override {
        const auto silence = line.Silence();
        const bool isFree = silence >= (m_isPrimary ? kPrimaryWaits : kSecondaryWaits);
        const bool isOurs = m_isNext && silence >= m_hold && silence < m_hold + kTurn - kHold;
        if (!(isFree || isOurs) || (!m_command && Clock::now() < m_due)) return {};
        m_due = Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(m_period));
        Bytes address = state.HartAddress();
        if (m_isPrimary) address[0] |= kToPrimary;
        if (m_command) return HartRequest(address, std::exchange(m_command, 0), m_data);
        constexpr int kReadDynamicVariables = 3;
        return HartRequest(address, kReadDynamicVariables);
    }

private:
    double m_period = 0;
    std::chrono::milliseconds m_hold = kHold;
    int m_command = 0;  // that writes
    Bytes m_data;
    bool m_isPrimary = false, m_isNext = false;
    Clock::time_point m_due;
};
const Offer<SecondMaster> offered;
}  // namespace
}  // namespace simulated
