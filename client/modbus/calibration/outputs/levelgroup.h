// The base of the groups that fix an output at a level.
#pragma once
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/outputs/outputs.h"

// The first is read and shown, the second is only written.
struct LevelRegisters {
    Register present, fixed;
};
// Indexed by the output's number less one.
inline constexpr LevelRegisters kMilliampLevels[] = {
    {Open("sfp3xxxx_Milliamp1Level"), Open("sfp4xxxx_FixedMilliamp1")},
    {Open("sfp3xxxx_Milliamp2Level"), Open("sfp4xxxx_FixedMilliamp2")},
};

template <class Kind>
class LevelGroup : public CalibrationGroup<Kind> {
public:
    DWORD FixOutput(float level) override { return this->Send(m_fixed, level); }
    // There is no register for releasing an output: a special level, which depends on the
    // transmitter, goes to the same register. Without a transmitter that level is unknown, and
    // nothing is sent.
    DWORD UnfixOutput() override {
        const auto t = Session().GetTransmitter();
        return t ? FixOutput(t->GetUnfixValue()) : QOR_E_NOT_SUPPORTED;
    }

protected:
    explicit LevelGroup(const LevelRegisters& registers) : m_fixed(registers.fixed) {
        this->bind(registers.present, {FixDialog::PresentOutput});
        // Also makes the item that Send looks up.
        this->BindAction(m_fixed, {FixDialog::Fix, FixDialog::Unfix});
    }

private:
    const Register m_fixed;
};
