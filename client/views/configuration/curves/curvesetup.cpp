// The tab "ED Setup": what enhanced density derives, by which curve, and all of a curve but its table.
#include "client/views/configuration/curves/curvesetup.h"
#include "catalogue/units.h"
#include "client/device/displays/displays.h"
#include "client/shell/app/app.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/leavingentry.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/views/configuration/curves/curvecopy.h"
#include "client/views/configuration/curves/curvepage.h"
#include "client/views/configuration/curves/curvewalk.h"
#include "shared/qorstore/clientdatabase.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace CurveSetupDialog;
const ClientText IDS_LOADING_CURVE(
    L"The file overwrites the curve \"%s\" in the transmitter.  Save that one first if you may need it again.");
const ClientText IDS_EDITS_LOST(L"These changes, which you haven't applied, are lost:");
const ClientText IDS_WANT_TO_LOAD(L"Do you want to overwrite the curve?");
const ClientText IDS_EDITS_NOT_SAVED(
    L"The file has the curve as it is in the transmitter, without these changes, which you haven't applied:");
const ClientText IDS_SHOW_ADVANCED(10393, L"Show Advanced User Options");
const ClientText IDS_HIDE_ADVANCED(10394, L"Hide Advanced User Options");

struct StandardVariables : QorListBox {
    StandardVariables() : QorListBox(L"EDMeasuredVars") {}
};
struct NickelVariables : QorListBox {
    NickelVariables() : QorListBox(L"EDMeasuredVarsNickel") {}
};
// The type of the list is the one difference between the two dialogs here: it names the table from
// which the process variables come.
template <class List>
constexpr Line kGlobal[] = {
    Row({-1, L"Active Curve (current processing)"}),
    Row(codes(ActiveCurve, L"EDCurveCode", Wide)),
    Row({-1, L"Derived Variable:"}),
    Row(codes(Derived, L"EDMode", Wide)),
    Row({-1, L"Available Process Variables:"}),
    Row(Ctl<List>(Variables, L"", Wide)),
    Row(check(Locked, L"Lock/Unlock ED Curves")),
    Row(button(Advanced, L"Show Advanced User Options")),
};
constexpr Line kName = Row({-1, L"Curve Name:"}, edit(Name));
constexpr Line kTrims[] = {Row({1452, L"Trim Slope:"}, edit(Slope)), Row({1453, L"Trim Offset:"}, edit(Offset))};
constexpr Line kFiles[] = {Row(button(Save, L"Save this curve to a file")),
                           Row(button(Load, L"Load this curve from a file"))};
// This layout has neither the reset button nor the four extrapolation check boxes of the nickel
// one. Code that serves both has to expect that an id has no control.
constexpr Line kStandard[] = {
    Use(kGlobal<StandardVariables>),
    Column(),
    Box(2273, L"Curve Specific Config"),
    Row({ViewNote, L"Note: Close ED Process Variable Screen to Configure the Curve!!!", Hidden}),
    Row({-1, L"Curve being configured:"}, codes(SelectedCurve, L"EDCurveCode", Wide)),
    kName,
    Row({-1, L"Reference Temperature:"}, edit(Reference), {ReferenceUnit, L"Temp Units"}),
    Row({-1, L"Water Reference Temperature:"}, edit(WaterTemperature), {WaterTemperatureUnit, L"Temp Units"}),
    Row({-1, L"Water Reference Density:"}, edit(WaterDensity), {WaterDensityUnit, L"Dens Units"}),
    Row({-1, L"Extrapolation Alarm Limit:"}, edit(AlarmLimit), {-1, L"%"}),
    Use(kTrims),
    Row({1798, L"Concentration Units Label:"}, codes(ConcentrationUnits, L"EDConcentrationCode", Wide)),
    Row({2385, L"Special Units Label:"}, edit(SpecialUnit)),
    Use(kFiles),
    EndBox(),
    kPageButtons,
};
constexpr Line kNickel[] = {
    Use(kGlobal<NickelVariables>),
    Row(button(ResetAll, L"Reset All Curve Info")),
    Column(),
    Box(2273, L"Curve Specific Config"),
    Row({-1, L"Curve Configured:"}, codes(SelectedCurve, L"EDCurveCode")),
    kName,
    Row({-1, L"Ref Temp:"}, edit(Reference), {ReferenceUnit, L"Temp Units"}),
    Row({-1, L"Water Ref Temp:"}, edit(WaterTemperature), {WaterTemperatureUnit, L"Temp Units"}),
    Row({-1, L"Water Ref Dens:"}, edit(WaterDensity), {WaterDensityUnit, L"Dens Units"}),
    Use(kTrims),
    Use(kFiles),
    Column(),
    Box(1450, L"Extrapolation"),
    Row({-1, L"Alarm Limit:"}, edit(AlarmLimit), {-1, L"%"}),
    Row(check(DensityLow, L"Enable Density Low")),
    Row(check(DensityHigh, L"Enable Density High")),
    Row(check(TemperatureLow, L"Enable Temp. Low")),
    Row(check(TemperatureHigh, L"Enable Temp. High")),
    EndBox(),
    Box(1451, L"Concentration"),
    Row({1798, L"Units:"}, codes(ConcentrationUnits, L"EDConcentrationCode")),
    Row({2385, L"Special Unit String:"}, edit(SpecialUnit)),
    EndBox(),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{198, L"ED Setup", kStandard}, kNickelDialog{321, L"ED Setup", kNickel};
// Posted to the page itself instead of called, so that the long reading starts after the current
// handler has returned.
const UINT WM_SHOW_CURVE = NewMessage(), WM_CURVE_RENAMED = NewMessage();

// The even modes from 2 to 8: 2, 4, 6 and 8 pass, while 0, 1, 3 and 10 don't.
bool IsBasedOnWater(int mode) { return mode >= Curve::SpecificGravity && mode <= Curve::LastMode && mode % 2 == 0; }

// Common to both setup tabs. Reading goes through ShowCurve, which lists the names anew and then
// the values; it is started by a posted message on activation or when the name has changed, and
// directly after a write. Edits are bound to the curve on which they were begun, m_editedCurve,
// and Apply gives up when the transmitter has moved to another. While m_isWalking is set, the
// posted messages are ignored.
class CurveSetup : public CurvePage {
public:
    using CurvePage::CurvePage;

protected:
    /// The enhanced-density variables are open, and may select another curve for a moment.
    virtual bool IsViewInTheWay() const { return false; }
    // Goes to SaveCurve and LoadCurve as the width of the table in the file.
    virtual int GetColumns() const { return Curve::kStandardColumns; }
    Ids ControlsOfCurve() const override { return kOfCurve; }

    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this)
                        .Selected(SelectedCurve, &CurveSetup::OnCurveSelChange)
                        .Clicked(Advanced, &CurveSetup::OnAdvancedOptions)
                        .Clicked(Save, &CurveSetup::OnCopy)
                        .Clicked(Load, &CurveSetup::OnCopy)
                        .Message(WM_SHOW_CURVE, &CurveSetup::OnShowCurve)
                        .Message(WM_CURVE_RENAMED, &CurveSetup::OnCurveRenamed));
    }
    bool OnSetActive() override {
        const bool accepted = CurvePage::OnSetActive();
        m_listedName = HeldName();                  // no news: they are read in any case,
        PostMessage(GetSafeHwnd(), WM_SHOW_CURVE);  // once the page is seen
        return accepted;
    }
    // A name that differs from the listed one makes the entries of the boxes stale. The handler
    // tests it once more, since much can change before the message arrives.
    void OnValuesShown() override {
        if (IsRenamed()) PostMessage(GetSafeHwnd(), WM_CURVE_RENAMED);
    }
    void UpdateControls() override {
        // Has to come before m_editedCurve is renewed below: it needs the curve to which the
        // present edits belong.
        NameEntryOfEdits(Combo(SelectedCurve), m_editedCurve, IsHot(kOfCurve));
        const int mode = CodeOf(Derived), unit = CodeOf(ConcentrationUnits);
        const bool isLocked = IsChecked(Locked);
        EnableIf(!isLocked, {Derived, Variables, ResetAll});
        EnableIf(!isLocked && !IsViewInTheWay(), RowsOf(kOfCurve));
        EnableIf(!isLocked && !IsViewInTheWay(), {Advanced, Save, Load});
        EnableIf(!IsViewInTheWay(), {SelectedCurve});
        ShowIf(IsViewInTheWay(), {ViewNote});
        EnableIf(!IsHot({SelectedCurve}), RowsOf(kOfCurve));  // they show the former one
        EnableIf(!IsHot({SelectedCurve}), {Save, Load});
        // A negative code means that no curve is known to be selected, so there is nothing the
        // entries could belong to.
        EnableIf(CodeOf(SelectedCurve) >= 0, RowsOf(kOfCurve));
        EnableIf(m_isAdvanced, RowsOf({Slope, Offset}));
        EnableIf(IsBasedOnWater(mode), RowsOf({WaterTemperature, WaterDensity}));
        EnableIf(mode != Curve::DensityAtReference, RowsOf({ConcentrationUnits, SpecialUnit}));
        EnableIf(unit == kSpecialUnit || unit == kNoStandardUnit, {SpecialUnit});
        // Follows the index while nothing is edited and stands still from the first edit on. If
        // the user begins on curve 2 and the index is then read as 4, this stays 2, and Apply can
        // tell the difference.
        if (!IsHot(kOfCurve)) m_editedCurve = GetGroup()->ValueOf(Curve::kIndex);
        // Filtering asks the database once per entry, so it is done just when the mode has
        // changed. m_listedMode starts empty, which makes the first call filter in any case.
        if (std::exchange(m_listedMode, mode) != mode) FilterProcessVariables(mode);
    }
    Applied Apply() override {
        if (!IsHot()) return Applied::Nothing;
        if (IsHot({Derived})) Report(QOR_W_BUSY_AFTER_APPLY);
        // The question is asked here, ahead of the check of the curve, and so ApplyChanges is told
        // below not to ask again.
        if (!Confirm()) return Applied::Declined;
        if (IsHot(kOfCurve) && !IsStillSelected(m_editedCurve)) {
            // Edits are dropped just when another curve is known to be selected. If the index
            // couldn't be read and is unknown or unchanged, they stay for another try.
            if (const int selected = GetGroup()->ValueOf(Curve::kIndex); selected >= 0 && selected != m_editedCurve)
                DropEdits(kOfCurve);
            return Applied::Failed;
        }
        // A new derived variable leaves the transmitter too busy to be read back, and each new try would do so again.
        const After after = IsHot({Derived}) ? After::Nothing : After::ReadBack;
        ApplyOptions options{.confirm = false, .pauseMs = Session().GetCurveWriteDelay(), .after = after};
        if (IsHot(kOfCurve)) options.meantFor = {GetGroup()->FindItemByControl(SelectedCurve), m_editedCurve};
        const Applied applied = ApplyChanges(options);
        // The box shows another curve than the one edited. Left hot, the edits would count as that
        // curve's from the next Apply on.
        if (applied == Applied::Failed && IsHot(kOfCurve) && CodeOf(SelectedCurve) != m_editedCurve) {
            DropEdits(kOfCurve);  // as the message says
            ReadValues();
        }
        if (applied != Applied::Written) return applied;
        const DWORD repeated = Connected().Is("Cobalt") ? RepeatCurveNumbers() : 0;
        // Needed after each successful write: a new name changes the entries of both boxes, and a
        // new selection changes the values on the page. A failed repetition is reported after
        // that, and the result is then Failed although the changes were written.
        ShowCurve();
        Report(repeated);
        return repeated ? Applied::Failed : applied;
    }

    // The walking flag is restored and not simply cleared, because the load in OnCopy calls this
    // with the flag already set. Updates are let through before the reading, or the controls would
    // keep their old contents, and are held back again afterwards if the view is open. The listed
    // name is noted once the reading is done, so that the name just read doesn't count as a
    // renaming.
    void ShowCurve() {
        const bool wasWalking = std::exchange(m_isWalking, true);
        SuspendCurveControls(false);
        ReadNamesAndValues({&Combo(SelectedCurve), &Combo(ActiveCurve)});
        m_listedName = HeldName();
        SuspendCurveControls(IsViewInTheWay());
        m_isWalking = wasWalking;
    }

private:
    // Serves both as the list of entries whose edits belong to one curve and as the rows that are
    // enabled together. A new control for a curve's value has to be added here, or its edits would
    // outlive a change of curve.
    static inline const Ids kOfCurve = {Name,        Reference,      WaterTemperature,   WaterDensity, AlarmLimit,
                                        Slope,       Offset,         ConcentrationUnits, SpecialUnit,  DensityLow,
                                        DensityHigh, TemperatureLow, TemperatureHigh};

    void SuspendCurveControls(bool on) {
        Combo(SelectedCurve).SuspendUpdates(on);
        // The standard dialog lacks some of these controls, hence the test for null.
        for (const int id : kOfCurve)
            if (auto* control = Item<QorControl>(id)) control->SuspendUpdates(on);
    }
    // Empty when the group has no such item, when its value isn't good or when the text can't be
    // had. A name that is blank still counts as a name.
    std::optional<CString> HeldName() const {
        const ClientSideItem* item = GetGroup()->FindItem(Curve::kName);
        CString name;
        return item && item->HasGoodValue() && !item->GetValueText(name) ? std::optional(name) : std::nullopt;
    }
    // An unknown name is no news; otherwise a failed reading would set off another walk through
    // the curves.
    bool IsRenamed() const { return IsActive() && !IsViewInTheWay() && HeldName() && HeldName() != m_listedName; }
    // The walk serves messages, so this one can arrive in the middle of it. A second walk would
    // then move the index under the first.
    void OnShowCurve() {
        if (!m_isWalking && IsActive()) ShowCurve();
    }
    void OnCurveRenamed() {
        if (!m_isWalking && IsRenamed()) ShowCurve();
    }
    void FilterProcessVariables(int mode) {
        QorListBox& list = *Item<QorListBox>(Variables);
        ClientDatabase* database = Session().GetClientDatabase();
        // Fills the list completely again, as entries removed for the former mode may belong to
        // the new one.
        list.Init(database);
        CString found;
        // From the end, because a deletion moves up what follows: with entry 5 gone, 4 to 0 keep
        // their places.
        for (int i = list.GetCount() - 1; i >= 0; --i)
            if (!database->GetFieldValue(
                    L"EDModeToProcVar", L"Code", found,
                    {{L"Code", std::to_wstring(list.GetCode(i))}, {L"EDMode", std::to_wstring(mode)}}))
                list.DeleteString(i);
    }
    /// The earlier core processor has to be told both once more.
    DWORD RepeatCurveNumbers() {
        // Writes the values the items already hold. The active curve comes first, and a failure
        // there leaves the index unrepeated; items without a good value are passed over.
        const ProcessingToken token = TakeToken(this);
        for (const Register number : {Curve::kActive, Curve::kIndex})
            if (ClientSideItem* item = GetGroup()->FindItem(number); item && item->HasGoodValue())
                if (const DWORD r = GetGroup()->WriteItem(item, item->GetValue())) return r;
        return 0;
    }

    /// The transmitter goes to it with Apply.
    void OnCurveSelChange() {
        // The question is put just when the box has really left its cool state. If the user
        // agrees, the edits on both tabs go, since they were meant for the former curve.
        if (IsHot({SelectedCurve}) && MayLeaveEntry(Combo(SelectedCurve), !ListEdits().empty())) DropEditsOfCurve();
    }
    void OnAdvancedOptions() {
        // Just the flag and the caption change here. UpdateControls enables the trim rows by the
        // flag, so what they contain is kept.
        m_isAdvanced = !m_isAdvanced;
        SetDlgItemText(Advanced, LoadString(m_isAdvanced ? IDS_HIDE_ADVANCED : IDS_SHOW_ADVANCED));
        OnControlChanged();
    }
    void OnCopy(WPARAM wParam, LPARAM) {
        // The curve is captured at the click, so later checks compare with what the user saw. A
        // load checks it before the question and again after it, because the index may move while
        // the question stands.
        const auto isStillSelected = [this, shown = CodeOf(SelectedCurve)] { return IsStillSelected(shown); };
        const CString edits = ListEdits();
        // Keeps the posted messages from starting a walk while the copy moves the indexes and
        // serves messages.
        m_isWalking = true;
        // The low word holds the control's id, which tells the two buttons apart.
        if (int(wParam & 0xFFFF) == Save)
            SaveCurve(*this, *GetGroup(), GetColumns(), isStillSelected,
                      edits.empty() ? edits : LoadString(IDS_EDITS_NOT_SAVED) + edits);
        else
            LoadCurve(
                *this, *GetGroup(), GetColumns(),
                [&] { return isStillSelected() && MayOverwriteCurve(edits) && isStillSelected(); },
                [this] {
                    // The edits go first: they were typed over values that the file has replaced.
                    // ShowCurve finds the walking flag set and leaves it so.
                    DropEditsOfCurve();
                    ShowCurve();
                });
        m_isWalking = false;
    }
    // A yes counts just while the page still has its window, as it may be closed before the
    // answer.
    bool MayOverwriteCurve(const CString& edits) {
        CString question = FillText(LoadString(IDS_LOADING_CURVE), {GetDlgItemText(SelectedCurve)});
        if (!edits.empty()) question += L"\n\n" + LoadString(IDS_EDITS_LOST) + edits;
        question += L"\n\n" + LoadString(IDS_WANT_TO_LOAD);
        return QorUtility::QorMessageBox(GetSafeHwnd(), question, {}, MB_YESNO | MB_ICONEXCLAMATION) == IDYES &&
               GetSafeHwnd();
    }

    std::optional<int> m_listedMode;
    // The name as of the last listing in the boxes, against which a renaming is noticed.
    std::optional<CString> m_listedName;
    int m_editedCurve = -1;
    bool m_isAdvanced = false;
    bool m_isWalking = false;  // messages are served, but the curve index must stay
};
}  // namespace

// Publishes its window in App() for as long as the dialog lives and withdraws it in Cleanup. It is
// the one of the two tabs that gives way to the open enhanced-density view.
class ConfigEDTab1 : public PageOf<ConfigEDGroup, CurveSetup> {
public:
    ConfigEDTab1() : PageOf(kDialog) {}

protected:
    bool IsViewInTheWay() const override { return App().enhancedDensityViewOpen; }
    bool OnInitDialog() override {
        App().enhancedDensityTab = GetSafeHwnd();
        GetDlgItem(ViewNote)->SetFont(CreateHeadingFont());
        return CurveSetup::OnInitDialog();
    }
    void Cleanup() override { App().enhancedDensityTab = {}; }
    bool OnPageMessage(MSG& m) override {
        return On(m, this).Message(WM_ED_VIEW_CHANGED, &ConfigEDTab1::OnEDViewChanged) || CurveSetup::OnPageMessage(m);
    }

private:
    // An inactive page skips the reading, as activation will start one. The controls are updated
    // in either case, because their enabling depends on whether the view is open.
    void OnEDViewChanged() {
        if (IsActive()) ShowCurve();
        OnControlChanged();
    }
};

// Has the table's full six columns and the reset of all curves. It doesn't override
// IsViewInTheWay, so its controls are never held back for the view.
class ConfigEDTab1Nickel : public PageOf<ConfigEDNickelGroup, CurveSetup> {
public:
    ConfigEDTab1Nickel() : PageOf(kNickelDialog) {}

protected:
    int GetColumns() const override { return Curve::kColumns; }
    bool OnPageMessage(MSG& m) override {
        return On(m, this).Clicked(ResetAll, &ConfigEDTab1Nickel::OnResetAllCurves) || CurveSetup::OnPageMessage(m);
    }

private:
    void OnResetAllCurves() {
        ProcessingToken token = TakeToken(this);
        const DWORD result = group().WriteItemValue(QorGroup::IdOf(Curve::kResetAll), VARIANT(true));
        // Released before ShowCurve, which takes the token itself, and before a message box can
        // keep others waiting.
        token.Release();
        if (!result) return ShowCurve();
        if (!TellIfUnconfirmed(GetSafeHwnd(), result)) Report(result);
    }
};

static const OfferScreen<ConfigEDTab1> kOffer("ConfigEDTab1");
static const OfferScreen<ConfigEDTab1Nickel> kOfferNickel("ConfigEDTabPlover");
