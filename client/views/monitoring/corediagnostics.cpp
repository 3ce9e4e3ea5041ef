// The core processor's own measurements and counters, and its drive settings.
#include "client/views/monitoring/corediagnostics.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/readout.h"
#include "shared/qorfault/typednumber.h"
#include "shared/qortools/numbers.h"
#include "shared/qorwidgets/qoredit.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <charconv>
#include <cmath>
#include <optional>

namespace {
using namespace CoreDiagnosticsDialog;
const ClientText IDS_CORE_DIAGNOSTICS(10009, L"Core Processor Diagnostics Dialog");
const ClientText IDS_NOT_AVAILABLE(10526, L"Not Available");
const ClientText IDS_CORE_DIAGNOSTICS_TITLE(10705, L"Core Processor Diagnostics - ");

// The label and unit ids follow from the value's own id: DeltaT is 1007, so its label is 11007 and
// its unit 16007. An item therefore needs just one id in the enum.
constexpr Line Shows(Id id, const wchar_t* label, const wchar_t* unit = L"") {
    return Row({LabelOf(id), label}, Value(id), {UnitOf(id), unit});
}
// Uses the same id scheme as Shows, but with a QorEdit, whose edited state OnApply checks for the
// timeout.
constexpr Line Edits(Id id, const wchar_t* label, const wchar_t* unit = L"") {
    return Row({LabelOf(id), label}, Ctl<QorEdit>(id), {UnitOf(id), unit});
}
// The text id is passed in, because these labels don't follow the LabelOf scheme.
constexpr Line Light(Id id, int textId, const wchar_t* text) { return Row(Ctl<QorOnOffPic>(id), {textId, text}); }
// One row of four lights for the bits from first to first + 3. Since the tables have 16 entries,
// first can be at most 12; in a constexpr layout a larger one doesn't compile.
constexpr Line Bits(int first) {
    constexpr const wchar_t* kNames[] = {L"Bit 0",  L"Bit 1",  L"Bit 2",  L"Bit 3", L"Bit 4",  L"Bit 5",
                                         L"Bit 6",  L"Bit 7",  L"Bit 8",  L"Bit 9", L"Bit 10", L"Bit 11",
                                         L"Bit 12", L"Bit 13", L"Bit 14", L"Bit 15"};
    Line row = Row({});
    for (int i = 0; i < 4; ++i) {
        // Even cells take the lights and odd cells their labels. For Bits(4) and i = 1, cell 2
        // gets the light of bit 5, which is 2154, and cell 3 gets label 12154 with the text "Bit
        // 5".
        row.cells[2 * i] = Ctl<QorOnOffPic>(kSensorStatus[first + i]);
        row.cells[2 * i + 1] = {LabelOf(kSensorStatus[first + i]), kNames[first + i]};
    }
    return row;
}

// The box is left open on purpose: the enhanced layout adds its peak readings before closing it.
// Whoever uses this fragment must supply the EndBox.
constexpr Line kMeasurements[] = {
    Box(-1, L"Measurements"),
    Shows(DeltaT, L"DeltaT", L"µSec"),
    Shows(TubeFrequency, L"Tube Frequency", L"Hz"),
    Shows(DriveGain, L"Drive Gain", L"%"),
    Shows(DriveDac, L"Drive Gain", L"dac"),
    Shows(DriveCurrent, L"Drive Current", L"mA"),
    Shows(InputVoltage, L"Input Voltage", L"V"),
    Shows(LeftPickoff, L"LPO Amplitude", L"Vpp"),
    Shows(RightPickoff, L"RPO Amplitude", L"Vpp"),
};
// Also left open, since the two layouts label the configuration counters differently and the
// enhanced one adds a checksum.
constexpr Line kCore[] = {
    Box(-1, L"Core Processor"),          Shows(Revision, L"CP SW Rev"),
    Shows(UniqueId, L"CP Unique ID"),    Shows(PoweredOnTime, L"Powered On Time"),
    Shows(PowerCycles, L"Power Cycles"), Shows(Watchdogs, L"Watchdogs"),
};
// Closes its first box but leaves the lifetime temperatures open, so that the enhanced layout can
// append the maxima that can't be reset.
constexpr Line kTemperatures[] = {
    Box(-1, L"RTDs"),
    Shows(LineTemperature, L"Line RTD"),
    Shows(MeterTemperature, L"Quarto RTD"),
    Shows(LineResistance, L"Line RTD", L"Ohms"),
    Shows(MeterResistance, L"Quarto RTD", L"Ohms"),
    Shows(WireResistance, L"RTD Wire", L"Ohms"),
    Shows(FixedResistance, L"Fixed Resistor", L"Ohms"),
    EndBox(),
    Box(-1, L"Lifetime Temperatures"),
    Shows(BoardTemperature, L"Board, Present"),
    Shows(BoardMin, L"Board Min"),
    Shows(BoardMax, L"Board Max"),
    Shows(BoardAverage, L"Board Average"),
    Shows(SensorMin, L"Sensor Min"),
    Shows(SensorMax, L"Sensor Max"),
    Shows(SensorAverage, L"Sensor Average"),
};
// Left open for the drive coefficients, which are editable in one layout and read-only beside
// their overrides in the other.
constexpr Line kSettings[] = {
    Box(-1, L"Settings"),
    Shows(UpdateRate, L"DSP Update Rate", L"Hz"),
    Edits(FailureTimeout, L"Sensor Failure Timeout", L"s"),
    Edits(ElectronicOffset, L"Electronic Offset"),
    Edits(AmplitudeOverride, L"Target Amplitude Override", L"mV/Hz"),
    Shows(ActualAmplitude, L"Target Amplitude Actual", L"mV/Hz"),
};
constexpr Line kButtons =
    Buttons(Ctl<CButton>(ResetStatistics, L"Reset Lifetime Stats"),
            Ctl<CButton>(RestoreButton, L"Restore Editable Fields"), Ctl<CButton>(ApplyButton, L"Apply", Default));
// Here DriveP and DriveI are edits, and the sensor status has five named lights.
constexpr Line kStandardLines[] = {
    Use(kMeasurements),
    EndBox(),
    Use(kCore),
    Shows(BadConfigurations, L"EE/Config Bad"),
    Shows(BadPowerdowns, L"EE/Powerdown Bad"),
    EndBox(),
    Column(),
    Use(kTemperatures),
    EndBox(),
    Column(),
    Use(kSettings),
    Edits(FrequencyOverride, L"Target Frequency Override", L"Hz"),
    Shows(ActualFrequency, L"Target Frequency Actual", L"Hz"),
    Edits(DriveP, L"Drive P Coefficient"),
    Edits(DriveI, L"Drive I Coefficient"),
    EndBox(),
    Box(-1, L"Sensor Status"),
    Light(LowAmplitude, 1034, L"Low Amplitude"),
    Light(Clipping, 1039, L"Clip Flag"),
    Light(AmplitudeMismatch, 1040, L"Amplitude Mismatch"),
    Light(PhaseOutOfRange, 1041, L"Phase OOR"),
    Light(FrequencyOutOfRange, 1042, L"Freq OOR"),
    EndBox(),
    kButtons,
};
// DriveP and DriveI only show the actual values here, and the overrides are what the user edits.
// The sensor status appears as 16 raw bits in four rows.
constexpr Line kEnhancedLines[] = {
    Use(kMeasurements),
    Shows(LeftPickoffPeak, L"LPO Peak Detect", L"Vpp"),
    Shows(RightPickoffPeak, L"RPO Peak Detect", L"Vpp"),
    EndBox(),
    Use(kCore),
    Shows(BadConfigurations, L"Config Copy A Bad Count"),
    Shows(BadPowerdowns, L"Config Copy B Bad Count"),
    Shows(Checksum, L"CP Firmware Checksum"),
    EndBox(),
    Column(),
    Use(kTemperatures),
    Shows(BoardMaxEver, L"Board Max, Not Resettable"),
    Shows(SensorMaxEver, L"Sensor Max, Not Resettable"),
    EndBox(),
    Column(),
    Use(kSettings),
    Edits(DrivePOverride, L"Drive P Override"),
    Shows(DriveP, L"Drive P Actual"),
    Edits(DriveIOverride, L"Drive I Override"),
    Shows(DriveI, L"Drive I Actual"),
    EndBox(),
    Box(-1, L"Sensor Status"),
    Bits(0),
    Bits(4),
    Bits(8),
    Bits(12),
    EndBox(),
    kButtons,
};
// The view takes its template by reference as a template argument, which requires objects with
// static storage such as these.
constexpr DialogTemplate kStandard{208, L"Core Processor Diagnostics", kStandardLines},
    kEnhanced{320, L"Core Processor Diagnostics", kEnhancedLines};

/// Sixteenths of the seconds that the user typed; nothing unless they fit a register.
std::optional<long> SixteenthsOf(const CString& typed) {
    // The limit comes from the scaling: 4095 s gives 65520, which fits 16 bits, while 4096 s would
    // give 65536, one more than a register can hold.
    constexpr double kLongest = 4095;
    // from_chars ignores the locale and expects a decimal point, so the typed text is first
    // brought into the write format.
    std::string text = ToUtf8(QorUtility::GetWriteFormatString(typed));
    // from_chars doesn't skip leading spaces, and trailing ones would fail the check for a full
    // match. If the text is all spaces, npos + 1 wraps to 0, everything is erased, and the parse
    // then fails as it does for empty input.
    text.erase(text.find_last_not_of(' ') + 1).erase(0, text.find_first_not_of(' '));
    double seconds = -1;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
    // The number must use up the whole text, so "2.5x" is refused rather than read as 2.5.
    if (error != std::errc() || end != text.data() + text.size() || QorUtility::IsAmbiguousNumber(typed)) return {};
    // The value is rounded to the nearest sixteenth: 2.5 s gives 40, and 0.04 s gives 1. "nan"
    // parses as a number but fails both comparisons, so it too yields nothing.
    return seconds >= 0 && seconds <= kLongest ? std::optional(std::lround(seconds * 16)) : std::nullopt;
}

/// The view's own group is the one with the settings.
template <class Readings, const DialogTemplate& Dialog>
class CoreDiagnosticsView : public WinFormView {
public:
    // The settings group goes to the base class, so GetGroup() returns the one that is written,
    // while m_readings stays apart.
    explicit CoreDiagnosticsView(ScreenGroup<> settings)
        : WinFormView(Dialog, IDS_CORE_DIAGNOSTICS, IDS_CORE_DIAGNOSTICS_TITLE, true, std::move(settings)) {}
    // The three buttons are tried first; any message they don't take goes on to the base class.
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(ApplyButton, &CoreDiagnosticsView::OnApply)
                   .Clicked(RestoreButton, &CoreDiagnosticsView::RestoreEditedControls)
                   .Clicked(ResetStatistics, &CoreDiagnosticsView::OnResetLifetimeStats) ||
               WinFormView::OnMessage(m);
    }

protected:
    // The base class is given only the settings group, so the readings group gets its check for
    // unsupported controls and its start here. The base call comes first because the later steps
    // work on the dialog's controls.
    void OnInitialUpdate() override {
        WinFormView::OnInitialUpdate();
        m_updater.ApplyUnsupportedControls(*m_readings);
        // Without an item nothing would fill this field, so it says so instead of staying blank.
        if (!m_readings->FindItemByControl(UniqueId)) SetDlgItemText(UniqueId, LoadString(IDS_NOT_AVAILABLE));
        Report(m_readings->Start(GetSafeHwnd(), true));
    }
    // Names both groups to the base class. The pointers are borrowed; the view keeps the
    // ownership.
    std::vector<QorGroup*> GetShownGroups() const override { return {GetGroup(), m_readings.get()}; }

private:
    // The user types seconds, but the device takes sixteenths, so the timeout is converted before
    // the changes are applied. A refused timeout ends the method before ApplyChanges, so none of
    // the other edits are written either.
    void OnApply() {
        QorEdit& timeout = *Item<QorEdit>(FailureTimeout);
        // A timeout that wasn't edited is left alone and needs no conversion.
        if (timeout.IsHot()) {
            const std::optional<long> sixteenths = SixteenthsOf(timeout.GetWindowText());
            if (!sixteenths) return timeout.SetFocus(), Report(WhyRefused(timeout.GetWindowText()));
            // The edit gets separate text for the write: for a typed 2.5 this is "40".
            timeout.SetWriteText(std::to_wstring(*sixteenths));
        }
        // The handle is copied beforehand because the view may be gone when ApplyChanges returns.
        // Only the local copy can then be tested, and timeout may be touched only if the window
        // still exists.
        const HWND window = GetSafeHwnd();
        ApplyChanges();
        if (IsWindow(window)) timeout.ClearWriteText();
    }
    void OnResetLifetimeStats() {
        if (!AskBeforeWrite()) return;
        Report(ActAndTell(*this, ResetStatistics, false, [this] {
            // The cast to a reference throws std::bad_cast if the group doesn't implement the
            // interface.
            const DWORD result = dynamic_cast<IChangeableCPDiagnostics&>(*GetGroup()).ResetLifetimeStats();
            // The statistics belong to the readings group, not to the one that resets them, so its
            // items are marked as awaited and then read again. This happens whatever the reset
            // returned, and its result is passed on afterwards.
            for (const auto& item : m_readings->GetItems()) m_updater.Await(*item);
            m_readings->RequestReadAllItems();
            return result;
        }));
    }
    // The second group, created with the view and owned by it; it supplies the values that are
    // only read.
    const ScreenGroup<Readings> m_readings = Readings::CreateGroup();
};
using CoreProcessorDiagnostics =
    PageOf<ChangeableCPDiagnosticsGroup, CoreDiagnosticsView<CPDiagnosticsGroup, kStandard>>;
using CoreProcessorDiagnosticsCobalt =
    PageOf<ChangeableCPDiagnosticsGroup, CoreDiagnosticsView<CPDiagnosticsCobaltGroup, kStandard>>;
using CoreProcessorDiagnosticsFjorda =
    PageOf<ChangeableCPDiagnosticsFjordaGroup, CoreDiagnosticsView<CPDiagnosticsFjordaGroup, kEnhanced>>;
}  // namespace

// The standard and Cobalt screens share the settings group and the layout, and differ only in the
// class that supplies the readings.
static const OfferScreen<CoreProcessorDiagnostics> kStandardScreen("CoreProcessorDiagnostics");
static const OfferScreen<CoreProcessorDiagnosticsCobalt> kCobaltScreen("CoreProcessorDiagnosticsCobalt");
// This one has its own settings group, its own readings group and the enhanced layout.
static const OfferScreen<CoreProcessorDiagnosticsFjorda> kFjordaScreen("CoreProcessorDiagnosticsFjorda");
