// A PLC that polls the transmitter over Modbus. It knows no other master, and talks whenever it likes.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Plc : public Behaviour, Neighbour {
    using Clock = SharedLine::Clock;

public:
    explicit Plc(State& s) : Behaviour(s) {
        state.neighbours.push_back(this);
        OnOrder(
            "plc",
            "SECONDS [ascii] [BAUD]: a PLC asks that often over Modbus, RTU and at our speed unless told otherwise; "
            "0: none",
            [this](std::istream& words) {
                if (!(words >> m_period)) return false;
                m_protocol = Protocol::Rtu;
                m_speed = 0;
                for (std::string word; words >> word;) {
                    if (word == "ascii")
                        m_protocol = Protocol::Ascii;
                    else if (m_speed = std::atoi(word.c_str()); m_speed <= 0)
                        return false;
                }
                return true;
            });
    }
    bool IsOn(int) const override { return m_period > 0; }
    PortSettings Port(const PortSettings& others) const override {
        return {m_speed ? m_speed : others.speed, m_protocol == Protocol::Ascii};
    }
    void Hear(const Transmission& t) override { m_awaits &= !t.sender || t.sender == this; }
    Bytes Speak(const SharedLine&) override {
        constexpr std::chrono::seconds kPatience{1};
        const auto now = Clock::now();
        if (now < m_due || (m_awaits && now < m_asked + kPatience)) return {};
        m_due = now + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(m_period));
        m_asked = now;
        m_awaits = true;
        // Three process variables and two settings. All are floats: their answers look like those to others.
        static constexpr std::uint8_t kAsked[][2] = {{4, 246}, {3, 194}, {4, 248}, {3, 200}, {4, 250}};
        const auto& [function, place] = kAsked[m_turn++ % std::size(kAsked)];
        return ModbusAnswer({m_protocol, {std::uint8_t(state.settings.slaveAddress)}, 0, {}},
                            Bytes{function, 0, place, 0, 2});
    }

private:
    double m_period = 0;
    Protocol m_protocol = Protocol::Rtu;
    int m_speed = 0;  // 0: the other master's
    std::size_t m_turn = 0;
    bool m_awaits = false;
    Clock::time_point m_due, m_asked;
};
const Offer<Plc> offered;
}  // namespace
}  // namespace simulated
