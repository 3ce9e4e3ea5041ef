/*
 * Saves a curve's registers to a text file and loads them back. Both directions go by the same
 * order of places: the fixed lines of FileOrder, the two unit codes, then the parts of
 * FurtherParts. SaveCurve writes to a draft that is finished only after a complete copy. LoadCurve
 * checks the file's lines, settles the units and tries their conversion before WriteValues sends
 * the first value. Both compare the transmitter's units before and after the walk, since a change
 * in between would mix two units in one curve.
 */
#include "client/views/configuration/curves/curvecopy.h"
#include "catalogue/units.h"
#include "client/device/connection/session.h"
#include "client/shell/screen/devicescreen.h"
#include "client/texts/clienttexts.h"
#include "client/transfer/text/curvefile.h"
#include "client/transfer/text/draftfile.h"
#include "client/views/configuration/curves/curvewalk.h"
#include "platform/base/folder.h"
#include "platform/base/locale.h"
#include "platform/ui/app.h"
#include "platform/ui/filedialog.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include "shared/qortools/texts.h"
#include <ranges>

namespace {
using namespace Curve;
const ClientText IDS_CURVE_ERRORS(10452, L"One or more error(s) were encountered.");
const ClientText IDS_CURVE_LOADED(10453, L"Load Curve from File operation completed successfully.");
const ClientText IDS_COULD_NOT_OPEN(10454, L"Could not open %s");
const ClientText IDS_CURVE_SAVED(10455, L"Save Curve to File operation completed successfully.");
const ClientText IDS_CURVE_FILE_NAME(10456, L"CurveName.edf");
const ClientText IDS_CURVE_FILE_FILTER(10457, L"Curve Files (*.edf)|*.edf|All Files (*.*)|*.*||");
const ClientText IDS_BAD_CURVE_LINE(L"Line %d of the file is not what a curve has there. Nothing was written.");
const ClientText IDS_CURVE_PARTLY_LOADED(
    L"Writing stopped at line %d of the file. The transmitter may hold a part of the curve.");
const ClientText IDS_CURVE_TOO_LARGE(
    L"The file's curve has a sixth concentration or special densities, which this transmitter has no place for.  They "
    L"were left out.");
const ClientText IDS_CURVE_WITHOUT_UNITS(
    L"The file doesn't say which units the curve was saved in. Are its densities in %s and its temperatures in %s?");

/// The lines of a file.
std::vector<Place> FileOrder() {
    // This order is the file format for saving and loading alike, so a change here makes earlier
    // files unreadable. The fixed part has 9 + kRows * (kStandardColumns + 1) + kStandardColumns +
    // 2 * kColumns + 1 lines.
    std::vector<Place> lines = {{kName},  {kWaterTemperature}, {kReference}, {kWaterDensity}, {kAlarmLimit},
                                {kSlope}, {kOffset},           {kUnit},      {kUnitText}};
    for (int row = 0; row < kRows; ++row) {
        for (int column = 0; column < kStandardColumns; ++column) lines.push_back({kDensity, row, column});
        lines.push_back({kTemperature, row});
    }
    for (int column = 0; column < kColumns; ++column) {
        if (column < kStandardColumns) lines.push_back({kConcentration, Place::Any, column});
        lines.push_back({kReferenceConcentration, Place::Any, column});
        lines.push_back({kReferenceDensity, Place::Any, column});
    }
    lines.push_back({kFitOrder});
    return lines;
}
constexpr Place kUnitLines[] = {{kDensityUnit}, {kTemperatureUnit}};
/// Behind the units, each whole or not at all: files from cores without it, and older ones, end there. Its first line
/// says whether it is used.
using Part = std::vector<Place>;
std::vector<Part> FurtherParts() {
    // CountParts tells how many parts to take from the front, so the special densities have to
    // stay behind the last column.
    Part lastColumn = {{kConcentration, Place::Any, kStandardColumns}},
         special = {{kHasSpecialDensities}, {kSpecialDensityUnit}};
    for (int row = 0; row < kRows; ++row) lastColumn.push_back({kDensity, row, kStandardColumns});
    for (int column = 0; column < kColumns; ++column) special.push_back({kSpecialDensity, Place::Any, column});
    return {lastColumn, special};
}
CString UnusedText(Register name) {
    return name.name == kHasSpecialDensities.name ? CString(L"0") : QorUtility::NanText();
}
/// The core has so many of them. Nothing when it can't be told now.
std::optional<std::size_t> CountParts(CWnd& page, QorGroup& group, int columns) {
    // 0 for a core with the standard columns, 1 with the last column as well, 2 if special
    // densities can be read too. A failed read gives nothing rather than 0, which would leave
    // parts out without a word.
    if (columns <= kStandardColumns) return 0;
    const ProcessingToken token = TakeToken(&page);
    if (group.ReadActiveItems()) return {};
    const ClientSideItem* special = group.FindItem(kHasSpecialDensities);
    return special && !special->IsReadFailed() ? 2 : 1;
}

/// Empty: cancelled, or the page has gone meanwhile.
CString AskForFile(CWnd& page, bool toOpen) {
    const CString proposal = FromUtf8((DocumentsFolder() / ToUtf8(LoadString(IDS_CURVE_FILE_NAME))).native());
    CFileDialog dialog(toOpen, L"edf", proposal,
                       OFN_OVERWRITEPROMPT | OFN_HIDEREADONLY | OFN_PATHMUSTEXIST | (toOpen ? OFN_FILEMUSTEXIST : 0u),
                       LoadString(IDS_CURVE_FILE_FILTER));
    return dialog.DoModal() == IDOK && page.GetSafeHwnd() ? dialog.GetPathName() : CString();
}
void Say(const CWnd& page, const CString& text) {
    QorUtility::QorMessageBox(page.GetSafeHwnd(), text, {}, MB_ICONEXCLAMATION);
}
void SayFailed(const CWnd& page, DWORD reason, std::size_t linesDone) {
    Say(page, LoadString(IDS_CURVE_ERRORS) + L"\n\n" + FillText(LoadString(reason), {std::to_wstring(linesDone + 1)}));
}

bool CanHold(ClientSideItem& item, const CString& text) {
    if (item.SetText(text)) return false;
    const VARIANT value = item.GetRequestedValue();
    if (value.vt == VT_BSTR) return true;
    // An integer has to fit 16 bits without a sign: 65535 passes, but 65536 becomes 0 as a WORD
    // and -1 becomes 65535, so both are refused.
    return !QorUtility::IsAmbiguousNumber(text) && (value.vt != VT_I4 || value.lVal == WORD(value.lVal));
}
/// A file has the decimal sign of whoever saved it, and no thousands separators. Empty for a number with two signs.
CString WithUsersDecimalSign(CString number) {
    // "12,5" becomes "12.5" for a user with a decimal point, while "1.234,5" comes back empty.
    const std::size_t sign = number.find_first_of(L".,");
    if (sign != number.find_last_of(L".,")) return {};
    // Three characters after the sign, as in "1,234", may be thousands. Such a number keeps its
    // sign, and IsAmbiguousNumber in CanHold judges it.
    const bool mayMeanThousands = number.size() - sign - 1 == 3;
    if (sign != number.npos && !mayMeanThousands) number.replace(sign, 1, UserLocale().numbers.decimal);
    return number;
}
/// Up to the first line that is another register's, or whose value that register can't hold.
std::vector<CString> ReadValues(UpDownLoadFile& file, QorGroup& group, const std::vector<Place>& lines) {
    // A result shorter than lines tells the caller which line is bad: its index is the result's
    // size.
    std::vector<CString> values;
    for (const Place& line : lines) {
        ClientSideItem* item = group.FindItem(line.name);
        if (!item || !file.ReadAddressedItem() || !file.IsLineOf(*item)) break;
        // A comma in a name is no decimal sign, so only the values of float registers are adapted.
        const CString value = item->GetValue().vt == VT_R4 ? WithUsersDecimalSign(file.GetValue()) : file.GetValue();
        if (!CanHold(*item, value)) break;
        values.push_back(value);
    }
    return values;
}

struct CurveLines {
    // values[i] belongs to places[i]. Read adds the places first, whatever the file holds, so a
    // bad line shows as values being the shorter of the two.
    std::vector<Place> places;
    std::vector<CString> values;  ///< fewer: the file's next line is not what a curve has there
    bool lacksPlace = false;      ///< the core can't hold all of the curve

    void Read(UpDownLoadFile& file, QorGroup& group, const std::vector<Place>& next) {
        std::ranges::copy(next, std::back_inserter(places));
        std::ranges::move(ReadValues(file, group, next), std::back_inserter(values));
    }
    void ReadFurther(UpDownLoadFile& file, QorGroup& group, std::size_t heldParts) {
        for (const Part& part : FurtherParts()) {
            if (values.size() < places.size()) return;
            // heldParts counts down, so with 1 the first part is held and the second isn't. A held
            // part that the file lacks is cleared; one that the core lacks is read over, and its
            // first line tells whether something is lost.
            const bool isHeld = heldParts && heldParts--, isInFile = file.GetPosition() < file.GetLength();
            if (isHeld && isInFile)
                Read(file, group, part);
            else if (isHeld)
                Clear(part);
            else
                for (const Place& line : part)
                    if (file.ReadAddressedItem() && &line == &part[0])
                        lacksPlace |= file.GetValue() != UnusedText(line.name);
        }
    }

private:
    // Puts unused values in the part's places, or the former curve's last column or special
    // densities would stay in the transmitter beside the new curve.
    void Clear(const Part& part) {
        for (const Place& line : part) {
            if (line.name.name == kSpecialDensityUnit.name) continue;
            places.push_back(line);
            values.push_back(UnusedText(line.name));
        }
    }
};

/// In which a curve's densities and temperatures are. Behind its lines a file has both codes; older ones lack them.
struct CurveUnits {
    int density = -1, temperature = -1;
    bool operator==(const CurveUnits&) const = default;
    int Of(Register r) const {
        for (const Register t : {kWaterTemperature, kReference, kTemperature})
            if (t.name == r.name) return temperature;
        for (const Register d : {kWaterDensity, kDensity, kReferenceDensity})
            if (d.name == r.name) return density;
        // WriteValues then finds -1 on both sides and writes the register without conversion,
        // kSlope or kConcentration for instance. So it does with kSpecialDensity, whose part has a
        // unit line of its own.
        return -1;
    }
};
// Reads both codes from the transmitter anew, so two calls show whether a unit differs between
// them.
std::optional<CurveUnits> ReadPresentUnits(CWnd& page, QorGroup& group) {
    const ProcessingToken token = TakeToken(&page);
    const CString ids[] = {QorGroup::IdOf(kDensityUnit), QorGroup::IdOf(kTemperatureUnit)};
    if (group.ReadItemsById(ids)) return {};
    return CurveUnits{group.ValueOf(kDensityUnit), group.ValueOf(kTemperatureUnit)};
}
std::optional<int> ReadUnit(UpDownLoadFile& file, QorGroup& group, Register unit) {
    ClientSideItem* item = group.FindItem(unit);
    if (!file.ReadAddressedItem() || !file.IsLineOf(*item) || item->SetText(file.GetValue())) return {};
    return item->GetRequestedValue().lVal;
}
/// Nothing when the user doesn't know them, either.
std::optional<CurveUnits> ReadFileUnits(CWnd& page, UpDownLoadFile& file, QorGroup& group, const CurveUnits& present) {
    // Both lines are read before either is judged, so that the file stands at the further parts
    // afterwards.
    const auto density = ReadUnit(file, group, kDensityUnit), temperature = ReadUnit(file, group, kTemperatureUnit);
    if (density && temperature) return CurveUnits{*density, *temperature};
    CString names[2];
    Session().Find(L"DensityUnit", L"Name", present.density, names[0]);
    Session().Find(L"TemperatureUnit", L"Name", present.temperature, names[1]);
    const CString question = FillText(LoadString(IDS_CURVE_WITHOUT_UNITS), {names[0], names[1]});
    const bool isSame = QorUtility::QorMessageBox(page.GetSafeHwnd(), question, {}, MB_YESNO) == IDYES;
    return isSame ? std::optional(present) : std::nullopt;
}
DWORD ConvertRequest(ClientSideItem& item, int from, int to) {
    // Starts from the request that SetText has just made. Without a conversion that request stays
    // as it was, and the error goes back to the walk.
    const auto value = ConvertUnit(ClientSideItem::FixFloatByteOrder(item.GetRequestedValue().fltVal), from, to);
    if (value) item.SetRequestedValue(VARIANT(float(*value)));
    return value ? 0 : QOR_E_UNIT_UNUSABLE;
}

/// How many of them the transmitter has taken.
std::size_t WriteValues(CWnd& page, QorGroup& group, const std::vector<Place>& lines,
                        const std::vector<CString>& values, const CurveUnits& from, const CurveUnits& to) {
    const CWaitCursor wait;
    CurveWalk walk(page, group, CurveWalk::Writing, lines.size());
    std::size_t done = 0;
    const auto request = [&](ClientSideItem& item) {
        // done is the line being written. NaN for a float register goes out as Unused() and skips
        // the conversion, as it is no quantity; 60 from a file in °F becomes about 15.56 for a
        // transmitter in °C.
        if (item.GetValue().vt != VT_R4 || values[done] != QorUtility::NanText()) {
            const Register name = lines[done].name;
            const DWORD result = item.SetText(values[done]);
            return result || from.Of(name) == to.Of(name) ? result : ConvertRequest(item, from.Of(name), to.Of(name));
        }
        item.SetRequestedValue(Unused());
        return DWORD();
    };
    while (done < lines.size() && !walk.Write(lines[done], request)) ++done;
    // When the walk was disturbed or the units have changed, the count is lowered by one although
    // the last line was taken, so that LoadCurve reports a partly loaded curve. The places include
    // FileOrder's, so done is above 0 there.
    const bool isSound = done < lines.size() || (walk.IsUndisturbed() && ReadPresentUnits(page, group) == to);
    return isSound ? done : done - 1;
}
bool CopyToFile(CWnd& page, QorGroup& group, int columns, UpDownLoadFile& file) {
    const CWaitCursor wait;
    const auto before = ReadPresentUnits(page, group);
    const auto parts = CountParts(page, group, columns);
    if (!parts) return false;
    std::vector<Place> lines = FileOrder();
    lines.insert(lines.end(), std::begin(kUnitLines), std::end(kUnitLines));
    for (const Part& part : FurtherParts() | std::views::take(*parts))
        std::ranges::copy(part, std::back_inserter(lines));
    CurveWalk walk(page, group, CurveWalk::Reading, lines.size());
    for (const Place& line : lines)
        if (walk.Read(line) || !file.WriteAddressedItem(group.FindItem(line.name))) return false;
    // Units that differ at the end, or couldn't be read at the start, make the copy a failure, and
    // SaveCurve then discards the draft.
    return before && walk.IsUndisturbed() && before == ReadPresentUnits(page, group);
}
}  // namespace

void SaveCurve(CWnd& page, QorGroup& group, int columns, const StillSelected& isStillSelected, const CString& remark) {
    const CString path = AskForFile(page, false);
    if (path.empty() || !isStillSelected()) return;
    UpDownLoadFile file;
    DraftFile draft(file);
    if (!draft.Open(path)) return Say(page, FillText(LoadString(IDS_COULD_NOT_OPEN), {path}));
    const bool isSaved = CopyToFile(page, group, columns, file) && draft.Finish(true);
    if (!isSaved) draft.Discard();
    if (!isSaved) return Say(page, LoadString(IDS_CURVE_ERRORS));
    Say(page, LoadString(IDS_CURVE_SAVED) + (remark.empty() ? remark : L"\n\n" + remark));
}

void LoadCurve(CWnd& page, QorGroup& group, int columns, const StillSelected& isStillSelected,
               const std::function<void()>& written) {
    const CString path = AskForFile(page, true);
    if (path.empty()) return;
    UpDownLoadFile file;
    if (!file.Open(path, CFile::modeRead)) return Say(page, FillText(LoadString(IDS_COULD_NOT_OPEN), {path}));
    CurveLines lines;
    lines.Read(file, group, FileOrder());
    const std::size_t beforeUnits = lines.places.size();
    if (lines.values.size() < beforeUnits) return SayFailed(page, IDS_BAD_CURVE_LINE, lines.values.size());
    const auto present = ReadPresentUnits(page, group);
    const auto parts = CountParts(page, group, columns);
    if (!present || !parts) return Say(page, LoadString(IDS_CURVE_ERRORS));
    // The unit codes stand between the fixed part and the further ones, so this has to come before
    // ReadFurther. The page may have gone while the question was open.
    const auto saved = ReadFileUnits(page, file, group, *present);
    if (!saved || !page.GetSafeHwnd()) return;
    const auto lineOf = [&](std::size_t value) { return value + (value < beforeUnits ? 0 : std::size(kUnitLines)); };
    lines.ReadFurther(file, group, *parts);
    if (lines.values.size() < lines.places.size())
        return SayFailed(page, IDS_BAD_CURVE_LINE, lineOf(lines.values.size()));
    // A trial with 1 finds units that can't be converted while nothing has been written yet.
    if (!ConvertUnit(1, saved->density, present->density) || !ConvertUnit(1, saved->temperature, present->temperature))
        return Say(page, LoadString(QorError::GetResourceInstance(), QOR_E_UNIT_UNUSABLE));
    if (!isStillSelected()) return;
    // The values are about to be converted to present, so a unit that changed during the question
    // would make them wrong.
    if (ReadPresentUnits(page, group) != present) return Say(page, LoadString(IDS_CURVE_ERRORS));
    const std::size_t done = WriteValues(page, group, lines.places, lines.values, *saved, *present);
    // Called after a partial load too, since the transmitter may then hold some of the new values.
    if (page.GetSafeHwnd()) written();
    if (done < lines.places.size()) return SayFailed(page, IDS_CURVE_PARTLY_LOADED, lineOf(done));
    Say(page, LoadString(IDS_CURVE_LOADED) + (lines.lacksPlace ? L"\n\n" + LoadString(IDS_CURVE_TOO_LARGE) : L""));
}
