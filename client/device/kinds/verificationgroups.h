// What the groups of meter verification have in common over both protocols.
#pragma once
#include "client/device/kinds/groupbase.h"

struct Loan;

// Only a good value counts: the last one before a failure must not pass as a sample or a verdict.
float LiveFloat(const ClientSideItem*);  ///< else not a number
int LiveCode(const ClientSideItem*);     ///< else -1

/// Reads a setting from the device, as a text from which the same float is made again. Empty without such an item.
DWORD WriteExactText(QorGroup&, ClientSideItem*, const CString& text);
/// Its texts are in the unit of the first read, whatever the transmitter has been set to since.
class LowDensityCutoff {
public:
    LowDensityCutoff() = default;
    LowDensityCutoff(ClientSideItem* value, ClientSideItem* unit) : m_value(value), m_unit(unit) {}
    DWORD Read(QorGroup&, CString* text);
    DWORD Write(QorGroup&, const CString& text);
    DWORD DescribeLoan(QorGroup&, const CString& former, Loan&);  ///< for a while in which it is 0
    int GetUnit() const { return m_readIn; }
    static bool AreSame(const CString&, const CString&);  ///< but for what another unit in between has rounded

private:
    DWORD ReadBoth(QorGroup&);
    ClientSideItem *m_value = nullptr, *m_unit = nullptr;
    int m_readIn = -1;
};
DWORD WriteCode(QorGroup&, ClientSideItem*, int code);
float FlowCalFactorOf(const ClientSideItem* calibrationText);

/// The five operating conditions; the protocol's class binds the items.
template <class Kind>
class ConditionsGroup : public Kind {
public:
    float GetMassFlowRate() override { return LiveFloat(m_massFlow.value); }
    int GetMassFlowUnit() override { return LiveCode(m_massFlow.unit); }
    float GetVolumeFlowRate() override { return LiveFloat(m_volumeFlow.value); }
    int GetVolumeFlowUnit() override { return LiveCode(m_volumeFlow.unit); }
    float GetDensity() override { return LiveFloat(m_density.value); }
    int GetDensityUnit() override { return LiveCode(m_density.unit); }
    float GetTemperature() override { return LiveFloat(m_temperature.value); }
    int GetTemperatureUnit() override { return LiveCode(m_temperature.unit); }
    float GetPressure() override { return LiveFloat(m_pressure.value); }
    int GetPressureUnit() override { return LiveCode(m_pressure.unit); }

protected:
    struct {
        ClientSideItem *value = nullptr, *unit = nullptr;
    } m_massFlow, m_volumeFlow, m_density, m_temperature, m_pressure;
};

/// The transmitter's stiffness test; the protocol's class binds the items.
template <class Kind>
class StiffnessTestGroup : public Kind {
public:
    using Kind::Kind;
    DWORD ReadRun() override {
        ClientSideItem* const items[] = {m_state, m_counter};
        return this->ReadItems(items);
    }
    int GetAlgorithmState() override { return LiveCode(m_state); }
    int GetCounter() override { return LiveCode(m_counter); }
    int GetAbortCode() override { return LiveCode(m_abortCode); }
    int GetStateAtAbort() override { return LiveCode(m_stateAtAbort); }
    int GetAlgorithmProgress() override { return LiveCode(m_progress); }
    int GetLpoStiffnessOutOfLimits() override { return LiveCode(m_lpoOutOfLimits); }
    int GetRpoStiffnessOutOfLimits() override { return LiveCode(m_rpoOutOfLimits); }
    int IsStiffnessWithinLimits() override { return !GetLpoStiffnessOutOfLimits() && !GetRpoStiffnessOutOfLimits(); }
    DWORD SetOutputStateDuringVerification(int state) override { return WriteCode(*this, m_outputState, state); }
    DWORD StartVerification() override { return WriteCode(*this, m_enable, 1); }
    DWORD AbortVerification() override { return WriteCode(*this, m_enable, 0); }

protected:
    ClientSideItem *m_state{}, *m_counter{}, *m_abortCode{}, *m_stateAtAbort{}, *m_progress{}, *m_lpoOutOfLimits{},
        *m_rpoOutOfLimits{}, *m_outputState{}, *m_enable{};
};
