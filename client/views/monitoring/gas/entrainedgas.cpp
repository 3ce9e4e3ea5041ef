// Watches the flow for entrained gas, or shows the samples that the transmitter has captured.
#include "client/views/monitoring/gas/entrainedgas.h"
#include "client/device/access/busy.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/winformview.h"
#include "client/views/monitoring/gas/gasgroup.h"
#include "client/views/monitoring/gas/verdict.h"
#include "platform/ui/chart/chart.h"
#include "shared/qortools/conversions.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <charconv>
#include <cmath>
#include <functional>

namespace {
using namespace GasDialog;
const ClientText IDS_GAS_ANALYZER(10097, L"Entrained Gas Analyzer");
const ClientText IDS_CHART_TITLE(10556, L"Entrained Gas Analyzer");
const ClientText IDS_CHART_SUBTITLE(10557, L"Transmitter: %s, Sensor Model: %s, Sensor Serial: %s");
const ClientText IDS_GAS_ANALYZER_TITLE(10777, L"Entrained Gas Analyzer - ");
const ClientText IDS_MASS_FLOW(64088, L"Mass Flow");
const ClientText IDS_DENSITY(64090, L"Density");
const ClientText IDS_TIME_AXIS(L"Time-Sec");
const ClientText IDS_SHOW_HISTORY(L"Check Historical Data");
const ClientText IDS_SHOW_REAL_TIME(L"Real Time Data");
const ClientText IDS_NO_VERDICT(L"No verdict: a value is missing, or is in a unit that can't be converted.");
const ClientText IDS_OTHER_VARIABLES(L"Trigger 0 of this transmitter doesn't capture mass flow and density.");

// An edit box whose background the view can set to the colour of the verdict. Invalidate has it
// repainted even if the text stays the same.
class CEditEx : public CEdit {
public:
    void SetBackgroundColor(COLORREF color) { m_color = color, Invalidate(); }
    COLORREF GetBackColor() override { return m_color; }

private:
    COLORREF m_color = 0;
};

constexpr Line Input(int box, const wchar_t* text, int value, Control unit) {
    return Row(Ctl<CCheckBox>(box, text), Ctl<CEdit>(value), unit);
}
constexpr Line kLines[] = {
    Row(Ctl<CChartCtrl>(Graph, L"", Fill)),
    Row({-1, L"Right click on the graph to interact with it."}),
    Column(),
    Box(-1, L"External Data Inputs"),
    Input(UseLiquidDensity, L"Use Liquid Density", LiquidDensity, {-1, L"g/cm3"}),
    Input(UseLinePressure, L"Use Line Pressure", LinePressure, {-1, L"PSIG"}),
    Input(UsePressureDrop, L"Use Pressure Drop in Meter", PressureDrop, {-1, L"PSI"}),
    Input(UseDiameter, L"Use Line Size Inside Diameter", Diameter, {-1, L"inches"}),
    Input(UseVaporPressure, L"Use Vapor Press of Liquid @ Line Temp", VaporPressure, {-1, L"PSIG"}),
    EndBox(),
    Box(-1, L"Disturbance Severity"),
    Row(Ctl<QorOnOffPic>(GasLight), {2795, L"Entrained Gas Detected"}),
    Row(Ctl<CEditEx>(SeverityText, L"", Lines | ReadOnly | Fill)),
    EndBox(),
    Box(-1, L"Probable Causes and Recommended Actions"),
    Row(Ctl<CEditEx>(AdviceText, L"", Lines | ReadOnly | Fill)),
    EndBox(),
    Below(),
    Buttons(button(HistoryButton, L""), button(TriggerButton, L"Reset Trigger"), button(IDOK, L"Close", Closing)),
};
constexpr DialogTemplate kDialog{370, L"Entrained Gas Analyzer", kLines};

// One entry per optional input: its tick box, its edit box, the starting value with its decimals,
// and the member of GasInputs that it fills. A starting value is only a proposal and has no effect
// until the box is ticked.
constexpr struct {
    int box, edit;
    double start;
    int decimals;
    std::optional<float> GasInputs::*input;
} kInputs[] = {
    {UseLiquidDensity, LiquidDensity, 0.998, 3, &GasInputs::liquidDensity},
    {UseLinePressure, LinePressure, 10, 1, &GasInputs::linePressure},
    {UsePressureDrop, PressureDrop, 3, 1, &GasInputs::pressureDrop},
    {UseDiameter, Diameter, 1, 1, &GasInputs::diameter},
    {UseVaporPressure, VaporPressure, 20, 1, &GasInputs::vaporPressure},
};
// A COLORREF has red in its lowest byte, so 0x0000FF is red and 0x00FFFF yellow. kLevelColors is
// indexed by the level of the verdict and needs an entry for each level.
constexpr COLORREF kGreen = 0x00C400, kRed = 0x0000FF, kLevelColors[] = {0xC4C4C4, kGreen, 0x00FFFF, kRed};
constexpr UINT kEvaluationTimer = 1919;
constexpr int kPeriodSeconds = 5, kSamples = 60;

// Not a number stands for a value that is missing, or whose unit can't be converted.
float InPoundsPerMinute(float flow, int unit) {
    // Goes through grams per second, since there is no direct conversion here: one lb/min is about
    // 7.56 g/s, so a flow of 15.12 g/s gives 15.12 / 7.56 = 2. A flow already in lb/min is
    // returned untouched.
    constexpr int kPoundsPerMinute = 81;
    float one = 1;
    QorUtility::ConvertMass2GPerSec(one, kPoundsPerMinute);
    return unit == kPoundsPerMinute ? flow : QorUtility::ConvertMass2GPerSec(flow, unit) ? flow / one : NAN;
}
float InGramsPerCm3(float density, int unit) {
    // The converted number is thrown away; only whether the unit is known matters.
    if (float any = 1; !QorUtility::ConvertDensity2LbPerCuFt(any, unit)) return NAN;  // the other takes every code
    QorUtility::ConvertDensity2GramPerCm3(density, unit);
    return density;
}
float InCelsius(float temperature, int unit) {
    // As with density, a trial conversion to Fahrenheit tells whether the unit is known before the
    // real one is made.
    float any = 0;
    return QorUtility::ConvertTemp2Fahrenheit(any, unit) ? QorUtility::ConvertTemp2Celsius(temperature, unit) : NAN;
}
}  // namespace

class EntrainedGasAnalyst : public PageOf<EntrainedGasAnalystGroup, WinFormView> {
public:
    EntrainedGasAnalyst() : PageOf(kDialog, IDS_GAS_ANALYZER, IDS_GAS_ANALYZER_TITLE, false) {}
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Timer(kEvaluationTimer, &EntrainedGasAnalyst::EvaluateGas)
                   .Clicked(HistoryButton, &EntrainedGasAnalyst::OnToggleHistorical)
                   .Clicked(TriggerButton, &EntrainedGasAnalyst::OnResetTrigger) ||
               WinFormView::OnMessage(m);
    }

private:
    using I = IEntrainedGasAnalyst;
    void OnInitialUpdate() override;
    // Posted, not sent, so that this handler has returned before the frame begins to close.
    void OnOK() override { PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE); }
    void OnResetTrigger() {
        WithOwnTrigger([this] { return m_gas.StartTrigger(); });
    }
    void WithOwnTrigger(const std::function<DWORD()>&);
    void OnToggleHistorical();
    void BeginMode(bool historical);
    DWORD ShowCapture();
    void EvaluateGas();
    void ShowVerdict(const std::optional<GasVerdict>&);
    GasInputs ReadInputs() const;
    // Turns a getter's error code into a substitute value. Readings fall back to NAN, which passes
    // through the arithmetic and ends as a missing verdict; units fall back to -1.
    template <class T>
    T Get(DWORD (I::*getter)(T*), T otherwise) const {
        T value{};
        return (m_gas.*getter)(&value) ? otherwise : value;
    }
    float ValueOf(DWORD (I::*getter)(float*)) const { return Get(getter, NAN); }
    int UnitOf(DWORD (I::*getter)(int*)) const { return Get(getter, -1); }

    I& m_gas = group();
    CString m_subtitle;
    bool m_isHistorical = false;
    // The place on the time axis. It counts evaluations times five and isn't taken from a clock.
    int m_seconds = 0;
};

// The order matters: the items are read before the getters are asked, and the subtitle is ready
// before BeginMode puts it into the chart. The last call gives a first verdict at once instead of
// after five seconds.
void EntrainedGasAnalyst::OnInitialUpdate() {
    WinFormView::OnInitialUpdate();
    for (const auto& in : kInputs) SetDlgItemText(in.edit, QorUtility::FormatDouble(in.start, in.decimals, true));
    Act(*this, [this] { return GetGroup()->ReadEachItem(); });
    const int serial = Get(&I::GetSensorSerialNumber, -1);
    const auto t = Session().GetTransmitter();
    // A missing transmitter, sensor type or serial number leaves its place in the subtitle empty.
    m_subtitle =
        FillText(LoadString(IDS_CHART_SUBTITLE), {t ? t->GetModelName() : CString(), Get(&I::GetSensorType, CString()),
                                                  serial < 0 ? CString() : std::to_wstring(serial)});
    BeginMode(false);
    EvaluateGas();
}
// Starts either mode from scratch: time zero, no verdict and a new chart without points. The
// button names the other mode, the one that a click leads to.
void EntrainedGasAnalyst::BeginMode(bool historical) {
    m_isHistorical = historical;
    m_seconds = 0;
    SetDlgItemText(HistoryButton, LoadString(historical ? IDS_SHOW_REAL_TIME : IDS_SHOW_HISTORY));
    ShowVerdict({});
    Chart chart;
    chart.title = LoadString(IDS_CHART_TITLE);
    chart.subtitle = m_subtitle;
    chart.x = {LoadString(IDS_TIME_AXIS), Chart::Range{0, 60}};
    chart.y = {{L"lb/min", Chart::Range{-0.5, 77}}, {L"g/cm3", Chart::Range{0.6, 1.07}}};
    chart.series = {{LoadString(IDS_MASS_FLOW), kRed, Chart::Symbol::Circle, 0},
                    {LoadString(IDS_DENSITY), kGreen, Chart::Symbol::Circle, 1}};
    Item<CChartCtrl>(Graph)->SetChart(chart);
    // The timer must stop for the capture, or live points would be added among the captured
    // samples.
    if (historical)
        KillTimer(kEvaluationTimer);
    else
        SetTimer(kEvaluationTimer, kPeriodSeconds * 1000);
}

// ---- Real time

void EntrainedGasAnalyst::EvaluateGas() {
    const GasReadings r{InPoundsPerMinute(ValueOf(&I::GetMassFlowRate), UnitOf(&I::GetMassFlowUnit)),
                        InGramsPerCm3(ValueOf(&I::GetDensity), UnitOf(&I::GetDensityUnit)),
                        InCelsius(ValueOf(&I::GetTemperature), UnitOf(&I::GetTemperatureUnit)),
                        ValueOf(&I::GetDriveGain),
                        ValueOf(&I::GetLeftPickoffAmplitude),
                        ValueOf(&I::GetTubeFrequency)};
    // The point is added even if a value is missing, so the time axis keeps pace with the
    // evaluations.
    Item<CChartCtrl>(Graph)->Append(m_seconds, {double(r.massFlow), double(r.density)});
    m_seconds += kPeriodSeconds;
    // One test for six values: a single NAN or infinity makes the whole sum not finite.
    if (std::isfinite(r.massFlow + r.density + r.temperature + r.driveGain + r.leftPickoff + r.tubeFrequency))
        return ShowVerdict(JudgeGas(r, ReadInputs()));
    // Clears the verdict first; the other way round it would erase the explanation just written.
    ShowVerdict({});
    SetDlgItemText(AdviceText, LoadString(IDS_NO_VERDICT));
}
/// What isn't a number is left out without a word: the user may be typing it.
GasInputs EntrainedGasAnalyst::ReadInputs() const {
    GasInputs inputs;
    for (const auto& in : kInputs) {
        const CString typed = GetDlgItemText(in.edit);
        const std::string text = ToUtf8(QorUtility::GetWriteFormatString(typed));
        float value = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        // The whole text has to be a number. For "12.5x" the parser stops at the x, so *end isn't
        // zero and the input is left out; an empty text already fails with an error. Ambiguity is
        // judged on the text as typed, before its conversion to the written format.
        const bool isNumber =
            error == std::errc() && !*end && std::isfinite(value) && !QorUtility::IsAmbiguousNumber(typed);
        // An input whose box isn't ticked stays without a value, which JudgeGas can tell from
        // zero.
        if (isNumber && Item<CCheckBox>(in.box)->GetCheck()) inputs.*in.input = value;
    }
    return inputs;
}
// Without a verdict, both texts are emptied, the colour goes back to 0 and the light gets an empty
// state. With one, the light is "0" for a single phase and "1" for every other level.
void EntrainedGasAnalyst::ShowVerdict(const std::optional<GasVerdict>& v) {
    SetDlgItemText(SeverityText, v ? v->severity : CString());
    SetDlgItemText(AdviceText, v ? v->advice : CString());
    for (const int box : {SeverityText, AdviceText})
        Item<CEditEx>(box)->SetBackgroundColor(v ? kLevelColors[v->level] : 0);
    Item<QorOnOffPic>(GasLight)->Display(!v ? L"" : v->level == GasVerdict::SinglePhase ? L"0" : L"1");
}

// ---- The capture

void EntrainedGasAnalyst::OnToggleHistorical() {
    // The mode changes before anything is read, so if the capture fails the view stays in the
    // historical mode and reports the failure.
    BeginMode(!m_isHistorical);
    if (m_isHistorical) WithOwnTrigger([this] { return ShowCapture(); });
}
/// The capture view, or another master, may have left any trigger selected.
void EntrainedGasAnalyst::WithOwnTrigger(const std::function<DWORD()>& operation) {
    // Selects the trigger and runs the operation only if that trigger captures mass flow and
    // density. A failed selection returns its own code; a trigger with other variables returns 0
    // without running the operation, and the message below then tells the user why nothing
    // happened.
    bool isOfGas = false;
    const DWORD result = Act(*this, [&] {
        // The cast is to a reference and throws if it fails, so each group used with this view
        // must also be a GasGroup.
        const DWORD selected = dynamic_cast<GasGroup&>(m_gas).SelectTrigger(&isOfGas);
        return selected || !isOfGas ? selected : operation();
    });
    if (!result && !isOfGas) QorUtility::QorMessageBox(GetSafeHwnd(), IDS_OTHER_VARIABLES, {}, MB_ICONEXCLAMATION);
    Report(result);
}
// Plots samples 0 to 59, with the sample number as the place on the time axis. Each must be
// selected before the two items are read, since they hold the selected sample.
DWORD EntrainedGasAnalyst::ShowCapture() {
    ClientSideItem* const slots[] = {GetGroup()->FindItem("sfp32843_TriggerBufferValue_S00"),
                                     GetGroup()->FindItem("sfp32845_TriggerBufferValue_S01")};
    DWORD failure = 0;
    for (int sample = 0; sample < kSamples; ++sample) {
        float flow = NAN, density = NAN;
        DWORD result = m_gas.SelectBufferSample(sample);
        // A refusal concerns this sample alone, so the loop goes on. If sample 7 is refused, its
        // point has no values, samples 8 to 59 still follow, and the refusal is returned at the
        // end.
        if (result && !IsRefusal(result)) return result;  // no other sample will come either
        if (!result) result = GetGroup()->ReadItems(slots);
        // A point needs both values: if either can't be had, both are dropped.
        if (!result && (slots[0]->GetFloatValue(flow) || slots[1]->GetFloatValue(density))) flow = density = NAN;
        // Keeps the first failure; later ones don't replace it.
        if (!failure) failure = result;
        Item<CChartCtrl>(Graph)->Append(sample, {double(InPoundsPerMinute(flow, UnitOf(&I::GetMassFlowUnit))),
                                                 double(InGramsPerCm3(density, UnitOf(&I::GetDensityUnit)))});
    }
    return failure;
}

static const OfferScreen<EntrainedGasAnalyst> kOffer("EntrainedGasAnalyst");
