// The tab "ED Curve": the densities of the selected curve over temperature and concentration. Its cells have no items
// of their own; the page moves them one by one.
#include "client/views/configuration/curves/curvetable.h"
#include "client/device/delivery/lineuse.h"
#include "client/shell/app/app.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/controlvalue.h"
#include "client/shell/screen/telllater.h"
#include "client/views/configuration/curves/curvepage.h"
#include "client/views/configuration/curves/curvewalk.h"
#include "platform/ui/readout.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>
#include <array>
#include <map>

namespace {
using namespace Curve;
using namespace CurveTableDialog;
const ClientText IDS_CONCENTRATION(10536, L"Concentration");
const ClientText IDS_VALUE_REJECTED(10850, L"Transmitter rejected value: ");
const ClientText IDS_CELLS_DROPPED(
    L"The transmitter has another curve selected or other units by now.  What you had typed into the table was "
    L"dropped.");

// With five columns the last place is an empty control, so the sixth edit doesn't exist in that
// dialog and OnInitDialog drops its cell.
constexpr Line CellRow(Control head, const Cells& c, int columns = kColumns) {
    return Row(head, edit(c[0]), edit(c[1]), edit(c[2]), edit(c[3]), edit(c[4]),
               columns == kColumns ? edit(c[5]) : Control{});
}
constexpr Line DensityRow(int row, int columns) { return CellRow(edit(kTemperatures[row]), kDensities[row], columns); }
// The number of columns narrows just the upper table; both reference rows keep the default of six.
// The second box is left open on purpose: the layouts below close it, and the nickel one first
// adds its row of special densities.
template <int columns>
constexpr Line kTable[] = {
    Box(1454, L"Process Fluid Density at Specified Temperature and Concentration"),
    CellRow({-1, L"Concentration (%)"}, kConcentrations, columns),
    Row({1543, L"Temp Iso"}, {-1, L"Density"}),
    Row({TemperatureUnit, L"Temp Units"}, {DensityUnit, L"Units"}),
    DensityRow(0, columns),
    DensityRow(1, columns),
    DensityRow(2, columns),
    DensityRow(3, columns),
    DensityRow(4, columns),
    DensityRow(5, columns),
    EndBox(),
    Box(ReferenceBox, L"Process Fluid Density at Reference Temperature and Specified Concentration"),
    CellRow({1542, L"Concentration (%)"}, kReferenceConcentrations),
    CellRow({ReferenceDensityUnit, L"Units"}, kReferenceDensities),
};
// The accuracy has two unit texts, of which UpdateControls shows one according to the mode.
constexpr Line kFit[] = {
    Row(codes(SelectedCurve, L"EDCurveCode", Disabled)),
    Row({1557, L"Curve Fit Max Order:"}),
    Row(edit(FitOrder)),
    Row({ReferenceLabel, L"RefTemp"}),
    Row(Value(Reference), {ReferenceUnit, L"Units"}),
    Box(-1, L"Curve Fit Results"),
    Row(codes(FitResult, L"EDFitResults", Disabled)),
    Row({-1, L"Accuracy:"}),
    Row(Value(Accuracy), {AccuracyUnit, L"Units"}),
    Same({}, {AccuracyDensityUnit, L"Units", Hidden}),
    EndBox(),
    Column(),
};
constexpr Line kStandard[] = {
    Row({-1, L"Curve being configured:"}), Use(kFit), Use(kTable<kStandardColumns>), EndBox(), kPageButtons,
};
constexpr Line kNickel[] = {
    Row({-1, L"Curve Configured:"}),
    Use(kFit),
    Use(kTable<kColumns>),
    CellRow({SpecialLabel, L"Concentration (Special)"}, kSpecialDensities),
    Row({SpecialUnit, L"Special Conc Units", Hidden}),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{197, L"ED Curve", kStandard}, kNickelDialog{323, L"ED Curve", kNickel};
const UINT WM_READ_TABLE = NewMessage();

struct Cell {
    int edit;
    Place place;
};
/// Of the larger table, in the order that moves the indexes least.
std::vector<Cell> AllCells() {
    std::vector<Cell> cells;
    for (int row = 0; row < kRows; ++row) {
        for (int i = 0; i < kColumns; ++i) {
            // Odd rows run backwards. After row 0, columns 0 to 5, comes row 1 from column 5 down
            // to 0, so the step between rows moves the row index alone.
            const int column = row % 2 ? kColumns - 1 - i : i;
            cells.push_back({kDensities[row][column], {kDensity, row, column}});
            if (column == 0) cells.push_back({kTemperatures[row], {kTemperature, row}});
            // What depends on the column alone is taken along in row 0, where the walk passes each
            // column anyway.
            if (row > 0) continue;
            cells.push_back({kConcentrations[column], {kConcentration, Place::Any, column}});
            cells.push_back({kReferenceConcentrations[column], {kReferenceConcentration, Place::Any, column}});
            cells.push_back({kReferenceDensities[column], {kReferenceDensity, Place::Any, column}});
            cells.push_back({kSpecialDensities[column], {kSpecialDensity, Place::Any, column}});
        }
    }
    return cells;
}
/// Parts of it that can be read without moving an index in between.
std::vector<std::span<const Cell>> ShownTogether(std::span<const Cell> cells) {
    std::vector<std::span<const Cell>> parts;
    while (!cells.empty()) {
        // Each cell is compared with the first of its part. The first part from the full list
        // starts with density (0, 0) and takes in the temperature of row 0 and the four values of
        // column 0; density (0, 1) needs another column and ends it. The first cell fits itself,
        // so no part is empty and the loop ends. The parts are views into the caller's cells,
        // which must stay unchanged while they are in use.
        const auto end = std::ranges::find_if_not(
            cells, [&](const Cell& cell) { return cell.place.IsShownWith(cells.front().place); });
        parts.push_back(cells.first(std::size_t(end - cells.begin())));
        cells = cells.subspan(parts.back().size());
    }
    return parts;
}
/// What the edit shows becomes the item's value to write.
DWORD Request(ClientSideItem& item, QorEdit& edit) {
    // A blank edit, or one with nothing but spaces, stands for an unused cell and is written as
    // the transmitter's not-a-number. Anything else is converted, and a refusal comes back as a
    // nonzero code.
    if (edit.GetWriteText().find_first_not_of(L' ') != CString::npos) return TakeControlValue(item, edit);
    item.SetRequestedValue(Unused());
    return 0;
}

// Common to both table tabs. UpdateControls notices that the shown table no longer fits the curve
// or the units and posts WM_READ_TABLE, whose handler has ReadCurveMatrix walk through the cells.
// Apply writes the ordinary items first and then the edited cells through WriteCurveMatrix. Many
// cells share one register and thus one item, so an item holds the value of whichever cell was
// handled last; what a cell shows is kept in its edit.
class CurveTable : public CurvePage {
public:
    using CurvePage::CurvePage;

protected:
    virtual void UpdateReferenceSection(int mode, const Ids& section) = 0;

    Ids ControlsOfCurve() const override {
        // The fit order has an item of its own, but it belongs to the curve as the cells do.
        Ids controls = {FitOrder};
        for (const Cell& cell : m_cells) controls.push_back(cell.edit);
        return controls;
    }

    bool OnInitDialog() override {
        m_cells = AllCells();
        // The other methods use a cell's edit and item without a test for null, so cells that lack
        // either have to go before anything else happens. In the standard dialog that includes the
        // sixth column of the densities.
        std::erase_if(m_cells, [this](const Cell& cell) {
            return !GetDlgItem(cell.edit) || !GetGroup()->FindItem(cell.place.name);
        });
        for (const Cell& cell : m_cells) Own({cell.edit});
        return CurvePage::OnInitDialog();
    }
    // What was typed is kept first, while the cells and m_shownCurve still tell what it was and
    // for which curve. Without a shown curve the table counts as outdated, so each visit reads it
    // anew.
    bool OnSetActive() override {
        KeepTyped();
        EmptyCells();
        m_shownCurve.reset();
        return CurvePage::OnSetActive();
    }
    bool OnPageMessage(MSG& m) override { return bool(On(m, this).Message(WM_READ_TABLE, &CurveTable::OnReadTable)); }
    void UpdateControls() override {
        const int mode = GetGroup()->ValueOf(kMode);
        const bool isLocked = GetGroup()->ValueOf(kLock, 0) != 0;
        EnableIf(!isLocked, {FitOrder});
        for (const Cell& cell : m_cells) {
            // An unread cell is blank like an unused one. Disabled, it can't be taken for that and
            // overwritten.
            EnableIf(!isLocked && !m_unread.contains(cell.edit), {cell.edit});
            MarkStale(Edit(cell.edit), m_updater.HasAdvice());  // they have no items that would tell
        }
        ShowIf(mode != DensityAtReference, {AccuracyUnit});
        ShowIf(mode == DensityAtReference, {AccuracyDensityUnit});
        UpdateReferenceSection(mode, RowsOf({ReferenceBox, ReferenceLabel, Reference, kReferenceConcentrations[0],
                                             kReferenceDensities[0]}));
        // The flag allows one message at a time, however often the controls are updated before it
        // is handled.
        if (IsTableOutdated() && !std::exchange(m_isReadPosted, true)) PostMessage(GetSafeHwnd(), WM_READ_TABLE);
    }
    Applied Apply() override {
        const std::vector<Cell> edited = EditedCells();
        const int curve = m_shownCurve.value_or(-1);  // the table may be read anew while the question stands
        // Tries the entries before anything is sent, so one that can't be converted stops the
        // whole Apply. The values set here don't last, as cells share items; WriteCurveMatrix sets
        // each again right before its write.
        for (const Cell& cell : edited)
            if (const DWORD refused = Request(*GetGroup()->FindItem(cell.place.name), Edit(cell.edit))) {
                Edit(cell.edit).SetFocus();
                Report(refused);
                return Applied::Failed;
            }
        const Applied applied = ApplyChanges({.pauseMs = Session().GetCurveWriteDelay()});
        if (edited.empty() || applied == Applied::Declined || applied == Applied::Failed) return applied;
        if (m_shownCurve != curve) return Applied::Failed;  // the user has been told
        // The order matters: first the curve, then the units in which the numbers were typed, and
        // the writing last. The edited cells are listed afresh, since they may have changed while
        // ApplyChanges was at work.
        const bool isWritten = IsStillSelected(curve) && IsInSameUnits() && WriteCurveMatrix(EditedCells());
        return isWritten ? Applied::Written : Applied::Failed;
    }

private:
    std::vector<Cell> EditedCells() const {
        std::vector<Cell> edited = m_cells;
        std::erase_if(edited, [this](const Cell& cell) { return !IsHot({cell.edit}); });
        return edited;
    }
    /// While the enhanced-density variables are open, another index may be theirs for a moment.
    bool IsTableOutdated() const {
        const int selected = GetGroup()->ValueOf(kIndex);
        // During a walk the index moves by the page's own doing, and an unknown index gives
        // nothing to read.
        if (!IsActive() || m_isWalking || selected < 0) return false;
        // With curve 3 shown, an index of 1 makes the table outdated, but not while the view is
        // open. A missing table or other units count even then.
        return !m_shownCurve || (selected != m_shownCurve && !App().enhancedDensityViewOpen) || UnitsNow() != m_units;
    }
    /// Those that aren't known just now count as before.
    std::array<int, 2> UnitsNow() const {
        return {GetGroup()->ValueOf(kDensityUnit, m_units[0]), GetGroup()->ValueOf(kTemperatureUnit, m_units[1])};
    }
    // A typed number means something else in another unit, so the units are read from the
    // transmitter right before the cells are written.
    bool IsInSameUnits() {
        const CString ids[] = {QorGroup::IdOf(kDensityUnit), QorGroup::IdOf(kTemperatureUnit)};
        DWORD failure = 0;
        {
            const ProcessingToken token = TakeToken(this);
            failure = GetGroup()->ReadItemsById(ids);
        }
        if (failure) return Report(failure), false;
        if (UnitsNow() == m_units) return true;
        OnControlChanged();  // reads the table anew, and tells the user
        return false;
    }
    void OnReadTable() {
        // Tested again, as the reason may have gone since the message was posted. The flag is
        // cleared after the reading, so updates during it don't post another one.
        const bool failed = IsTableOutdated() && !ReadCurveMatrix();
        m_isReadPosted = false;
        if (failed) Report(QOR_E_TAB_INIT_READ_FAILED);  // an empty cell looks like an unused one
    }
    // A nonzero code blanks the cell and notes it as unread; 0 shows the item's present value.
    // Either way the cell becomes cool, so an edit in it is over, which is how a written cell
    // stops counting as edited.
    void ShowCell(const Cell& cell, DWORD read) {
        CString text;
        if (!read) GetGroup()->FindItem(cell.place.name)->GetValueTextBlankNaN(text);
        if (read)
            m_unread.insert(cell.edit);
        else
            m_unread.erase(cell.edit);
        QorEdit& edit = Edit(cell.edit);
        edit.ClearHot(false);
        edit.Display(text);
        edit.ResetCoolStateValue();
    }
    void EmptyCells() {
        for (const Cell& cell : m_cells) ShowCell(cell, QOR_E_ITEM_HAS_NO_DATA);
    }
    /// It outlasts a new read of the same curve in the same units.
    void KeepTyped() {
        const std::vector<Cell> edited = EditedCells();
        // Returns without clearing m_typed. OnSetActive has already kept the entries and emptied
        // the cells when ReadCurveMatrix calls this again, and the first harvest must survive
        // that.
        if (edited.empty() || !m_shownCurve) return;
        m_typed.clear();
        for (const Cell& cell : edited) m_typed[cell.edit] = GetDlgItemText(cell.edit);
        m_typedFor = {*m_shownCurve, m_units};
    }
    void PutBackTyped() {
        // An empty optional compares as less than 0, so this also covers the case without a shown
        // curve. The entries are then kept for a later reading.
        if (m_typed.empty() || m_shownCurve < 0) return;
        if (m_typedFor != std::pair(*m_shownCurve, m_units))
            TellLater(*this, IDS_CELLS_DROPPED);
        else
            for (const auto& [edit, text] : m_typed) {
                Edit(edit).SetHot(true);
                Edit(edit).Display(text);
            }
        m_typed.clear();
    }
    bool ReadCurveMatrix() {
        const CWaitCursor wait;
        const LineUse line(Need::Table);
        bool isWhole = true;
        m_isWalking = true;
        // The entries have to be saved before the cells are emptied. The curve and the units are
        // noted after the names have been read, because that moves the index and renews the
        // values.
        KeepTyped();
        EmptyCells();
        ReadNamesAndValues({&Combo(SelectedCurve)});
        m_shownCurve = GetGroup()->ValueOf(kIndex);
        m_units = UnitsNow();
        {
            const auto parts = ShownTogether(m_cells);
            CurveWalk walk(*this, *GetGroup(), CurveWalk::Reading, parts.size());
            for (const std::span<const Cell> part : parts) {
                std::vector<Register> names;
                for (const Cell& cell : part) names.push_back(cell.place.name);
                // A part is asked for in one go, and cell by cell if that fails. One register that
                // can't be read then costs its own cell and not its neighbours.
                const bool areRead = !walk.Read(part[0].place, names);
                for (const Cell& cell : part) {
                    const DWORD read = areRead ? 0 : walk.Read(cell.place);  // it may lack one of them
                    ShowCell(cell, read);
                    isWhole &= !read;
                }
            }
            // If the walk was disturbed, cells already shown may stem from another curve or place.
            // None is kept, as there is no telling which.
            if (!walk.IsUndisturbed()) {
                EmptyCells();
                isWhole = false;
            }
        }
        // Comes after the cells have been shown, since ShowCell would wipe what was typed.
        PutBackTyped();
        m_isWalking = false;
        // After the flag is cleared, because during a walk the table never counts as outdated.
        OnControlChanged();
        return isWhole;
    }

    /// What the transmitter doesn't take stays hot; the rest is written all the same.
    bool WriteCurveMatrix(const std::vector<Cell>& edited) {
        CString rejected;
        DWORD failure = 0;
        m_isWalking = true;
        {
            const CWaitCursor wait;
            // Two steps a cell, the write and the reading back: three edited cells make six.
            CurveWalk walk(*this, *GetGroup(), CurveWalk::Writing, 2 * edited.size());
            for (const Cell& cell : edited) {
                const DWORD result =
                    walk.Write(cell.place, [&](ClientSideItem& item) { return Request(item, Edit(cell.edit)); });
                if (!result) {
                    // Shows what the transmitter really holds now and ends the edit. If the
                    // reading fails, the cell stays hot although it was written.
                    if (const DWORD read = walk.Read(cell.place))
                        failure = read;
                    else
                        ShowCell(cell, 0);
                } else if (result == QOR_S_VALUE_REJECTED) {
                    const CString line = LoadString(IDS_VALUE_REJECTED) + QorGroup::IdOf(cell.place.name) + L"\n";
                    if (rejected.find(line) == rejected.npos) rejected += line;  // up to 36 cells share a register
                } else
                    failure = result;
            }
            // Writes that all succeeded don't count if the walk was disturbed, as they may have
            // reached other places. An earlier failure takes precedence.
            if (!failure && !walk.IsUndisturbed()) failure = QOR_E_SYNC_READ_FAILED;
        }
        m_isWalking = false;
        ReadValues();  // the fit is another now
        if (!rejected.empty()) QorUtility::QorMessageBox(GetSafeHwnd(), rejected);
        // If another curve is selected, IsStillSelected has told the user already, and this
        // failure is passed over.
        if (failure && IsStillSelected(m_shownCurve.value_or(-1))) Report(failure);
        return rejected.empty() && !failure;
    }

    // In the order of the walk, and just those with both an edit and an item.
    std::vector<Cell> m_cells;
    // Edits that are blank because their reading failed or is still to come.
    std::set<int> m_unread;
    // Empty until the table has been read since the last activation, and negative if the index was
    // unknown then.
    std::optional<int> m_shownCurve;
    std::array<int, 2> m_units{};    // in which the cells are shown
    std::map<int, CString> m_typed;  // while the table is read
    // The curve and units for which m_typed was entered. Unless both are the same after the
    // reading, the entries are dropped.
    std::pair<int, std::array<int, 2>> m_typedFor;
    bool m_isWalking = false, m_isReadPosted = false;
};
}  // namespace

struct ConfigEDTab2 : PageOf<ConfigEDTab2Group, CurveTable> {
    ConfigEDTab2() : PageOf(kDialog) {}
    void UpdateReferenceSection(int mode, const Ids& section) override {
        // Shown for mode 0 and for 3 to 8, hidden for 1, 2 and whatever lies outside.
        ShowIf(mode == 0 || (mode > SpecificGravity && mode <= LastMode), section);
    }
};

struct ConfigEDTab2Nickel : PageOf<ConfigEDTab2NickelGroup, CurveTable> {
    ConfigEDTab2Nickel() : PageOf(kNickelDialog) {}
    void UpdateReferenceSection(int mode, const Ids& section) override {
        const bool isUsed = mode != DensityAtReference && mode != SpecificGravity;
        // A transmitter without this register counts as having special densities. If the register
        // is there but its value is unknown, the default of 0 turns them off.
        const bool hasSpecial = !group().FindItem(kHasSpecialDensities) || group().ValueOf(kHasSpecialDensities, 0);
        EnableIf(isUsed, section);
        EnableIf(isUsed && hasSpecial, RowsOf({SpecialLabel}));
        // The unit's own text is hidden in the dialog and serves as the source of this label, such
        // as "Concentration ( X )".
        SetDlgItemText(SpecialLabel, LoadString(IDS_CONCENTRATION) + L" ( " + GetDlgItemText(SpecialUnit) + L" )");
    }
};

static const OfferScreen<ConfigEDTab2> kOffer("ConfigEDTab2");
static const OfferScreen<ConfigEDTab2Nickel> kOfferNickel("ConfigEDTabSkua");
