/*
 * Shows the report of a test in a grid, prints or saves it, and on Finish has the derived page
 * store the test. Entering the page, printing and saving each call MakeReport anew, and the chart
 * comes from the shared Verification. The two buttons are enabled only if a report could be made
 * on entering, which is what allows their handlers to use the result unchecked.
 */
#include "client/verification/wizard/reportpage.h"
#include "client/shell/app/app.h"
#include "client/verification/reports/generator.h"
#include "client/verification/reports/reportgrid.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/pages.h"
#include "platform/ui/app.h"
#include "platform/ui/clickrest.h"

using namespace ReportDialog;

// Shared by both templates below, so a change to a row shows in both wizards.
static constexpr Line kLines[] = {
    Row(Ctl<CGridCtrl>(Sheet, L"", Fill)),
    Row({3000,
         L"NOTE: Reports are sent to the default printer specified in system settings.\nClick Finish to save current "
         L"test results in the database or Cancel to discard."}),
    Buttons(Ctl<CButton>(Print, L"Print Report"), Ctl<CButton>(Save, L"Save Report")),
};
constexpr DialogTemplate kDensityReportDialog{337, L"Known Density Meter Verification - Reporting and Outputs", kLines};
constexpr DialogTemplate kStiffnessReportDialog{358, L"Structural Integrity Meter Verification - Report", kLines};

ReportPage::ReportPage(const DialogTemplate& t, Verification& verification, ScreenGroup<> group)
    : WizardPage(t, verification, std::move(group)), m_verification(verification) {
    // Without a subscription WizardPage::OnSetActive doesn't read the group at each arrival,
    // unless a derived page sets m_isReadOnArrival.
    m_isSubscribed = false;
}

bool ReportPage::OnPageMessage(MSG& m) {
    return bool(On(m, this).Clicked(Print, &ReportPage::OnPrintReport).Clicked(Save, &ReportPage::OnSaveReport));
}

void ReportPage::OnEnter() {
    const auto report = MakeReport(Medium::Grid);
    // With no report the grid is given an empty optional, so that it doesn't go on showing the
    // report of an earlier visit.
    Item<CGridCtrl>(Sheet)->SetGrid(report ? std::optional(LayOutReport(*report, m_verification.chart)) : std::nullopt);
    EnableItems({Print, Save}, report.has_value());
    GetSheet()->GetDlgItem(ID_WIZFINISH)->SetFocus();
}

void ReportPage::OnPrintReport() {
    constexpr int kPages = 2;
    const CWaitCursor wait;
    const TestReport report = *MakeReport(Medium::Grid);
    const HRESULT h =
        PrintGrid(LayOutReport(report, m_verification.chart), LoadString(report.form.printJob), kPages, this);
    LetClicksRest(*GetSheet());  // a double click, or an impatient one, means one copy
    if (FAILED(h)) Say(LoadString(IDS_NOT_PRINTED));
}
void ReportPage::OnSaveReport() {
    if (!ReportGenerator::SaveReport(*MakeReport(Medium::Html), m_verification.chart, this))
        Say(LoadString(IDS_REPORTS_NOT_SAVED));
}

bool ReportPage::OnWizardFinish() {
    // Nothing is stored when results are only viewed; the answer to the cancel question decides
    // whether the wizard closes.
    if (m_verification.isViewing) return OnQueryCancel();  // asks if the user has come here from a test of his own
    const CWaitCursor wait;
    m_verification.database.Open(App().GetLanguage());  // its file may have been replaced, or may be written again
    // Store returns 0 on success. On failure the function goes on to return false, which keeps the
    // wizard open with its results, so Finish can be pressed again once the file can be written.
    if (!Store()) return true;
    Say(LoadString(IDS_TEST_NOT_STORED) + L"\n" + m_verification.database.NameFile(), MB_ICONSTOP);
    return false;
}
