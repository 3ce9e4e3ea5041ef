// The limit is the transmitter's. Another one goes out when the user goes on.
#include "client/verification/structuralintegrity/structuralintegrity.h"
#include "client/verification/wizard/definitionpage.h"
#include "client/verification/wizard/pages.h"
#include "platform/ui/app.h"
#include <cmath>

namespace {
constexpr Line kLines[] = {
    Use(DefinitionPage::kCustomerRows),
    Box(-1, L"Test Definition"),
    Use(DefinitionPage::kTestRows),
    EndBox(),
    Column(),
    Use(kConditionRows<DefinitionDialog>),
    Below(),
    Row({-1, L"Note: See Help for advice on setting Specification Uncertainty Limit."}),
};
constexpr DialogTemplate kDialog{356, L"Structural Integrity Meter Verification - Test Definition", kLines};

// Reads the conditions and compensation settings from the transmitter into the wizard's shared
// test, which later pages fill further. The limit takes a longer way: a choice in the list waits
// in m_chosen and is sent when the user goes forward.
class CFlowCalSIPropertyPage2 : public PageOf<FcfvP2TestDefSIGroup, DefinitionPage> {
public:
    explicit CFlowCalSIPropertyPage2(StiffnessVerification& v) : PageOf(kDialog, v, v.test), m_run(v) {}

private:
    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this).Selected(Limit, &CFlowCalSIPropertyPage2::OnLimitChosen));
    }
    bool OnRead() override;
    void OnEnter() override;
    bool OnLeaveForward() override { return EnsureRead() && WriteStiffnessLimit(); }
    // Nothing is sent here, so the user can change the choice repeatedly, or go back, without
    // touching the transmitter.
    void OnLimitChosen() { m_chosen = GetDlgItemText(Limit); }
    bool ShowStiffnessLimit();
    bool WriteStiffnessLimit();

    StiffnessVerification& m_run;
    bool m_isPrefilled = false;
    CString m_chosen;  // a limit that the transmitter doesn't have yet
};

bool CFlowCalSIPropertyPage2::OnRead() {
    IFcfvP2TestDefSI& device = group();
    StructuralIntegrityTest& test = m_run.test;
    // The cast assigns the Conditions part alone, so what other pages put in the rest of the test
    // survives a new reading.
    static_cast<Conditions&>(test) = ConditionsOn<DefinitionDialog>(*this, device);
    test.dfpMassFlowCutoff = device.GetLowFlowCutoff();
    test.dfpDensityTempCoef = device.GetDensityTemperatureCoefficient();
    test.dfpTempDamping = device.GetTemperatureDamping();
    test.dfpPressCompFlowFactor = device.GetFlowPressureCorrectionFactor();
    test.dfpPressCompDensityFactor = device.GetDensityPressureCorrectionFactor();
    test.dfpPressFlowCal = device.GetFlowCalibrationPressure();
    test.bPressureCompEnabled = device.IsPressureCompensationEnabled();
    test.dfpDensityForFDCal = device.GetFdCalDensity();
    test.dfpFD = device.GetFlowingDensityFactor();
    return !IsMissing(DensityUnit) && ShowStiffnessLimit();  // without a unit it would be in no history
}

// Takes the customer texts over from one stored test. The flag is set once a test was found: what
// the user has edited since isn't overwritten on coming back, while a failed or empty query is
// tried again at the next entry.
void CFlowCalSIPropertyPage2::OnEnter() {
    if (m_isPrefilled) return;
    std::vector<StructuralIntegrityTest> previous;
    Report(m_run.GetStoredTests(previous, 1));
    m_isPrefilled = !previous.empty();
    if (m_isPrefilled) ShowCustomerTexts(previous[0]);
}

// The setpoint is a fraction and the list shows percent: 0.04 becomes 4. A setpoint that isn't
// finite clears the selection and returns false, which makes OnRead fail.
bool CFlowCalSIPropertyPage2::ShowStiffnessLimit() {
    const float percent = group().GetStiffnessLimitSetpoint() * 100;
    if (!std::isfinite(percent)) return Limits().SetCurSel(-1), false;
    const CString text = LimitText(percent);
    // A setpoint that the list lacks is inserted before the first entry that doesn't compare less,
    // so the value in force can be selected too.
    int at = 0;
    while (at < Limits().GetCount() && Limits().GetText(at) < text) ++at;
    if (Limits().FindStringExact(text) < 0) Limits().InsertString(at, text);
    // A pending choice stays selected when values are read again. The test still records the
    // transmitter's own limit, since the choice isn't in force yet.
    Limits().SetCurSel(Limits().FindStringExact(m_chosen.empty() ? text : m_chosen));
    m_run.test.dfpUncertaintyLimit = ParseUserNumber(text);
    return true;
}

bool CFlowCalSIPropertyPage2::WriteStiffnessLimit() {
    // Emptied before ShowStiffnessLimit runs below, so the list then selects the transmitter's
    // value. After a failed write the user has to choose again.
    const CString chosen = std::exchange(m_chosen, {});
    if (chosen.empty()) return true;
    const CWaitCursor wait;
    // Back from percent to a fraction with five decimals: a choice of 4.0 is sent as 0.04000.
    const CString setpoint = Format(L"%.5f", ParseUserNumber(chosen) / 100);
    ProcessingToken token = TakeToken(this);
    const DWORD result = group().WriteStiffnessLimitSetpoint(setpoint);
    token.Release();
    if (!ShowStiffnessLimit()) ForgetRead();  // what the transmitter has now
    Report(result);
    return !result;
}
}  // namespace

std::unique_ptr<WizardPage> NewDefinitionPage(StiffnessVerification& v) {
    return std::make_unique<CFlowCalSIPropertyPage2>(v);
}
