// Zeroing the sensor: it takes two seconds and always succeeds.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Zero : public Behaviour {
public:
    explicit Zero(State& s) : Behaviour(s) {
        for (const HartSet start : {HartSet::C043_SetPVZero, HartSet::C052_SetTransmitterVarZero})
            OnCommand(start, [this](const Fields&) { return Run(true), 0; });
        OnCommand(HartSet::C184_StopZeroing, [this](const Fields&) { return Run(false), 0; });
        memory.OnWrite(kCoil, [this](double on, int) { return Run(on != 0), true; });
        memory.Live(kCoil, [this] { return m_left > 0; });
    }
    void Pass(double seconds) override {
        if (m_left > 0 && (m_left -= seconds) <= 0) Run(false);
    }

private:
    void Run(bool on) {
        m_left = on ? 2 : 0;
        alarms.Set(Alarm::CalibrationInProgress, on);
    }
    static constexpr std::string_view kCoil = "b00005_PerformAutoFlowZero";
    double m_left = 0;  // seconds
};
const Offer<Zero> offered;
}  // namespace
}  // namespace simulated
