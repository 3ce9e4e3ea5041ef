// The base of the groups that fix or trim a milliamp output.
#pragma once
#include "client/hart/calibration/calibrationgroup.h"
#include "client/views/calibration/outputs/outputs.h"

/// `ByNumber`: with the commands that name an output; else with those of the primary current.
template <class Kind, int Output, bool ByNumber>
class HartMilliampGroup : public HartCalibrationGroup<Kind> {
public:
    DWORD FixOutput(float milliamps) override { return SendLevel(m_fix, milliamps); }
    DWORD UnfixOutput() override {
        const auto t = Session().GetTransmitter();
        return t ? FixOutput(t->GetUnfixValue()) : QOR_E_NOT_SUPPORTED;
    }

protected:
    HartMilliampGroup() {
        this->whole(m_fix);
        if (ByNumber) this->whole(m_output);
    }
    void BindCurrent() {
        if (Output == 1) {
            this->bind(m_primary["sfpPVCurrent"], {FixDialog::PresentOutput});
            return;
        }
        this->bind(m_output["sfpAnalogOutLevel"], {FixDialog::PresentOutput});
        this->refresh(m_output, {Output});
    }
    DWORD SendLevel(HartCommand& command, float milliamps) {
        if (!ByNumber) return this->execute(command, {milliamps});
        // Kept: a release must not depend on another read.
        if (m_unit < 0) {
            if (const DWORD r = m_output.Ask({Output})) return r == QOR_S_NO_RESPONSE ? QOR_E_SYNC_READ_FAILED : r;
            m_unit = this->ValueOf(m_output["byAnalogOutUnitsCode"]);
        }
        return m_unit < 0 ? QOR_E_ITEM_NOT_FOUND : this->execute(command, {Output, m_unit, milliamps});
    }

private:
    std::conditional_t<ByNumber, C066_EnterExitFixedAnalogOutMode, C040_EnterExitFixedPVCurrentMode> m_fix{*this};
    C060_ReadAnalogOutAndPctRange m_output{*this};
    C002_ReadPVCurrentAndPctRange m_primary{*this};
    int m_unit = -1;
};
