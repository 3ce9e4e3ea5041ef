// The tab "API": the table by which petroleum is corrected to its reference temperature. A table works in certain
// units, so choosing one may change the whole transmitter's.
#include "client/views/configuration/curves/api.h"
#include "catalogue/units.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/unknownunit.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include <algorithm>
#include <optional>

namespace {
using namespace ApiDialog;
const ClientText IDS_CONFIG_API(10034, L"Configuration - API");
const ClientText IDS_CHANGES_TEMPERATURE_UNIT(
    10331, L"Warning - This operation will change the current temperature unit code.  Do you want to continue?");
const ClientText IDS_CHANGES_DENSITY_UNIT(
    10400, L"Warning - This operation will change the current density unit code.  Do you want to continue?");
const ClientText IDS_CHANGES_BOTH_UNITS(
    10401,
    L"Warning - This operation will change the current temperature and density unit codes.  Do you want to continue?");
const ClientText IDS_NO_API_TABLE(
    10408, L"Only °C and °F are supported by API.  Please select the temperature tab and select one of those units.");
const ClientText IDS_CHOOSE_API_TABLE(L"Choose a table type and its units.");

constexpr Line Choice(int id, const wchar_t* text) { return Row(Ctl<QorGroupButton>(id, text)); }
constexpr Line kLines[] = {
    Box<QorGroupBox>(Letters, L"API Chapter 11.1 Table Type"),
    Choice(LetterA, L"Generalized Crude or JP4  (API Chapter 11.1 \"A\" Tables)"),
    Choice(LetterB, L"Generalized Products (API Chapter 11.1 \"B\" Tables)"),
    Choice(LetterC, L"User Defined TEC (API Chapter 11.1  \"C\" Tables)"),
    Choice(LetterD, L"Generalized Lubricants (API Chapter 11.1 \"D\" Tables)"),
    Choice(UnknownLetter, L"Unknown table type reported by transmitter"),
    Row({1441, L"User-Defined Thermal Expansion Coeff (TEC)"}, edit(Expansion), {1449, L"per"},
        {ExpansionUnit, L"TempUnits"}),
    EndBox(),
    Box<QorGroupBox>(Families, L"Units"),
    Choice(DegreesApi, L"Degrees API, Reference Temperature is 60°F"),
    Choice(RelativeDensity, L"Relative Density/SG, Reference Temperature is 60°F"),
    Choice(Metric, L"kg/m3 @ Reference Temp, Reference Temperature is User Defined"),
    Choice(UnknownFamily, L"Unknown units type reported by transmitter"),
    Row({1442, L"User-Defined Reference Temperature:"}, edit(Reference), {ReferenceUnit, L"TempUnits"}),
    EndBox(),
    Row(edit(TemperatureUnitCode, Hidden), edit(TableCode, Hidden), edit(DensityUnitCode, Hidden),
        edit(ReferenceValue, Hidden)),
    Row({ReferenceUnitCode, L"", Hidden}),
    kPageButtons,
};
constexpr DialogTemplate kDialog{195, L"API Setup", kLines};

enum Unit : int { Celsius = 32, Fahrenheit = 33, Rankine = 34, Kelvin = 35, SG = 90, KgPerM3 = 92, DegApi = 104 };
// No letter's part and family's part add up to it, so it can mark the two "Unknown" radios.
// IConfigAPI's getters return the same -1 by default.
constexpr int kUnknown = -1;

// A table's code is the sum of its letter's part and its family's.
constexpr struct Letter {
    Id radio;
    // With the families' parts these give twelve different sums, so a code leads back to one pair:
    // 100 is LetterC with Metric (20 + 80), 36 is LetterC with DegreesApi (20 + 16). A new part
    // has to keep the sums distinct.
    int part;
} kLetters[] = {{LetterA, 1}, {LetterB, 2}, {LetterC, 20}, {LetterD, 3}};
constexpr struct UnitFamily {
    Id radio;
    int part;
    Unit temperatureUnit, densityUnit;
    std::optional<float> reference;  ///< none: the user's
} kFamilies[] = {
    {DegreesApi, 16, Fahrenheit, DegApi, 60},
    {RelativeDensity, 48, Fahrenheit, SG, 60},
    {Metric, 80, Celsius, KgPerM3, std::nullopt},
};

// Celsius passes unchanged, and so does a code that none of the branches knows. 60 °F gives (60 -
// 32) / 1.8, about 15.56; 288.15 K gives 15.
float ToCelsius(float value, int unit) {
    constexpr double kZeroCelsius = 273.15;
    if (unit == Fahrenheit) return float((value - 32) / 1.8);
    if (unit == Rankine) return float(value / 1.8 - kZeroCelsius);
    return unit == Kelvin ? float(value - kZeroCelsius) : value;
}
CString TextOf(float temperature) { return QorUtility::FormatDouble(temperature, 6, true); }
}  // namespace

// Keeps two radio boxes, letter and family, in step with one table code. UpdateControls splits the
// held code into the two radios; Apply goes the other way, and Write turns the radios into codes
// and sends them in two steps. While a box is hot, the held code no longer moves the radios.
class ConfigApi : public PageOf<ConfigAPIGroup> {
public:
    ConfigApi() : PageOf(kDialog, IDS_CONFIG_API) { Own({Letters, Families}, kDerived); }

protected:
    bool OnInitDialog() override {
        // The part is the radio's value in its box: Select shows a radio by it, and Write gets the
        // chosen letter's part back from GetWriteValue.
        for (const Letter& letter : kLetters) AddChoice(Letters, letter.radio, letter.part);
        for (const UnitFamily& family : kFamilies) AddChoice(Families, family.radio, family.part);
        AddChoice(Letters, UnknownLetter, kUnknown);
        AddChoice(Families, UnknownFamily, kUnknown);
        return ConfigPage::OnInitDialog();
    }
    void UpdateControls() override {
        // Comes first, because ChosenFamily and the IsChecked calls below read the radios that it
        // sets.
        if (!IsHot({Letters, Families})) ShowTable(group().GetApiTableType());
        EnableIf(HasItem(TableCode), {LetterA, LetterB, LetterC, LetterD, DegreesApi, RelativeDensity, Metric});
        EnableIf(false, {UnknownLetter, UnknownFamily});
        EnableIf(IsChecked(LetterC), RowsOf({Expansion}));
        EnableIf(IsChecked(Metric), RowsOf({Reference}));
        ShowReference();
        ShowExpansionUnit();
    }
    // Nothing is sent until the choice is complete, the held units are known and the user has
    // agreed. Then the values are read once more with the scan paused, and if the units differ
    // from those he was asked about, he is asked again. A failed Write leaves the boxes hot, so
    // the choice stays for another try.
    Applied Apply() override {
        if (!IsHot()) return Applied::Nothing;
        const UnitFamily* family = ChosenFamily();
        // ChosenFamily gives null for UnknownFamily, but a family can be chosen while the letter
        // is still unknown, so that needs a test of its own.
        if (!family || IsChecked(UnknownLetter)) {
            QorUtility::QorMessageBox(GetSafeHwnd(),
                                      LoadString(IDS_NO_API_TABLE) + L"\n\n" + LoadString(IDS_CHOOSE_API_TABLE));
            return Applied::Failed;
        }
        if (!KnowsWhatToChange())  // a silence has taken it away
            if (const DWORD failure = ReadValues()) return Report(failure), Applied::Failed;
        if (!KnowsWhatToChange()) return Report(QOR_E_ITEM_HAS_NO_DATA), Applied::Failed;
        const auto unitsNow = [&] {
            return std::pair(group().GetApiReferenceTemperatureUnit(), group().GetDensityUnit());
        };
        const auto asked = unitsNow();
        if (!MayChangeUnits(*family) || !Confirm()) return Applied::Declined;
        ScanPause pause(*this);
        // Another unit since the last scan would give a temperature another meaning.
        m_goesFirst.emplace(Need::Opening);
        const DWORD failure = ReadValues();
        // A message box can stay open for long, so the pause and m_goesFirst are given up before
        // it.
        if (failure || unitsNow() != asked) {  // a message follows
            m_goesFirst.reset();
            pause.End();
        }
        if (failure) return Report(failure), Applied::Failed;
        if (unitsNow() != asked && !MayChangeUnits(*family)) return Applied::Declined;
        const Applied applied = Write(*family);
        pause.End();
        m_goesFirst.reset();
        DropEdits(kDerived);  // the choice stays, and the next Apply derives them anew
        if (applied == Applied::Failed) return applied;
        // From here on the radios follow the held table code again, as UpdateControls leaves them
        // alone while a box is hot.
        for (const int box : {Letters, Families}) CheckBox(box).ClearHot(true);
        OnControlChanged();
        return applied;
    }

private:
    // Hidden edits that follow from the choice. The user can't type in them, so Apply drops what
    // is left there whatever the outcome of Write.
    static inline const Ids kDerived = {TemperatureUnitCode, DensityUnitCode, TableCode, ReferenceValue};

    // Write compares the wanted codes with the held ones, and MayHaveNewUnit uses the
    // TemperatureUnitCode item without a null test, so the four need an item with a good value
    // first.
    bool KnowsWhatToChange() {
        return std::ranges::all_of(kDerived, [this](int id) {
            const ClientSideItem* item = group().FindItemByControl(id);
            return item && item->HasGoodValue();
        });
    }
    QorGroupBox& Choices(Id box) const { return static_cast<QorGroupBox&>(CheckBox(box)); }
    void AddChoice(Id box, Id radio, int part) { Choices(box).AddGroupButton(Item<QorGroupButton>(radio), part); }
    void Select(Id box, int part) {
        Choices(box).Display(std::to_wstring(part));
        Choices(box).ResetCoolStateValue();
    }
    void ShowTable(int code) {
        // A code that is no such sum, such as -1 or 5, leaves both at kUnknown and so selects the
        // two "Unknown" radios. 82 gives 2 and 80: LetterB with Metric.
        int letterPart = kUnknown, familyPart = kUnknown;
        for (const Letter& letter : kLetters)
            for (const UnitFamily& family : kFamilies)
                if (letter.part + family.part == code) letterPart = letter.part, familyPart = family.part;
        Select(Letters, letterPart);
        Select(Families, familyPart);
    }
    const UnitFamily* ChosenFamily() const {
        for (const UnitFamily& family : kFamilies)
            if (IsChecked(family.radio)) return &family;
        return nullptr;
    }
    /// In the family's unit, unless the user types another.
    float ReferenceOf(const UnitFamily& family) const {
        // With Metric, a transmitter that holds 60 °F gets about 15.56 °C; the other two families
        // give 60 whatever is held. A typed value isn't looked at here, so callers use the result
        // only when Reference isn't hot.
        return family.reference.value_or(
            ToCelsius(group().GetApiReferenceTemperature(), group().GetApiReferenceTemperatureUnit()));
    }
    /// The family's temperature unit; without one, the transmitter's.
    void ShowUnit(Id label, const UnitFamily* family) {
        CString unit;
        const int held = QorGroup::ValueOf(group().FindItemByControl(TemperatureUnitCode));
        if (!Session().Find(L"TemperatureUnit", L"Name", family ? family->temperatureUnit : held, unit))
            unit = NameUnknownUnit(held);
        SetDlgItemText(label, unit);
    }
    /// A typed coefficient is written after the family's unit.
    void ShowExpansionUnit() { ShowUnit(ExpansionUnit, IsHot({Expansion, Families}) ? ChosenFamily() : nullptr); }
    /// As it will be after Apply, so that a typed value means what its unit says.
    void ShowReference() {
        const UnitFamily* family = ChosenFamily();
        const ClientSideItem* held = group().FindItemByControl(Reference);
        if (!held) return;
        CString text;
        ShowUnit(ReferenceUnit, family);
        if (IsHot({Reference})) return;
        held->GetValueText(text);
        if (family && !text.empty()) text = QorUtility::FormatDouble(ReferenceOf(*family), held->GetPrecision(), true);
        if (Edit(Reference).CurrentValueWillChange(text)) Edit(Reference).Display(text);
        Edit(Reference).ResetCoolStateValue();
    }

    // Asks nothing when both units stay. A transmitter in °F and kg/m3 that is to use DegreesApi
    // keeps its temperature unit, so the question is about density alone.
    bool MayChangeUnits(const UnitFamily& family) {
        const bool temperature = family.temperatureUnit != group().GetApiReferenceTemperatureUnit();
        const bool density = family.densityUnit != group().GetDensityUnit();
        if (!temperature && !density) return true;
        const DWORD question = !density       ? IDS_CHANGES_TEMPERATURE_UNIT
                               : !temperature ? IDS_CHANGES_DENSITY_UNIT
                                              : IDS_CHANGES_BOTH_UNITS;
        return QorUtility::QorMessageBox(GetSafeHwnd(), question, {}, MB_YESNO) == IDYES;
    }
    /// It is "per" the temperature's unit.
    void ProposeExpansion(int heldUnit, int wantedUnit) {
        // The coefficient is noted at the first change of units, and a later try converts the
        // note, not what the transmitter shows by then. 0.0005 per °F is 0.0009 per °C; converting
        // that a second time would give 0.00162.
        const ClientSideItem* item = group().FindItemByControl(Expansion);
        float held = 0;
        if (!m_formerExpansion && item && heldUnit != wantedUnit && !item->GetFloatValue(held))
            m_formerExpansion = {held, heldUnit};
        if (!m_formerExpansion) return;
        if (const auto converted = ConvertPerUnit(m_formerExpansion->value, m_formerExpansion->perUnit, wantedUnit))
            Propose(Expansion, QorUtility::FormatDouble(*converted, 9, true));
    }
    bool MayHaveNewUnit(int former) const {
        const ClientSideItem* unit = group().FindItemByControl(TemperatureUnitCode);
        // Anything short of a good value equal to the former one leaves it open whether the new
        // unit has arrived.
        return unit->IsAwaited() || !unit->HasGoodValue() || QorGroup::ValueOf(unit) != former;
    }
    /// The units go first and alone: the reference temperature means something else without them.
    Applied Write(const UnitFamily& family) {
        const auto proposeCode = [this](Id edit, int wanted, int held) {
            if (wanted != held) Propose(edit, std::to_wstring(wanted));
        };
        const int heldUnit = group().GetApiReferenceTemperatureUnit();
        // Worked out before the units are sent, while the held value and its unit still belong
        // together.
        const float reference = ReferenceOf(family);
        proposeCode(TemperatureUnitCode, family.temperatureUnit, heldUnit);
        proposeCode(DensityUnitCode, family.densityUnit, group().GetDensityUnit());
        proposeCode(TableCode, Choices(Letters).GetWriteValue() + family.part, group().GetApiTableType());
        // The user's own stays as his edit, should only the units arrive: it can't be converted a second time.
        if (!IsHot({Reference}) &&
            (heldUnit != family.temperatureUnit || reference != group().GetApiReferenceTemperature()))
            Propose(family.reference ? ReferenceValue : Reference, TextOf(reference));
        // Asked before ProposeExpansion puts its own number into the same edit: a typed
        // coefficient has to survive a failure of the units, a proposed one is dropped.
        const bool isExpansionTyped = IsHot({Expansion});
        if (isExpansionTyped)
            m_formerExpansion.reset();
        else
            ProposeExpansion(heldUnit, family.temperatureUnit);

        const int formerUnit = QorGroup::ValueOf(group().FindItemByControl(TemperatureUnitCode));
        // Sends the two unit codes. The four excepted edits wait, since their numbers are meant in
        // the new units. Apply has called Confirm already, so neither step asks for it.
        const Applied units =
            ApplyChanges({.confirm = false, .except = {TableCode, Reference, ReferenceValue, Expansion}});
        if (units == Applied::Failed && !isExpansionTyped) DropEdits({Expansion});
        // The note is kept in one case: the units failed, yet the new one may have arrived. Then
        // the next Apply has to start from the old coefficient.
        if (units != Applied::Failed || !MayHaveNewUnit(formerUnit)) m_formerExpansion.reset();
        if (units == Applied::Failed) return units;
        // Success of the first step isn't enough: with the reference temperature still in another
        // unit, a 60 meant as °F would be taken for 60 of other degrees.
        if (group().GetApiReferenceTemperatureUnit() != family.temperatureUnit)  // HART has one for it alone
            return Report(QOR_S_VALUE_REJECTED), Applied::Failed;
        // The table's code, the reference and the coefficient, tied by meantFor to the unit they
        // were worked out for.
        const Applied rest = ApplyChanges(
            {.confirm = false, .meantFor = {group().FindItemByControl(TemperatureUnitCode), family.temperatureUnit}});
        if (rest == Applied::Failed && group().GetApiReferenceTemperatureUnit() != family.temperatureUnit)
            DropEdits({Reference, Expansion});  // somebody else was faster, as the message says
        // With nothing to send in the second step, the result is that of the units, which may have
        // been written.
        return rest == Applied::Nothing ? units : rest;
    }

    struct Coefficient {
        float value;
        int perUnit;
    };
    /// As it was before a change of units that may have arrived: by now the transmitter may have converted it, or not.
    std::optional<Coefficient> m_formerExpansion;
};

static const OfferScreen<ConfigApi> kOffer("ConfigApi");
