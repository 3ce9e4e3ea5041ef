/*
 * Runs the stiffness test inside the wizard and decides when the user may go on. Starting,
 * following and aborting are left to StiffnessRun, which the page feeds with clicks and arriving
 * values and which reports back through onOutcome. An outcome is written into the shared test
 * together with the limit by which it was judged, and an empty one withdraws the verdict. Next is
 * open while the verdict's limit still equals the test's limit, so another limit from the page
 * before asks for another run.
 */
#include "client/verification/structuralintegrity/stiffnessrun.h"
#include "client/verification/structuralintegrity/structuralintegrity.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/pages.h"
#include "client/verification/wizard/runpage.h"
#include "platform/base/time.h"
#include "platform/ui/lights.h"
#include <cmath>

namespace {
constexpr Line kLines[] = {
    Box(-1, L"Test Conditions"),
    Use(RunPage::kTestRows),
    EndBox(),
    Column(),
    Use(kConditionRows<RunDialog>),
    Below(),
    Use(RunPage::kComparisonRows),
    Box(1443, L"Meter Verification"),
    Use(StiffnessRun::kStartRows),
    Below(),
    Use(StiffnessRun::kStatusRows),
    EndBox(),
};
constexpr DialogTemplate kDialog{344, L"Structural Integrity Meter Verification - Start", kLines};

class CFlowCalSIPropertyPage3 : public PageOf<FcfvP3VerifyGroup, RunPage> {
public:
    explicit CFlowCalSIPropertyPage3(StiffnessVerification& v) : PageOf(kDialog, v, IDS_SI_COMPARISON_NOTE), m_run(v) {
        m_test.onOutcome = [this](auto outcome) { TakeOutcome(outcome); };
    }

private:
    bool OnPageMessage(MSG& m) override {
        return On(m, this).Clicked(StiffnessDialog::StartAbort, &CFlowCalSIPropertyPage3::OnStartAbort) ||
               RunPage::OnPageMessage(m);
    }
    void OnStartAbort() { m_test.OnStartAbort(); }
    // While another page is in front, arriving values don't reach the run, so they can't raise its
    // message boxes over that page.
    void OnValuesShown() override {
        if (IsActive()) m_test.OnValues();
    }
    void OnEnter() override;
    void TakeOutcome(std::optional<StiffnessRun::Outcome>);
    // An empty optional equals no number, so without a verdict this is false. A verdict at 4.0
    // stops counting when the definition page has since recorded 3.0.
    bool IsDone() const { return m_limitOfVerdict == m_run.test.dfpUncertaintyLimit; }
    bool OnLeaveForward() override { return IsDone(); }
    // A run under way is aborted and its progress forgotten before the wizard turns the page.
    bool OnWizardBack() override {
        m_test.Leave();
        return RunPage::OnWizardBack();
    }
    // MayClose may ask the user and abort the run. If it refuses, RunPage isn't consulted.
    bool OnQueryCancel() override { return m_test.MayClose() && RunPage::OnQueryCancel(); }

    StiffnessRun m_test{*this, group(), LightIdle};
    StiffnessVerification& m_run;
    std::optional<float> m_limitOfVerdict;  // a verdict doesn't hold for another limit
};

void CFlowCalSIPropertyPage3::OnEnter() {
    AllowNext(IsDone());
    std::vector<StructuralIntegrityTest> previous;
    ShowTest(m_run.test, m_run.GetStoredTests(previous, 1), previous);
}

// Called with nothing when a run begins or is seen going on, and with an outcome after a completed
// one. An aborted run brings no outcome, so Next stays closed.
void CFlowCalSIPropertyPage3::TakeOutcome(std::optional<StiffnessRun::Outcome> outcome) {
    StructuralIntegrityTest& test = m_run.test;
    m_limitOfVerdict.reset();
    // Rounding to a tenth of a percent removes float noise, which would disturb the comparison in
    // IsDone: 0.04 gives 40 and then 4.0, and so does 0.0399999. If the setpoint can't be read,
    // the limit from the definition page stays.
    if (outcome) {
        // By which it was judged: another master may have changed it since the page before.
        if (const float share = group().GetStiffnessLimitSetpoint(); std::isfinite(share))
            test.dfpUncertaintyLimit = std::round(share * 1000) / 10;
        m_limitOfVerdict = test.dfpUncertaintyLimit;
        test.dtsTestDate = ToTimestamp(GetLocalTime());
        test.bMVState = outcome->passed;
        test.idStiffnessOutOfLimitsLPO = outcome->lpoOutOfLimits;
        test.idStiffnessOutOfLimitsRPO = outcome->rpoOutOfLimits;
        test.idMVCount = QorGroup::ValueOf(GetGroup()->FindItemByControl(StiffnessDialog::Counter), 0);
        // The data sets belong to the run before. They are emptied together with their marks, so
        // the results page reads each set again; a mark left behind would leave its set empty.
        test.dataSets = {};
        m_run.setsRead.reset();
    }
    isVerificationDataHeld = IsDone();
    AllowNext(IsDone());
}
}  // namespace

std::unique_ptr<WizardPage> NewRunPage(StiffnessVerification& v) {
    return std::make_unique<CFlowCalSIPropertyPage3>(v);
}
