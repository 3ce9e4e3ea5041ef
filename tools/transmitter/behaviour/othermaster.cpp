// Another master on the line, at the worst moment.
#include "tools/transmitter/behaviour/behaviour.h"
#include "tools/transmitter/modbus/registers.h"
#include <utility>

namespace simulated {
namespace {
// Changes one register on behalf of a second master, timed to collide with a write by the first.
// An order names the register, its value and the OTHER register to wait for; Hears then looks
// through each request for a write that covers OTHER. It strikes once, at that request or at the
// next one heard, and needs a new order to strike again.
class OtherMaster : public Behaviour {
public:
    explicit OtherMaster(State& s) : Behaviour(s) {
        const auto order = [this](bool after) {
            return [=, this](std::istream& words) {
                std::string other;
                if (!(words >> m_what >> m_value >> other)) return false;
                m_isAfter = after;
                m_other = memory.registers().Find(other);
                return m_other != nullptr;
            };
        };
        OnOrder("meanwhile", "REGISTER VALUE OTHER: another master sets it just before OTHER is written next",
                order(false));
        OnOrder("afterwards", "REGISTER VALUE OTHER: another master sets it just after OTHER was written next",
                order(true));
    }
    bool Hears(const Request& r) override {
        // Left over from the request that wrote OTHER. It comes first, so that the request now
        // heard already meets the new value.
        if (std::exchange(m_isDue, false)) memory.Set(m_what, m_value);
        const ModbusRange range = r.protocol == Protocol::Hart ? ModbusRange() : RangeOf(r.data);
        for (int i = 0; m_other && range.writes && i < range.count; ++i)
            if (memory.registers().At(range.first + i).entry == m_other) {
                // Disarming also ends the loop, whose condition asks for m_other.
                m_other = nullptr;
                m_isDue = m_isAfter;
                if (!m_isAfter) memory.Set(m_what, m_value);
            }
        return true;
    }

private:
    std::string m_what;
    double m_value = 0;
    const RegisterEntry* m_other = nullptr;
    bool m_isAfter = false, m_isDue = false;
};
const Offer<OtherMaster> offered;
}  // namespace
}  // namespace simulated
