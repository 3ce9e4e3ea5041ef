// What enhanced density makes of the process.
#include "client/views/monitoring/edprocessvars.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/app/app.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/edrows.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qoronoffpic.h"

namespace {
using namespace EdProcessVarsDialog;
using namespace Variable;
const ClientText IDS_ED_VARS(10057, L"ED Process Variables");
const ClientText IDS_ED_VARS_TITLE(10744, L"ED Process Variables - ");

// Takes all three control ids from the variable's entry in the shared table, so the layout and
// EdRows refer to the same controls.
constexpr Line Shows(int variable, const wchar_t* label, const wchar_t* unit = L"") {
    const VariableRow& row = RowOf(variable);
    return Row({row.label, label}, Value(row.value), {row.unit, unit});
}
constexpr Line kLines[] = {
    Box(1012, L"Volume At Reference Temp "),
    Shows(EdStandardVolumeFlow, L"Flow"),
    Shows(EdStandardVolumeTotal, L"Total"),
    Shows(EdStandardVolumeInventory, L"Inv"),
    EndBox(),
    Box(-1, L"Net Mass"),
    Shows(EdNetMassFlow, L"Flow"),
    Shows(EdNetMassTotal, L"Total"),
    Shows(EdNetMassInventory, L"Inv"),
    EndBox(),
    Box(-1, L"Net Volume"),
    Shows(EdNetVolumeFlow, L"Flow"),
    Shows(EdNetVolumeTotal, L"Total"),
    Shows(EdNetVolumeInventory, L"Inv"),
    EndBox(),
    Column(),
    Box(1022, L"Other"),
    Shows(EdDensityAtReference, L"Density At Reference Temp"),
    Shows(EdConcentration, L"Concentration"),
    Shows(EdDensitySG, L"Specific Gravity", L"SGU"),
    Shows(EdDensityBaume, L"Baume", L"degBaume"),
    Row({-1, L"Active Curve:"}, {ActiveCurve}),
    EndBox(),
    Row(Ctl<QorOnOffPic>(Extrapolation), {-1, L"Extrapolation Warning"}),
    Row(Ctl<QorOnOffPic>(BadFit), {-1, L"Bad Fit Data Fault"}),
};
constexpr DialogTemplate kDialog{199, L"ED Process Variables", kLines};

// Copies the shared table into the form that EdRows takes, so a variable added to the table
// reaches m_rows without a change here.
std::vector<EdRows::Row> AllRows() {
    std::vector<EdRows::Row> rows;
    for (const VariableRow& row : kRows) rows.push_back({row.variable, row.label, row.value, row.unit});
    return rows;
}

class EdProcessVarsView : public WinFormView {
public:
    explicit EdProcessVarsView(ScreenGroup<> group)
        : WinFormView(kDialog, IDS_ED_VARS, IDS_ED_VARS_TITLE, false, std::move(group)) {}
    bool OnMessage(MSG& m) override {
        return On(m, this).Timer(CurveTimer, &EdProcessVarsView::OnCurveTimer) || WinFormView::OnMessage(m);
    }

protected:
    void OnInitialUpdate() override {
        // There may be no transmitter in the session, in which case the labels are skipped. They
        // are loaded before the base class starts the page.
        if (const auto t = Session().GetTransmitter()) t->LoadTotalizerLabels();
        WinFormView::OnInitialUpdate();
    }
    // Updates the rows for the current mode, then reads the active curve only if it differs from
    // the last one seen. During a communication failure m_lastSeen stays as it is, so the change
    // is noticed again on a later pass.
    void OnValuesShown() override {
        const int mode = m_device.GetEDMode();
        m_rows.Show(*GetGroup(), mode);
        const bool isAnotherCurve = m_device.GetCurve() != m_lastSeen && !m_updater.HasCommunicationFailure();
        if (isAnotherCurve) Report(ShowActiveCurve());
    }

private:
    enum : UINT { CurveTimer = 1, kCurveRetryMs = 5000 };
    // A Windows timer repeats until it is killed, and only ShowActiveCurve kills it. During a
    // communication failure this does nothing, so the next try comes five seconds later.
    void OnCurveTimer() {
        if (!m_updater.HasCommunicationFailure()) Report(ShowActiveCurve());
    }
    // Shows the active curve's name and its concentration unit. It first stops the timer, so that
    // one call leaves at most one retry pending.
    DWORD ShowActiveCurve() {
        KillTimer(CurveTimer);
        const ProcessingToken token = TakeToken(this);
        IEDProcessVars::Curve curve;
        const DWORD result = m_device.ReadActiveCurve(&curve);
        // Recorded even if the read failed; otherwise every refresh would repeat the read for the
        // same curve.
        m_lastSeen = m_device.GetCurve();
        // The index counts from 0 and the display from 1, so index 2 shows as "3." and the name. A
        // negative index means no curve, and the field is emptied.
        SetDlgItemText(ActiveCurve, curve.index < 0 ? CString() : Format(L"%d. %s", curve.index + 1, curve.name));
        SetDlgItemText(RowOf(EdConcentration).unit, curve.concentrationUnit);
        // A read that succeeds without naming a curve is tried again later. A failed one isn't;
        // its result goes to the caller to report.
        if (curve.index < 0 && !result) SetTimer(CurveTimer, kCurveRetryMs);
        return result;
    }
    // Initialized after the base class, which must already hold the group. A group without this
    // interface makes the cast throw.
    IEDProcessVars& m_device = dynamic_cast<IEDProcessVars&>(*GetGroup());
    EdRows m_rows{*this, m_updater, AllRows()};
    IEDProcessVars::Curve m_lastSeen;
};
using EDProcessVarsNickel = PageOf<EDProcessVarsNickelGroup, EdProcessVarsView>;
}  // namespace

/// It moves the curve index, so the configuration page has to know of it.
class EDProcessVars : public PageOf<EDProcessVarsGroup, EdProcessVarsView> {
public:
    // The notice goes out before the base class handles the destruction, while the view is still
    // whole.
    bool OnMessage(MSG& m) override {
        if (m.message == WM_DESTROY) Announce(false);
        return EdProcessVarsView::OnMessage(m);
    }

protected:
    void OnInitialUpdate() override {
        EdProcessVarsView::OnInitialUpdate();
        Announce(true);
    }

private:
    // The flag is set before the message is posted, so the tab finds the new value when it handles
    // it. PostMessage doesn't wait for that.
    static void Announce(bool isOpen) {
        App().enhancedDensityViewOpen = isOpen;
        PostMessage(App().enhancedDensityTab, WM_ED_VIEW_CHANGED);
    }
};

// This screen announces itself to the configuration tab; the Nickel one uses the plain view and
// doesn't.
static const OfferScreen<EDProcessVars> kStandardScreen("EDProcessVars");
static const OfferScreen<EDProcessVarsNickel> kNickelScreen("EDProcessVarsNickel");
