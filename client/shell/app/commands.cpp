/*
 * Holds the menu as one table that also says when each command may run and what it does. At
 * compile time the table yields the full menu and a reduced one for the Sorn. HandleCommand
 * receives both the request to update an entry and the click: it finds the entry by id, then
 * either enables it by its rule or runs it. A command opens a screen, calls a function of this
 * file, or calls one registered from elsewhere through OfferCommand.
 */
#include "client/shell/app/commands.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/options.h"
#include "client/shell/app/aboutdlg.h"
#include "client/shell/app/app.h"
#include "client/shell/app/mainframe.h"
#include "client/shell/app/options.h"
#include "client/shell/screen/availability.h"
#include "client/shell/screen/screens.h"
#include "shared/qorwidgets/qormultidoctemplate.h"
#include <algorithm>
#include <array>
#include <map>

namespace {
using T = const QorTransmitter;

// ---- When a command can be run. One that opens a screen also needs the transmitter to have that.
bool Always(T&) { return true; }
bool Never(T&) { return false; }
// An empty class name means that the connected device has no such screen.
bool HasScreen(const wchar_t* name) { return !GetScreenClassName(name).empty(); }
bool HasProcessVariables(T&) { return HasScreen(L"ProcessVars"); }
bool MeasuresFlow(T& t) { return !t.Has(Option::FrequencyInputOnly); }
bool MeasuresViscosity(T& t) { return t.MeasuresViscosity(); }
bool HasApi(T& t) { return t.Has(Option::API); }
// Enhanced density screens are offered only outside HART, even if the device has the option.
bool HasCurves(T& t) { return t.Has(Option::EnhancedDensity) && !IsHartProtocol(); }

using namespace ChannelType;
// Compares what a configurable channel is set up for now, so the answer can change when the user
// reconfigures the device.
bool HasB(T& t, int use) { return t.GetChannelBAssignment() == use; }
bool HasC(T& t, int use) { return t.GetChannelCAssignment() == use; }

// Is takes several model names separated by spaces and holds for any one of them. Here the list
// names the models without the output, so an unlisted model counts as having it.
bool HasMilliamp1(T& t) { return !t.Is("Cobalt Kavikf Kavikp Nickel Fjordf Fjordd Fjordp"); }
bool HasMilliamp2(T& t) { return t.Is("Tarn Ulme Kaviki Pike") || (t.Is("Kavikc Fjorda") && HasB(t, MilliampOutput)); }
// Wider than HasMilliamp2: an Ostra may trim the output even where that rule doesn't let it be
// fixed.
bool CanTrimMilliamp2(T& t) { return t.IsOstra() || HasMilliamp2(t); }
// Some models always have the output. Others have it below a certain software revision, and from
// then on only if a channel is assigned to it: a Larka of revision 19 passes at once, one of
// revision 20 only with channel B set to frequency. Models not listed have none.
bool HasFrequencyOutput(T& t) {
    const int revision = t.GetSoftwareRevision();
    switch (t.GetDeviceTypeCode()) {
        case DeviceType::Wend:
        case DeviceType::Tarn:
        case DeviceType::Sorn:
        case DeviceType::Ulme:
        case DeviceType::Pike:
            return true;
        case DeviceType::Kavikc:
            return revision < 20 || HasB(t, FrequencyOutput) || HasC(t, FrequencyOutput);
        case DeviceType::Brent:
            // For a Brent the limit is 42 instead of 20, and channel C decides.
            return revision < 42 || HasC(t, FrequencyOutput);
        case DeviceType::Kaviki:
        case DeviceType::Larki:
        case DeviceType::Larka:
        case DeviceType::Kavika:
            return revision < 20 || HasB(t, FrequencyOutput);
        case DeviceType::Fjorda:
        case DeviceType::FjordFilling:
            return HasB(t, FrequencyOutput);
        default:
            return false;
    }
}
// The listed models need channel B or C set to a discrete output. Any other model passes without a
// look at its channels.
bool HasDiscreteOutput(T& t) {
    return !t.Is("Kavikc Brent Kaviki Larki Larka Kavika Fjorda FjordFilling") || HasB(t, DiscreteOutput) ||
           HasC(t, DiscreteOutput);
}
bool HasDiscreteInput(T& t) {
    return t.Is("Pike") || (t.Is("Kavikc Brent") && HasC(t, DiscreteInput)) ||
           (t.Is("Fjorda FjordFilling") && HasB(t, DiscreteInput));
}
bool HasFrequencyInput(T& t) { return t.Is("Pike"); }
bool HasBatcher(T& t) { return t.Is("Pike") && t.Has(Option::DiscreteBatcher); }
// Away from the service port only a Cobalt or Nickel passes. On the service port most models with
// a core do, and a Pike unless it has only a frequency input.
bool HasCoreProcessor(T& t) {
    if (!t.isServicePort) return t.Is("Cobalt Nickel");
    return t.Is(
               "Kavikc Brent Kaviki Larki Larka Kavika Kavikf Kavikp Nickel Fjorda Fjordf Fjordd Fjordp "
               "FjordFilling") ||
           (t.Is("Pike") && !t.Has(Option::FrequencyInputOnly));
}
bool HasFingerPrint(T& t) { return MeasuresFlow(t) && t.HasStandardCore(); }
// The screen must exist, and one of four conditions hold: a listed model, version 410 or higher,
// version 361 or higher with CEQ number 9692, or a Kavikf from version 35. The low limit of 35
// applies to the Kavikf alone.
bool HasAlarmLog(T& t) {
    const int version = t.GetSoftwareVersion();
    return HasScreen(L"AlarmLogView") &&
           (t.Is("Fjorda Fjordf Fjordd Fjordp FjordFilling Nickel Pike") || version >= 410 ||
            (version >= 361 && t.GetCeqNumber() == 9692) || (t.Is("Kavikf") && version >= 35));
}
bool HasFiller(T& t) {
    return t.Is("FjordFilling") || (t.Is("Brent") && t.GetSoftwareRevision() >= 43 && t.Has(Option::DiscreteBatcher));
}

bool HasPreferences(T& t) { return !t.Is("Sorn"); }
bool NeedsGasUnits(T& t) { return MeasuresFlow(t) && !t.IsLaterGeneration() && !t.Is("Wend Sorn"); }
bool HasDataLogger(T& t) { return MeasuresFlow(t) && Session().hasDataLogger; }
bool HasDataCapture(T& t) { return t.Has(Option::DeviceDataLogging); }
bool HasCustodyTransfer(T& t) {
    const bool mayHaveIt = t.Is("Quilla Fjorda Fjordf Fjordd Fjordp FjordFilling Kavikc Kaviki Larki Brent") ||
                           (t.Is("Larka Kavika") && t.GetSoftwareRevision() >= 12);
    // The feature key is asked for only if the model may have custody transfer; the result is the
    // single bit of that option.
    return mayHaveIt && (t.ReadFeatureKeyCode() & KeyBitOf(Option::CustodyTransfer));
}

bool HasFurtherCalibrations(T& t) { return MeasuresFlow(t) && !t.Is("Wend Sorn"); }
bool HasQuarto(T& t) { return MeasuresFlow(t) && !t.IsOstra(); }
bool HasAoc(T& t) {
    return !IsHartProtocol() && (t.Is("FjordFilling") || (t.Is("Brent Pike") && t.Has(Option::DiscreteBatcher)));
}
// Demands a later generation, or a Brent from revision 43. Then meter verification is enough
// outside HART, while over HART the core must not be an enhanced one. A Fjorda or FjordFilling
// above revision 13 also passes over HART without the option.
bool HasStructuralIntegrity(T& t) {
    const bool isHart = IsHartProtocol(),
               isRecent = t.IsLaterGeneration() || (t.Is("Brent") && t.GetSoftwareRevision() >= 43);
    return isRecent && ((t.Has(Option::MeterVerification) && (!isHart || !t.HasEnhancedCore())) ||
                        (isHart && t.Is("Fjorda FjordFilling") && t.GetSoftwareRevision() > 13));
}

// Says when an entry is enabled: holds is asked if a transmitter is connected, withoutTransmitter
// is the answer if none is. The constructor converts implicitly, so a table row can name a bare
// function, which means disabled while disconnected.
struct Rule {
    bool (*holds)(T&);
    bool withoutTransmitter;
    constexpr Rule(bool (*h)(T&), bool without = false) : holds(h), withoutTransmitter(without) {}
};
// NotConnected joins Never with true, so Connect is enabled only while there is no transmitter.
// AtAnyTime is true in both cases.
constexpr Rule NotConnected{Never, true}, AtAnyTime{Always, true};

// ---- What a command does
std::map<int, void (*)()>& Offered() {
    static std::map<int, void (*)()> all;
    return all;
}
void ShowProcessVariables() {
    OpenScreen(App().IsEnabled(Option::FrequencyInputOnly) ? L"ProcessVarsMoss" : L"ProcessVars");
}
// The flag is set only if a document is really open afterwards, since OpenScreen may have opened
// nothing.
void ShowAlarmLog() {
    OpenScreen(L"AlarmLogView");
    const auto* log = FindTemplateByViewName(L"AlarmLogView");
    if (log && !log->GetDocuments().empty()) App().alarmLogOpenedFromMenu = true;
}
// The enhanced density process variables are closed first, so the two screens are never open
// together by this way.
void ShowCoreProcessorDiagnostics() {
    if (const auto* variables = FindTemplateByViewName(L"EDProcessVars")) CloseViewsOfTemplate(*variables);
    OpenScreen(L"CoreProcessorDiagnostics");
}

/// An entry of the menu. It opens a screen, calls a function, or does what was offered for its id.
struct Entry {
    // Takes popups, separators and plain items. They keep a null rule, by which FindEntry passes
    // over them and leaves their ids to other handlers.
    constexpr Entry(MenuItem i) : item(i) {}
    // A row without a screen or function still gets a rule. Run then looks for its id among the
    // offered commands.
    constexpr Entry(int id, const wchar_t* text, Rule r, const wchar_t* s = nullptr, const wchar_t* prompt = L"")
        : item{id, text, prompt}, rule(r), screen(s) {}
    constexpr Entry(int id, const wchar_t* text, Rule r, void (*f)()) : item{id, text}, rule(r), run(f) {}
    MenuItem item;
    Rule rule = nullptr;  ///< none: no command of this table
    const wchar_t* screen = nullptr;
    void (*run)() = nullptr;
};
// The order of the rows is the order of the menu, and each Popup needs its EndPopup. A new command
// needs a row here; unless it has a screen or function in the row, it also needs an OfferCommand
// for the same id.
constexpr Entry kRows[] = {
    Popup(L"&File"),
    {ID_LOAD_CONFIGURATION, L"&Load from Xmtr to File", Always},
    {ID_SEND_CONFIGURATION, L"&Send to Xmtr from File", Always},
    Separator(),
    MenuItem{ID_APP_EXIT, L"E&xit"},
    EndPopup(),

    Popup(L"&View"),
    {ID_PREFERENCES, L"&Preferences...", HasPreferences, L"Preferences"},
    {ID_INSTALLED_OPTIONS, L"Installed &Options...", Always, L"InstalledOptions"},
    EndPopup(),

    Popup(L"&Connection"),
    {ID_CONNECT, L"&Connect To Device", NotConnected, [] { OpenScreen(L"Connect"); }},
    {ID_DISCONNECT, L"&Disconnect", Always, [] { App().OnDisconnect(); }},
    EndPopup(),

    Popup(L"C&orvane"),
    {ID_CONFIGURATION, L"&Configuration", Always, L"ConfigView"},
    {ID_OUTPUT_LEVELS, L"&Output Levels", HasMilliamp1, L"OutputLevels",
     L"View device milliamp and frequency outputs, and device event status on-line."},
    {ID_PROCESS_VARIABLES, L"&Process Variables", HasProcessVariables, ShowProcessVariables},
    {ID_STATUS, L"&Status", Always, L"StatusView"},
    {ID_ALARM_LOG, L"Alarm &Log", HasAlarmLog, ShowAlarmLog},
    {ID_DIAGNOSTIC_INFORMATION, L"&Diagnostic Information", MeasuresFlow, L"DiagnosticInfo"},
    Separator(),
    {ID_CAL_ZERO, L"&Zero Calibration", Always, L"CalFlow"},
    {ID_TRIM_MA1, L"Milliamp &1 Trim", HasMilliamp1, L"CalTrimMa1View"},
    {ID_TRIM_MA2, L"Milliamp &2 Trim", CanTrimMilliamp2, L"CalTrimMa2View"},
    {ID_CAL_DENSITY_POINT1, L"Density Cal - Point 1 (&Air)", MeasuresFlow, L"CalDensityPoint1"},
    {ID_CAL_DENSITY_POINT2, L"Density Cal - Point 2 (&Water)", MeasuresFlow, L"CalDensityPoint2"},
    {ID_CAL_FLOWING_DENSITY, L"Density Cal - &Flowing Density", HasFurtherCalibrations},
    {ID_CAL_DENSITY_POINT3, L"Density Cal - Point &3 (Quarto)", HasQuarto},
    {ID_CAL_DENSITY_POINT4, L"Density Cal - Point &4 (Quarto)", HasQuarto},
    {ID_CAL_TEMPERATURE_OFFSET, L"Temp &Offset Cal", HasFurtherCalibrations},
    {ID_CAL_TEMPERATURE_SLOPE, L"Temp &Slope Cal", HasFurtherCalibrations},
    {ID_CAL_VISCOSITY_OFFSET, L"V&iscosity Offset Cal", MeasuresViscosity},
    {ID_CAL_VISCOSITY_SLOPE, L"Viscosi&ty Slope Cal", MeasuresViscosity},
    {ID_CAL_AOC, L"AOC Calib&ration", HasAoc},
    Separator(),
    {ID_FIX_FREQUENCY, L"Fix &Freq Out", HasFrequencyOutput, L"FixFrequency"},
    {ID_FIX_MA1, L"Fix Milliamp &1", HasMilliamp1, L"FixMa1Out"},
    {ID_FIX_MA2, L"Fix Milliamp &2", HasMilliamp2, L"FixMa2Out"},
    {ID_FIX_DISCRETE_OUTPUT, L"Fix &Discrete Output", HasDiscreteOutput, L"FixDO"},
    {ID_READ_DISCRETE_INPUT, L"Read Discrete &Input", HasDiscreteInput, L"ReadDI"},
    {ID_READ_FREQUENCY_INPUT, L"Read F&req Input", HasFrequencyInput, L"ReadFI"},
    Separator(),
    {ID_API_TOTALIZER_CONTROL, L"API Totalizer Control", HasApi, L"APITotalizerControl",
     L"Start, stop, and reset API volume flow totalizers in the device."},
    {ID_ED_TOTALIZER_CONTROL, L"ED Totalizer Control", HasCurves, L"EDTotalizerControl",
     L"Start, stop, and reset ED volume flow totalizers in the device."},
    {ID_TOTALIZER_CONTROL, L"T&otalizer Control", Always, L"TotalizerControl",
     L"Start, stop, and reset mass and volume flow totalizers in the device."},
    {ID_CORE_PROCESSOR_DIAGNOSTICS, L"Core &Processor Diagnostics", HasCoreProcessor, ShowCoreProcessorDiagnostics},
    {ID_FINGER_PRINT, L"&Finger Print", HasFingerPrint, L"FingerPrint"},
    {ID_API_PROCESS_VARIABLES, L"API Process Variables", HasApi, L"ApiProcessVars"},
    {ID_ED_PROCESS_VARIABLES, L"ED Process Variables", HasCurves, L"EDProcessVars"},
    Popup(L"PP&I Variables"),
    {ID_PPI_SCREEN1, L"Screen &1", Always, L"PpiVarsScreen1"},
    {ID_PPI_SCREEN1 + 1, L"Screen &2", Always, L"PpiVarsScreen2"},
    {ID_PPI_SCREEN1 + 2, L"Screen &3", Always, L"PpiVarsScreen3"},
    {ID_PPI_SCREEN1 + 3, L"Screen &4", Always, L"PpiVarsScreen4"},
    {ID_PPI_SCREEN1 + 4, L"Screen &5", Always, L"PpiVarsScreen5"},
    EndPopup(),
    Separator(),
    Popup(L"Batcher Control"),
    {ID_RUN_BATCHER, L"&Run Batcher", HasBatcher, L"BatcherRun"},
    {ID_BATCHER_INVENTORIES, L"Batcher &Inventories", HasBatcher, L"BatcherInventory"},
    EndPopup(),
    {ID_RUN_FILLER, L"Run Filler", HasFiller, L"RunFiller"},
    Separator(),
    {ID_GAS_UNIT_CONFIGURATOR, L"Gas Unit Configurator", NeedsGasUnits},
    Popup(L"Meter Verification"),
    {ID_METER_VERIFICATION, L"&Known Density Method", Always},
    {ID_STRUCTURAL_INTEGRITY, L"&Structural Integrity Method", HasStructuralIntegrity},
    EndPopup(),
    {ID_COMMISSIONING_WIZARD, L"Commissioning Wizard", Never},
    EndPopup(),

    Popup(L"&Tools"),
    {ID_ENTRAINED_GAS_ANALYZER, L"Entrained Gas Analyzer", Never, L"EntrainedGasAnalyst"},
    {ID_OPTIONS, L"Options...", AtAnyTime, [] { COptions().DoModal(); }},
    EndPopup(),

    Popup(L"P&lug-ins"),
    {ID_DATA_LOGGER, L"&Data Logger", HasDataLogger, L"DataLogger"},
    {ID_DEVICE_DATA_CAPTURE, L"Device Data &Capture", HasDataCapture, L"DeviceDataLogger"},
    {ID_CUSTODY_TRANSFER, L"Enable/Disable &Custody Transfer", HasCustodyTransfer},
    EndPopup(),

    Popup(L"&Help"),
    MenuItem{ID_HELP_INDEX, L"&Help Topics"},
    {ID_APP_ABOUT, L"&About Corvane...", AtAnyTime, [] { CAboutDlg().DoModal(); }},
    EndPopup(),
};
/// A screen that nobody opens by its id has 0 there, and gets a free one.
constexpr auto kEntries = [] {
    int free = 33000;
    auto entries = std::to_array(kRows);
    // Only rows with a screen are numbered. Separators and popups also may lack an id and must
    // keep it that way.
    for (Entry& e : entries)
        if (e.screen && !e.item.id) e.item.id = free++;
    return entries;
}();
// Outside the table because only the reduced menu shows it. Never keeps it disabled while a device
// is connected.
constexpr Entry kDualPoint{ID_CAL_DENSITY_DUAL_POINT, L"Density Cal - &Dual Point (Air && Water)", Never};
// In no menu, but FindEntry knows it, so the command can still be sent by its id.
constexpr Entry kGasWizard{ID_GAS_WIZARD, L"", Always};

// Strips the entries down to what a menu needs, in the same order and number.
constexpr auto kFull = [] {
    std::array<MenuItem, std::size(kEntries)> items{};
    std::transform(std::begin(kEntries), std::end(kEntries), items.begin(), [](const Entry& e) { return e.item; });
    return items;
}();

// The Sorn lacks some commands and calibrates density in one step.
constexpr int kLacking[] = {ID_ALARM_LOG,  ID_API_TOTALIZER_CONTROL,  ID_ED_TOTALIZER_CONTROL,
                            ID_RUN_FILLER, ID_ENTRAINED_GAS_ANALYZER, ID_COMMISSIONING_WIZARD};
// The array has exactly as many places as remain if each id in kLacking occurs once in the full
// menu. An id listed here without a row there would leave too little room, which shows up at
// compile time.
constexpr auto kReduced = [] {
    std::array<MenuItem, std::size(kFull) - std::size(kLacking)> items{};
    std::copy_if(std::begin(kFull), std::end(kFull), items.begin(), [](const MenuItem& item) {
        return std::find(std::begin(kLacking), std::end(kLacking), item.id) == std::end(kLacking);
    });
    // Puts the dual point calibration in the place of the flowing density one, so the size stays
    // the same.
    for (MenuItem& item : items)
        if (item.id == ID_CAL_FLOWING_DENSITY) item = kDualPoint.item;
    return items;
}();

constexpr MenuTemplate kMenus[] = {{FullMenu, kFull}, {ReducedMenu, kReduced}};
// The comma expression exists for its side effect: AddMenus runs while the program's statics are
// initialised, and the bool only gives that call a place.
const bool g_known = (AddMenus(kMenus), true);

// ---- A command runs

const Entry* FindEntry(int id) {
    for (const Entry* other : {&kDualPoint, &kGasWizard})
        if (other->item.id == id) return other;
    const auto entry = std::ranges::find_if(kEntries, [&](const Entry& e) { return e.rule.holds && e.item.id == id; });
    return entry == std::end(kEntries) ? nullptr : entry;
}
bool IsEnabled(const Entry& e) {
    const auto t = Session().GetTransmitter();
    if (!t) return e.rule.withoutTransmitter;
    // The rule comes first; an entry with a screen also needs the device to have that screen.
    // Entries that run a function must put such a test into their rule, as HasProcessVariables
    // does.
    return e.rule.holds(*t) && (!e.screen || HasScreen(e.screen));
}
// Connect, Options and About work without a transmitter and leave the screens open, as does
// custody transfer. Disconnect is excluded because OnDisconnect asks and closes by itself.
bool ClosesScreens(const Entry& e) {
    return !e.rule.withoutTransmitter && e.item.id != ID_DISCONNECT && e.item.id != ID_CUSTODY_TRANSFER;
}
// True if the entry's own screen is the only one open, so choosing it again need not close it. An
// entry that runs a function has no screen and never qualifies.
bool IsOpenAlone(const Entry& e) {
    const QorMultiDocTemplate* t = e.screen ? FindTemplateByViewName(e.screen) : nullptr;
    return t && !t->GetDocuments().empty() && App().GetMainFrame().GetFrames().size() == 1;
}
// Over HART other screens are closed first, and a refusal by the user drops the command. Then an
// open tab may object, and only after that is the command carried out.
void Run(const Entry& e) {
    if (IsHartProtocol() && ClosesScreens(e) && !IsOpenAlone(e)) {  // one screen at a time has the line
        if (!MayCloseAllViews()) return;
        CloseAllViews();
    }
    const bool needsCurves = e.item.id == ID_ED_PROCESS_VARIABLES && !App().enhancedDensityViewOpen;
    // Two commands lead to a tab that may be open already: the alarm log, and the enhanced density
    // variables unless their view with curves is open. Other commands get a null window.
    const HWND tab = e.item.id == ID_ALARM_LOG ? App().alarmTab : needsCurves ? App().enhancedDensityTab : HWND();
    if (SendMessage(tab, WM_INDEX_NEEDED)) return;  // the user keeps its edits
    if (e.screen) return OpenScreen(e.screen);
    // A function in the row comes before an offered one. If neither exists, the user is told that
    // the command isn't implemented yet.
    const auto offered = Offered().find(e.item.id);
    (e.run ? e.run : offered == Offered().end() ? SayNotYetImplemented : offered->second)();
}
}  // namespace

// Must return one of the two ids registered in kMenus.
int MenuFor(const QorTransmitter& t) { return t.Is("Sorn") ? ReducedMenu : FullMenu; }

// The last offer for an id wins, as it overwrites an earlier one.
OfferCommand::OfferCommand(int id, void (*run)()) { Offered()[id] = run; }

bool HandleCommand(MSG& m) {
    // Lets two messages through: the update request, and a command whose high word is BN_CLICKED.
    // That is 0, which a menu choice sends too; notifications with other codes are left to the
    // controls' owners.
    if (m.message != WM_UPDATEUI && (m.message != WM_COMMAND || m.wParam >> 16 != BN_CLICKED)) return false;
    const Entry* entry = FindEntry(int(m.wParam & 0xFFFF));
    if (!entry) return false;
    if (m.message == WM_COMMAND)
        Run(*entry);
    else
        reinterpret_cast<CCmdUI*>(m.lParam)->Enable(IsEnabled(*entry));
    // True also for a disabled entry on an update request, since the message has been dealt with;
    // false above lets others try.
    return true;
}
