/*
 * Holds the layouts and the behaviour of three small modal dialogs. Each takes its data in the
 * constructor, keeps it in a member and hands it to the controls in OnInitDialog, when these
 * exist. Only the fluid dialog returns something: its choice is copied on OK and can be read after
 * the window has gone.
 */
#include "client/verification/knowndensity/dialogs.h"
#include "platform/ui/lights.h"

namespace {
// `number` is the rule's index in DensityErrors::rules: it selects the light from kLights and
// gives the text an ID from 2554 to 2557. The texts below have to stay in the order of the
// evaluated rules.
constexpr Line Rule(int number, const wchar_t* text) {
    return Row(Ctl<CPicture>(CFcfvDetailsSpcTest::kLights[number]), {2554 + number, text, Note | Wide});
}
constexpr Line kRuleLines[] = {
    Row({-1, L"Four individual SPC rules are tested and combined to yield the overall result:"}),
    Rule(0, L"A single test value falls outside of the 3-standard deviation limit."),
    Rule(1,
         L"2 out of 3 successive test values fall on the same side of the average line and exceed the 2-standard "
         L"deviation limit."),
    Rule(2,
         L"4 out of 5 successive test values fall on the same side of the average line and exceed the 1-standard "
         L"deviation limit."),
    Rule(3, L"8 successive test values fall on one side of the average line."),
    Buttons(Ctl<CButton>(IDOK, L"OK", Default)),
};
constexpr DialogTemplate kRulesDialog{340, L"Details - SPC Test Results", kRuleLines};

constexpr Line kFluidLines[] = {
    Row({-1, L"Test Fluid"}, Ctl<CComboBox>(CFcfvTestFluidDlg::Fluids, L"", Wide)),
    Buttons(Ctl<CButton>(IDOK, L"OK", Default)),
};
constexpr DialogTemplate kFluidDialog{338, L"Known Density - Sensor Test Fluid", kFluidLines};

constexpr Line kGraphLines[] = {
    Row(Ctl<CChartCtrl>(CFcfvProcVarsGraphDlg::Graph, L"", Fill)),
    Row({-1, L"Right click on the graph to interact with it."}),
    Buttons(Ctl<CButton>(IDOK, L"Close", Default)),
};
constexpr DialogTemplate kGraphDialog{339, L"Known Density Meter Verification - Process Variables Graph", kGraphLines};
}  // namespace

CFcfvDetailsSpcTest::CFcfvDetailsSpcTest(const std::array<Verdict, 4>& rules) : CDialog(kRulesDialog), m_rules(rules) {}
bool CFcfvDetailsSpcTest::OnInitDialog() {
    // A violated rule gets the warning light and not the bad one, because statistical control
    // calls for caution and doesn't fail the sensor.
    for (std::size_t i = 0; i < m_rules.size(); ++i)
        Item<CPicture>(kLights[i])->SetPicture(By(m_rules[i], LightGood, LightWarning, LightUnknown));
    return CDialog::OnInitDialog();
}

CFcfvTestFluidDlg::CFcfvTestFluidDlg(std::vector<CString> fluids)
    : CDialog(kFluidDialog), m_fluids(std::move(fluids)) {}
bool CFcfvTestFluidDlg::OnInitDialog() {
    for (const CString& fluid : m_fluids) Item<CComboBox>(Fluids)->AddString(fluid);
    Item<CComboBox>(Fluids)->SetCurSel(1);
    return CDialog::OnInitDialog();
}
void CFcfvTestFluidDlg::OnOK() {
    // The text is read before the base class ends the dialog. After a cancel this line hasn't run,
    // and m_chosen stays empty.
    m_chosen = GetDlgItemText(Fluids);
    CDialog::OnOK();
}

CFcfvProcVarsGraphDlg::CFcfvProcVarsGraphDlg(Chart chart) : CDialog(kGraphDialog), m_chart(std::move(chart)) {}
bool CFcfvProcVarsGraphDlg::OnInitDialog() {
    // The control gets the chart here, since it doesn't exist yet when the constructor runs.
    Item<CChartCtrl>(Graph)->SetChart(m_chart);
    return CDialog::OnInitDialog();
}
