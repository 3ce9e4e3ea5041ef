// The wizard's command, and its first and last pages.
#include "client/verification/structuralintegrity/structuralintegrity.h"
#include "client/shell/app/commands.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/meter.h"
#include "client/verification/wizard/meterpage.h"
#include "client/verification/wizard/pages.h"
#include "client/verification/wizard/reportpage.h"
#include "shared/qortools/numbers.h"
#include <cmath>

namespace {
// Adds to the general meter page what depends on stored stiffness tests: the button for viewing
// them and the zero of the previous one.
class CFlowCalSIPropertyPage1 : public MeterPage {
public:
    explicit CFlowCalSIPropertyPage1(StiffnessVerification& v)
        : MeterPage(kStiffnessMeterDialog, v, v.test), m_run(v) {}

private:
    bool OnRead() override {
        using namespace MeterDialog;
        // The base must succeed first. GetStoredTests searches by the device ID and sensor serial
        // number in the shared test, which this page is built on.
        if (!MeterPage::OnRead()) return false;
        std::vector<StructuralIntegrityTest> previous;
        Report(m_run.GetStoredTests(previous, 1));
        // A failed query leaves the list empty like a new meter does: viewing is disabled and the
        // previous zero hidden.
        EnableItems({ViewResults}, !previous.empty());
        ShowItems({PreviousZeroLabel, PreviousZero, PreviousZeroUnit}, !previous.empty());
        if (!previous.empty())
            SetDlgItemText(PreviousZero, std::isnan(previous[0].dfpCurrentZero)
                                             ? LoadString(IDS_VERIFICATION_NAN)
                                             : QorUtility::FormatDouble(previous[0].dfpCurrentZero, 5, true));
        return true;
    }
    StiffnessVerification& m_run;
};

class CFlowCalSIPropertyPage5 : public PageOf<FcfvP5DataCollectGroup, ReportPage> {
public:
    explicit CFlowCalSIPropertyPage5(StiffnessVerification& v) : PageOf(kStiffnessReportDialog, v), m_run(v) {}

private:
    // Works from the copy that the results page left in newest, which may be a new or a stored
    // test. Without one there is no report.
    std::optional<TestReport> MakeReport(Medium medium) const override {
        if (!m_run.newest) return {};
        return ::MakeReport(*m_run.newest, m_run.meter, medium);
    }
    // Missing frequency-response values don't prevent storing: the user is told, and the test goes
    // into the database without them. The return value is the database's result, with the new test
    // taken from m_run.test and not from newest.
    DWORD Store() override {
        if (group().ReadFrfValues(m_run.test.frequencyResponse)) Say(LoadString(IDS_FRF_NOT_READ));
        return m_run.database.AddTestInfoSI(m_run.test);
    }
    StiffnessVerification& m_run;
};

// The pages keep references to this one local object, through which they hand data on. It is
// declared before them because it has to outlive them. Their order in the list is the order in
// which the data comes about: meter, definition, run, results, report.
const OfferCommand offered(ID_STRUCTURAL_INTEGRITY, [] {
    StiffnessVerification v;
    RunWizard(v, {std::make_unique<CFlowCalSIPropertyPage1>(v), NewDefinitionPage(v), NewRunPage(v), NewResultsPage(v),
                  std::make_unique<CFlowCalSIPropertyPage5>(v)});
});
}  // namespace
