#include "client/shell/app/commands.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/app/aboutdlg.h"
#include "client/shell/app/app.h"
#include "client/shell/app/options.h"
#include "client/shell/screen/screens.h"
#include "shared/qorwidgets/qormultidoctemplate.h"
#include <map>

namespace {
using T = QorTransmitter;
using Question = bool (*)(T&);
template <auto Answer>
bool Ask(T& t) {
    return (t.*Answer)();
}

// ---- When a command can be run; a transmitter is connected
enum Channel { Frequency = 1, Milliamp = 3, DiscreteOutput = 4, DiscreteInput = 5 };
bool HasB(const T& t, Channel use) { return t.GetChannelBAssignment() == use; }
bool HasC(const T& t, Channel use) { return t.GetChannelCAssignment() == use; }

bool Always(T&) { return true; }
bool HasMilliamp1(T& t) { return !t.Is("Cobalt Kavikf Kavikp Nickel Fjordf Fjordd Fjordp"); }
bool HasMilliamp2(T& t) { return t.Is("Tarn Ulme Kaviki Pike") || (t.Is("Kavikc Fjorda") && HasB(t, Milliamp)); }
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
            return revision < 20 || HasB(t, Frequency) || HasC(t, Frequency);
        case DeviceType::Brent:
            return revision < 42 || HasC(t, Frequency);
        case DeviceType::Kaviki:
        case DeviceType::Larki:
        case DeviceType::Larka:
        case DeviceType::Kavika:
            return revision < 20 || HasB(t, Frequency);
        case DeviceType::Fjorda:
        case DeviceType::FjordFilling:
            return HasB(t, Frequency);
        default:
            return false;
    }
}
bool HasDiscreteOutput(T& t) {
    if (!t.CanShowFixDO()) return false;
    return !t.Is("Kavikc Brent Kaviki Larki Larka Kavika Fjorda FjordFilling") || HasB(t, DiscreteOutput) ||
           HasC(t, DiscreteOutput);
}
bool HasDiscreteInput(T& t) {
    return t.Is("Pike") || (t.Is("Kavikc Brent") && HasC(t, DiscreteInput)) ||
           (t.Is("Fjorda FjordFilling") && HasB(t, DiscreteInput));
}
bool HasFrequencyInput(T& t) { return t.Is("Pike"); }
bool HasBatcher(T& t) { return t.Is("Pike") && t.Has(Option::DiscreteBatcher); }
bool HasCoreProcessor(T& t) {
    if (!t.isServicePort) return t.Is("Cobalt Nickel");
    return t.Is(
               "Kavikc Brent Kaviki Larki Larka Kavika Kavikf Kavikp Nickel Fjorda Fjordf Fjordd Fjordp "
               "FjordFilling") ||
           (t.Is("Pike") && !t.Has(Option::FrequencyInputOnly));
}

// ---- What a command does
std::map<int, void (*)()>& Offered() {
    static std::map<int, void (*)()> all;
    return all;
}
void ShowProcessVariables() {
    OpenScreen(App().IsEnabled(Option::FrequencyInputOnly) ? L"ProcessVarsMoss" : L"ProcessVars");
}
void ShowAlarmLog() {
    OpenScreen(L"AlarmLogView");
    const auto* log = FindTemplateByViewName(L"AlarmLogView");
    if (log && !log->GetDocuments().empty()) App().alarmLogOpenedFromMenu = true;
}
void ShowCoreProcessorDiagnostics() {
    if (const auto* variables = FindTemplateByViewName(L"EDProcessVars")) CloseViewsOfTemplate(*variables);
    OpenScreen(L"CoreProcessorDiagnostics");
}

/// One of a transmitter's commands. It opens a view, runs a dialog, calls a function, or does what was offered for it.
struct Command {
    int id;
    Question isEnabled;
    const wchar_t *view = nullptr, *dialog = nullptr;
    void (*run)() = nullptr;
};
constexpr Command kCommands[] = {
    {ID_UPLOAD, Ask<&T::CanUploadConfiguration>},
    {ID_DOWNLOAD, Ask<&T::CanDownloadConfiguration>},
    {ID_PREFERENCES, Ask<&T::CanShowPreferences>, L"Preferences"},
    {ID_INSTALLED_OPTIONS, Ask<&T::CanShowInstalledOptions>, nullptr, L"InstalledOptions"},
    {ID_CONFIGURATION, Always, L"ConfigView"},
    {ID_OUTPUT_LEVELS, HasMilliamp1, L"OutputLevels"},
    {ID_PROCESS_VARIABLES, Always, nullptr, nullptr, ShowProcessVariables},
    {ID_STATUS, Always, L"StatusView"},
    {ID_ALARM_LOG, Ask<&T::CanShowAlarmLogView>, nullptr, nullptr, ShowAlarmLog},
    {ID_DIAGNOSTIC_INFORMATION, Ask<&T::CanShowDiagnosticInfo>, L"DiagnosticInfo"},
    {ID_CAL_ZERO, Ask<&T::CanShowCalFlow>, nullptr, L"CalFlow"},
    {ID_TRIM_MA1, Ask<&T::CanTrimMa1>, L"CalTrimMa1View"},
    {ID_TRIM_MA2, Ask<&T::CanTrimMa2>, L"CalTrimMa2View"},
    {ID_CAL_DENSITY_POINT1, Ask<&T::CanCalDensityPoint1>, nullptr, L"CalDensityPoint1"},
    {ID_CAL_DENSITY_POINT2, Ask<&T::CanCalDensityPoint2>, nullptr, L"CalDensityPoint2"},
    {ID_CAL_FLOWING_DENSITY, Ask<&T::CanCalFlowingDensity>},
    {ID_CAL_DENSITY_DUAL_POINT, Ask<&T::CanCalDensityDualPoint>, nullptr, nullptr, SayNotYetImplemented},
    {ID_CAL_DENSITY_POINT3, Ask<&T::CanCalDensityPoint3>},
    {ID_CAL_DENSITY_POINT4, Ask<&T::CanCalDensityPoint4>},
    {ID_CAL_TEMPERATURE_OFFSET, Ask<&T::CanCalTempOffset>},
    {ID_CAL_TEMPERATURE_SLOPE, Ask<&T::CanCalTempSlope>},
    {ID_CAL_VISCOSITY_OFFSET, Ask<&T::CanCalViscosityOffset>},
    {ID_CAL_VISCOSITY_SLOPE, Ask<&T::CanCalViscositySlope>},
    {ID_CAL_AOC, Ask<&T::CanCalAOC>},
    {ID_FIX_FREQUENCY, HasFrequencyOutput, L"FixFrequency"},
    {ID_FIX_MA1, HasMilliamp1, L"FixMa1Out"},
    {ID_FIX_MA2, HasMilliamp2, L"FixMa2Out"},
    {ID_FIX_DISCRETE_OUTPUT, HasDiscreteOutput, nullptr, L"FixDO"},
    {ID_READ_DISCRETE_INPUT, HasDiscreteInput, L"ReadDI"},
    {ID_READ_FREQUENCY_INPUT, HasFrequencyInput, L"ReadFI"},
    {ID_API_TOTALIZER_CONTROL, Ask<&T::CanShowAPITotalizerControl>, L"APITotalizerControl"},
    {ID_ED_TOTALIZER_CONTROL, Ask<&T::CanShowEDTotalizerControl>, L"EDTotalizerControl"},
    {ID_TOTALIZER_CONTROL, Always, L"TotalizerControl"},
    {ID_CORE_PROCESSOR_DIAGNOSTICS, HasCoreProcessor, nullptr, nullptr, ShowCoreProcessorDiagnostics},
    {ID_FINGER_PRINT, Ask<&T::CanShowFingerPrint>, L"FingerPrint"},
    {ID_API_PROCESS_VARIABLES, Ask<&T::CanShowApiProcessVars>, L"ApiProcessVars"},
    {ID_ED_PROCESS_VARIABLES, Ask<&T::CanShowEDProcessVars>, L"EDProcessVars"},
    {ID_PPI_SCREEN1, Ask<&T::CanShowPpiVarsScreen1>, L"PpiVarsScreen1"},
    {ID_PPI_SCREEN1 + 1, Ask<&T::CanShowPpiVarsScreen2>, L"PpiVarsScreen2"},
    {ID_PPI_SCREEN1 + 2, Ask<&T::CanShowPpiVarsScreen3>, L"PpiVarsScreen3"},
    {ID_PPI_SCREEN1 + 3, Ask<&T::CanShowPpiVarsScreen4>, L"PpiVarsScreen4"},
    {ID_PPI_SCREEN1 + 4, Ask<&T::CanShowPpiVarsScreen5>, L"PpiVarsScreen5"},
    {ID_RUN_BATCHER, HasBatcher, L"BatcherRun"},
    {ID_BATCHER_INVENTORIES, HasBatcher, L"BatcherInventory"},
    {ID_RUN_FILLER, Ask<&T::CanShowRunFiller>, L"RunFiller"},
    {ID_GAS_UNIT_CONFIGURATOR, Ask<&T::CanShowGasUnitConfigurator>},
    {ID_GAS_WIZARD, Always},
    {ID_STRUCTURAL_INTEGRITY, Ask<&T::CanShowStructuralIntegrity>},
    {ID_METER_VERIFICATION, Ask<&T::CanStartMeterVerification>},
    {ID_ENTRAINED_GAS_ANALYZER, Ask<&T::CanShowEntrainedGasAnalyzer>, L"EntrainedGasAnalyst"},
    {ID_COMMISSIONING_WIZARD, Ask<&T::CanShowCommissioningWizard>},
    {ID_DATA_LOGGER, Ask<&T::CanShowDataLogger>, L"DataLogger"},
    {ID_DEVICE_DATA_CAPTURE, Ask<&T::CanShowDeviceDataLogger>, L"DeviceDataLogger"},
    {ID_CUSTODY_TRANSFER, Ask<&T::CanShowCustodyTransfer>},
};
bool ClosesScreens(int id) { return id != ID_CUSTODY_TRANSFER && id != ID_CAL_DENSITY_DUAL_POINT; }

void Run(const Command& c) {
    if (IsHartProtocol() && ClosesScreens(c.id)) CloseAllViews();  // one screen at a time has the line
    if (c.view) return OpenScreen(c.view);
    if (c.dialog) return RunDialogByName(c.dialog);
    const auto offered = Offered().find(c.id);
    (c.run ? c.run : offered == Offered().end() ? SayNotYetImplemented : offered->second)();
}

/// Commands of the program itself: with a transmitter, without one, or always.
struct OwnCommand {
    int id;
    bool with, without;
    void (*run)();
};
constexpr OwnCommand kOwnCommands[] = {
    {ID_CONNECT, false, true, [] { OpenScreen(L"Connect"); }},
    {ID_DISCONNECT, true, false, [] { App().OnDisconnect(); }},
    {ID_OPTIONS, true, true, [] { COptions().DoModal(); }},
    {ID_APP_ABOUT, true, true, [] { CAboutDlg().DoModal(); }},
};

template <class Table>
auto* FindIn(const Table& table, int id) {
    const auto row = std::find_if(std::begin(table), std::end(table), [&](auto& c) { return c.id == id; });
    return row == std::end(table) ? nullptr : &*row;
}
}  // namespace

OfferCommand::OfferCommand(int id, void (*run)()) { Offered()[id] = run; }

bool HandleCommand(MSG& m) {
    if (m.message != WM_UPDATEUI && (m.message != WM_COMMAND || m.wParam >> 16 != BN_CLICKED)) return false;
    const int id = int(m.wParam & 0xFFFF);
    const Command* command = FindIn(kCommands, id);
    const OwnCommand* own = FindIn(kOwnCommands, id);
    if (!command && !own) return false;
    if (m.message == WM_COMMAND) return own ? own->run() : Run(*command), true;
    const auto t = Session().GetTransmitter();
    reinterpret_cast<CCmdUI*>(m.lParam)->Enable(own ? (t ? own->with : own->without) : t && command->isEnabled(*t));
    return true;
}
