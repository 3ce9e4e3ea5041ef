/*
 * Shows the outcome of a stiffness test, either the one just run or those stored in the database.
 * On entry the page completes the shared test with data sets from the transmitter, gathers it with
 * the stored tests, and derives the light, the sentence and the chart from that collection. The
 * order matters, because the collection copies the shared test: sets read later would be missing
 * in the copy. The newest test stays in the shared StiffnessVerification, where the report page
 * finds it. Viewing skips the transmitter's data sets and starts from the stored tests.
 */
#include "client/verification/evaluation/charts.h"
#include "client/verification/structuralintegrity/structuralintegrity.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/pages.h"
#include "platform/base/time.h"
#include "platform/com/recentanswers.h"
#include "platform/ui/lights.h"

using namespace StiffnessResultsDialog;

namespace {
constexpr Line kLines[] = {
    Box(2617, L"Meter Verification"),
    Row(Ctl<CPicture>(VerdictLight), {VerdictText, L"", Note}),
    EndBox(),
    Row(Ctl<CChartCtrl>(Graph, L"", Fill)),
    Row({-1, L"Right click on the graph to interact with it.\nClick '< Back' to collect data again."}),
};
constexpr DialogTemplate kDialog{347, L"Structural Integrity Meter Verification - Test Results", kLines};

const ClientText IDS_TESTED_ON(L"Previous test, of %s:"), IDS_TESTED_SOMETIME(L"Previous test, its date is lost:");

// A stored date need not exist. With month 13, say, the status isn't valid, and the sentence says
// that the date is lost.
CString Previous(const TIMESTAMP& t) {
    const COleDateTime date(t.year, t.month, t.day, t.hour, t.minute, t.second);
    return date.GetStatus() == COleDateTime::valid ? FillText(LoadString(IDS_TESTED_ON), {date.Format(DATE_SHORTDATE)})
                                                   : LoadString(IDS_TESTED_SOMETIME);
}

class CFlowCalSIPropertyPage4 : public PageOf<FcfvP4DataCollectGroup, WizardPage> {
public:
    explicit CFlowCalSIPropertyPage4(StiffnessVerification& v) : PageOf(kDialog, v), m_run(v) {
        m_isSubscribed = false;
    }

private:
    void OnEnter() override {
        if (!m_run.isViewing) ReadDataSets();
        CollectResults();
        ShowVerdict();
        Item<CChartCtrl>(Graph)->SetChart(m_run.chart);
    }
    void ReadDataSets();
    void CollectResults();
    void ShowVerdict();

    StiffnessVerification& m_run;
};

/// Those that are still lacking: coming back to the page tries them again, and loses none.
void CFlowCalSIPropertyPage4::ReadDataSets() {
    std::optional<AnswersSince> begun(std::in_place);  // over HART one tells all the sets
    CString lacking;
    DWORD result = 0;
    for (std::size_t set = 0; set < DataSet::kSets; ++set) {
        if (m_run.setsRead[set]) continue;
        // After one missing answer the remaining sets aren't requested. If set 2 stays silent, set
        // 3 and those after it are listed as lacking too, unless an earlier visit has read them.
        if (result != QOR_S_NO_RESPONSE) result = group().ReadDataSet(int(set), m_run.test.dataSets[set].values);
        m_run.setsRead[set] = !result;
        if (result) lacking += (lacking.empty() ? L"" : L", ") + std::to_wstring(set);
    }
    begun.reset();
    if (!lacking.empty()) Say(FillText(LoadString(IDS_DATA_SETS_NOT_READ), {lacking}));
}

// Whatever stands at the front becomes the newest test, so the new one is inserted there. Newest
// and chart are reset before the check for an empty list, so nothing from an earlier visit remains
// when there is no test.
void CFlowCalSIPropertyPage4::CollectResults() {
    std::vector<StructuralIntegrityTest> tests;
    Report(m_run.GetStoredTests(tests));
    if (!m_run.isViewing) tests.insert(tests.begin(), m_run.test);
    m_run.newest.reset();
    m_run.chart.reset();
    if (tests.empty()) return;
    for (auto text : {&MeterSetup::txtTransModel, &MeterSetup::txtTransSerial, &MeterSetup::txtSensorModel})
        tests.front().*text = m_run.test.*text;  // also a stored test is shown with the meter as it is now
    m_run.newest = tests.front();
    m_run.chart = StiffnessChart(tests);
}

void CFlowCalSIPropertyPage4::ShowVerdict() {
    // With no test to show, the verdict is NotEvaluated, which gives the unknown light and the
    // text UNKNOWN.
    const Verdict verdict = m_run.newest ? Verdict(m_run.newest->bMVState) : Verdict::NotEvaluated;
    SetLight(VerdictLight, By(verdict, LightGood, LightBad, LightUnknown));
    CString text = Trimmed(LoadString(By(verdict, IDS_METER_PASSED, IDS_METER_FAILED, IDS_NOT_EVALUATED)));
    // The verdict was trimmed above, so a single space joins it to the sentence with the date.
    if (m_run.isViewing && m_run.newest) text = Previous(m_run.newest->dtsTestDate) + L" " + text;
    SetDlgItemText(VerdictText, text);
}
}  // namespace

std::unique_ptr<WizardPage> NewResultsPage(StiffnessVerification& v) {
    return std::make_unique<CFlowCalSIPropertyPage4>(v);
}
