// The wizard's command, and its last page.
#include "client/verification/knowndensity/knowndensity.h"
#include "client/shell/app/commands.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/reportpage.h"

namespace {
// The report page works on what the results page has left in the shared run: the newest test and
// its errors.
class CFlowCalPropertyPage5 : public ReportPage {
public:
    explicit CFlowCalPropertyPage5(KnownDensityVerification& v) : ReportPage(kDensityReportDialog, v), m_run(v) {}

private:
    std::optional<TestReport> MakeReport(Medium medium) const override {
        // There is no newest test if the viewed fluid has no results, and then there is no report.
        if (!m_run.newest) return {};
        return ::MakeReport(*m_run.newest, m_run.errors, m_run.meter, medium);
    }
    DWORD Store() override {
        // The question comes only after a change of configuration, and No is the default, so a
        // purge takes a deliberate Yes.
        const bool purge =
            m_run.test.bConfigChanged &&
            Say(LoadString(IDS_ASK_PURGE), MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2, IDS_PURGE_CAPTION) == IDYES;
        return m_run.database.AddTestInfoKD(m_run.test, m_run.reference, purge);
    }
    KnownDensityVerification& m_run;
};

const OfferCommand offered(ID_METER_VERIFICATION, [] {
    // The pages keep references to this object, so it has to outlive them.
    KnownDensityVerification v;
    RunWizard(v, {NewMeterPage(v), NewDefinitionPage(v), NewRunPage(v), NewResultsPage(v),
                  std::make_unique<CFlowCalPropertyPage5>(v)});
});
}  // namespace
