// Another master on the line, at the worst moment.
#include "tools/transmitter/behaviour/behaviour.h"
#include "tools/transmitter/modbus/registers.h"

namespace simulated {
namespace {
class OtherMaster : public Behaviour {
public:
    explicit OtherMaster(State& s) : Behaviour(s) {
        OnOrder("meanwhile", "REGISTER VALUE OTHER: another master sets it just before OTHER is written next",
                [this](std::istream& words) {
                    std::string other;
                    if (!(words >> m_what >> m_value >> other)) return false;
                    m_other = memory.registers().Find(other);
                    return m_other != nullptr;
                });
    }
    bool Hears(const Request& r) override {
        const ModbusRange range = r.protocol == Protocol::Hart ? ModbusRange() : RangeOf(r.data);
        for (int i = 0; m_other && range.writes && i < range.count; ++i)
            if (memory.registers().At(range.first + i).entry == m_other) {
                m_other = nullptr;
                memory.Set(m_what, m_value);
            }
        return true;
    }

private:
    std::string m_what;
    double m_value = 0;
    const RegisterEntry* m_other = nullptr;
};
const Offer<OtherMaster> offered;
}  // namespace
}  // namespace simulated
