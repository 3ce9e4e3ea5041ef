/*
 * Judges the new test together with the sensor's earlier ones, or only stored tests when the user
 * is viewing results. On each entry the history is loaded and evaluated first, then the lights,
 * texts and chart are set from it. The newest test, the errors and the chart stay in the shared
 * run, where the report page picks up the first two.
 */
#include "client/verification/evaluation/charts.h"
#include "client/verification/knowndensity/dialogs.h"
#include "client/verification/knowndensity/knowndensity.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/details.h"
#include "client/verification/wizard/pages.h"
#include "platform/ui/lights.h"

using namespace DensityResultsDialog;

namespace {
constexpr Line kLines[] = {
    Box(-1, L"Test Results"),
    Row(Ctl<CPicture>(SpecLight), {-1, L"Specification Limits Test"}, {SpecText}),
    Row(Ctl<CPicture>(SpcLight), {-1, L"Statistical Process Control Tests"}, {SpcText},
        Ctl<CButton>(SpcDetails, L"Details...")),
    Row(Ctl<CPicture>(StabilityLight), {StabilityText}, {}, Ctl<CButton>(StabilityDetails, L"Details...")),
    EndBox(),
    Row(Ctl<CChartCtrl>(Graph, L"", Fill)),
    Row({-1, L"Right click on the graph to interact with it."}),
};
constexpr DialogTemplate kDialog{336, L"Known Density Meter Verification - Test Results and Analysis", kLines};

const ClientText IDS_STABILITY_WARNED(L"Process Variables Stability Warning"),
    IDS_NO_STABILITY_WARNING(L"Process Variables Stability Warning: none");

class CFlowCalPropertyPage4 : public WizardPage {
public:
    explicit CFlowCalPropertyPage4(KnownDensityVerification& v) : WizardPage(kDialog, v), m_run(v) {}

private:
    bool OnPageMessage(MSG& m) override {
        using P = CFlowCalPropertyPage4;
        return bool(
            On(m, this).Clicked(SpcDetails, &P::OnSpcDetails).Clicked(StabilityDetails, &P::OnStabilityDetails));
    }
    void OnEnter() override {
        LoadHistory();
        ShowResults();
    }
    void LoadHistory();
    void ShowResults();
    void OnSpcDetails() { CFcfvDetailsSpcTest(m_run.errors.rules).DoModal(); }
    void OnStabilityDetails() {
        // The list of unstable variables comes from this run's collection, so the button is
        // enabled only for a new test with a stability warning.
        CFcfvDetailsMsg(LoadString(IDS_UNSTABLE_VARIABLES) + m_run.collection.StabilityText(),
                        LoadString(IDS_STABILITY_DETAILS))
            .DoModal();
    }
    KnownDensityVerification& m_run;
};

void CFlowCalPropertyPage4::LoadHistory() {
    std::vector<KnownDensityTest> tests;
    const DWORD lookup = m_run.database.GetTestResultsKD(m_run.isViewing ? m_run.viewedFluid : m_run.test.txtTestFluid,
                                                         m_run.test.txtSensorSerial, tests);
    Report(lookup);
    if (!m_run.isViewing) {
        // The new test isn't in the database yet; the report page stores it. It goes to the front
        // because Evaluate expects the newest first and takes the limit and the number of
        // reference points from there.
        tests.insert(tests.begin(), m_run.test);
        isVerificationDataHeld = true;
    }
    // Set before the early return below, so a new test can still be reported when the lookup has
    // failed, though without verdicts.
    m_run.newest = tests.empty() ? std::nullopt : std::optional(tests.front());
    // Clears what an earlier visit to the page has left; the verdicts are NotEvaluated again if
    // the function returns early.
    m_run.errors = {};
    m_run.chart.reset();
    if (lookup || tests.empty()) return;  // without its history, a test would pass as the sensor's first
    // When viewing, Keep makes the evaluation use the reference flags stored with the tests,
    // whatever was chosen on the definition page.
    m_run.errors = Evaluate(tests, m_run.isViewing ? SpcReference::Keep : m_run.reference);
    m_run.chart = DensityErrorsChart(m_run.errors, tests.front());
}

void CFlowCalPropertyPage4::ShowResults() {
    const Verdict byLimit = m_run.errors.byLimit, spc = m_run.errors.spc;
    // Relies on the enum's values: a warning gives false, which is 0 or Violated, and no warning
    // gives 1 or Passed. Stored tests have no verdict here, as the collection isn't theirs.
    const Verdict stability = m_run.isViewing ? Verdict::NotEvaluated : Verdict(!m_run.test.bStabilityWarning);
    SetLight(SpecLight, By(byLimit, LightGood, LightBad, LightUnknown));
    SetDlgItemText(SpecText, LoadString(By(byLimit, IDS_SPEC_PASS, IDS_SPEC_FAIL, IDS_SPEC_UNKNOWN)));
    // A violation of the statistical rules shows as a caution, while one of the specification
    // limit above shows as a failure.
    SetLight(SpcLight, By(spc, LightGood, LightWarning, LightUnknown));
    SetDlgItemText(SpcText, LoadString(By(spc, IDS_PASS, IDS_CAUTION, IDS_NOT_EVALUATED)));
    // The details tell which rule was broken, so they are offered only if one was.
    EnableItems({SpcDetails}, spc == Verdict::Violated);
    SetLight(StabilityLight, By(stability, LightGood, LightWarning, LightUnknown));
    SetDlgItemText(StabilityText,
                   LoadString(By(stability, IDS_NO_STABILITY_WARNING, IDS_STABILITY_WARNED, IDS_STABILITY_WARNED)));
    EnableItems({StabilityDetails}, stability == Verdict::Violated);
    // After a failed lookup the chart has been reset, so the graph doesn't keep showing the former
    // one.
    Item<CChartCtrl>(Graph)->SetChart(m_run.chart);
}
}  // namespace

std::unique_ptr<WizardPage> NewResultsPage(KnownDensityVerification& v) {
    return std::make_unique<CFlowCalPropertyPage4>(v);
}
