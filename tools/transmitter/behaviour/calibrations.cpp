// The sensor's calibrations. One runs at a time, takes its time, and then changes its own constant or fails.
#include "tools/transmitter/behaviour/behaviour.h"
#include <utility>

namespace simulated {
namespace {
using Alarm::A;
// The failure alarms must stay consecutive, since Show clears them as a range.
constexpr int kFailure = A(10), kLastReason = A(13), kInvalidSelection = 2, kBusy = 32;
constexpr double kSeconds = 3;  // of all but the zero
constexpr std::string_view kZeroCoil = "b00005_PerformAutoFlowZero", kOffset = "sfp40233_FlowSignalOffsetAtZeroFlow",
                           kTemperature = "str40080_TemperatureCalSlopeAndOffset_Str16",
                           kViscosity = "str40088_ViscosityCalFactor_Str14";
constexpr std::string_view kDensityConstants[] = {"sfp40159_DensityCalConstant1", "sfp40161_DensityCalConstant2",
                                                  "sfp40503_QuartoK3", "sfp40519_QuartoK4"};
// Counted from 0, as Turn indexes the text.
constexpr std::size_t kSlopeDigit = 6, kOffsetDigit = 13;  // the last of each number in a factor's text

class Calibrations : public Behaviour {
public:
    explicit Calibrations(State& s) : Behaviour(s) {
        OfferZero();
        OfferDensity();
        OfferBoth(HartSet::C247_PerformTempOffsetCal, "TemperatureOffset", Turn(kTemperature, kOffsetDigit));
        OfferBoth(HartSet::C248_PerformTempSlopeCal, "TemperatureSlope", Turn(kTemperature, kSlopeDigit));
        OfferCoil("ViscosityOffset", Turn(kViscosity, kOffsetDigit));
        OfferCoil("ViscositySlope", Turn(kViscosity, kSlopeDigit));
        OnCommand(HartSet::C194_TrimViscosity, [this](const Fields& f) {
            return Begin(Turn(kViscosity, f.Whole("byTrimPointNumber") ? kOffsetDigit : kSlopeDigit));
        });

        OnCoil("b00209", [this] { m_isTraining = true; });
        OnCoil("b00210", [this] { m_isTraining = false; });
        memory.Live("b10230", [this] { return m_isTraining; });
        // A power failure drops the running calibration, and its constant stays as it was.
        OnPowerUp([this] { End(); });
        OnOrder("fail", "REASON: the next calibration fails: 11 too low, 12 too high, 13 too noisy, 10 none given",
                [this](std::istream& words) {
                    int reason = 0;
                    // The assignment comes last, so a reason out of range leaves the earlier
                    // choice alone; a valid one isn't 0 and so yields true.
                    return words >> reason && reason >= kFailure && reason <= kLastReason && (m_nextFailure = reason);
                });
        // Not obeyed while another calibration runs, since Begin then returns kBusy.
        OnOrder("zero", "another master begins a zero calibration", [this](std::istream&) { return !BeginZero(); });
        OnOrder("hesitate", "SECONDS: a calibration begins only so long after its start",
                [this](std::istream& words) { return words >> m_delay && m_delay >= 0; });
    }
    void Pass(double seconds) override {
        // While it hesitates, only the delay runs down. The pass that uses it up just shows the
        // start, and m_left begins to fall with the next one.
        if (m_result && m_beginsIn > 0) return (m_beginsIn -= seconds) > 0 ? void() : Show();
        if (!m_result || (m_left -= seconds) > 0) return;
        // A forced failure is used up here, once. It raises the general alarm and its reason, and
        // leaves the constant unchanged.
        if (const int reason = std::exchange(m_nextFailure, 0))
            for (const int alarm : {kFailure, reason}) alarms.Set(alarm, true);
        else
            m_result();
        // It must follow the call of m_result, because it destroys that function.
        End();
    }
    // This model is silent from Begin to End, the hesitation included.
    bool Hears(const Request&) override { return !m_result || state.model.type != DeviceType::Wend; }

private:
    using Result = std::function<void()>;
    // The constant is read when the calibration finishes, so a value written meanwhile is the one
    // that gets the step. The name is kept as a view, so its text must outlive the calibration.
    Result Add(std::string_view constant, double step) {
        return [=, this] { memory.Set(constant, memory.Number(constant) + step); };
    }
    // Makes a visible change in the factor's text: 4 becomes 5, and 9 becomes 0 without a carry. A
    // text that is too short is filled up with zeros first.
    Result Turn(std::string_view factor, std::size_t digit) {
        return [=, this] {
            std::string text = memory.Text(factor);
            text.resize(std::max(text.size(), digit + 1), '0');
            text[digit] = text[digit] >= '0' && text[digit] < '9' ? char(text[digit] + 1) : '0';
            memory.Set(factor, text);
        };
    }
    // Begin's answer is dropped here: while another calibration runs, the write is accepted but
    // starts nothing.
    void OfferCoil(const std::string& what, const Result& result) {
        OnCoil("b0xxxx_Calibrate" + what, [=, this] { Begin(result); });
    }
    void OfferBoth(HartSet command, const std::string& what, const Result& result) {
        OnCommand(command, [=, this](const Fields&) { return Begin(result); });
        OfferCoil(what, result);
    }

    void OfferZero() {
        for (const HartSet start : {HartSet::C043_SetPVZero, HartSet::C052_SetTransmitterVarZero})
            OnCommand(start, [this](const Fields&) { return BeginZero(); });
        OnCommand(HartSet::C184_StopZeroing, [this](const Fields&) { return End(), 0; });
        // Unlike the other calibration coils, this one refuses the write when busy. Switching it
        // off stops the run without changing the offset.
        memory.OnWrite(kZeroCoil, [this](double on, int) { return on != 0 ? !BeginZero() : (End(), true); });
        memory.Live(kZeroCoil, [this] { return bool(m_result); });
        memory.Join({{"sfpStandardDeviation", "sfp3xxxx_ZeroDeviation"},
                     {"sfpStdDeviationLimit", "sfp4xxxx_ZeroDeviationLimit"}});
        memory.Set("sfp3xxxx_ZeroDeviation", 0.0007);
        OnCommand(HartSet::C194_PerformDiagnosticAction, [this](const Fields& f) {
            constexpr int kRestoreFactoryZero = 11;
            if (f.Whole("byDiagnosticActionCode") == kRestoreFactoryZero)
                memory.Store(kOffset, memory.Load("sfp3xxxx_FactoryZero"));
            return 0;
        });
    }
    void OfferDensity() {
        const auto point = [this](int number) { return Add(kDensityConstants[number - 1], 3); };
        for (const HartSet set : {HartSet::C185_PerformFluidADensityCal, HartSet::C185_PerformSpecifiedDensityCal})
            OnCommand(set, [=, this](const Fields& f) {
                const int number = f.Whole("byDensityPointCode");
                // The range is checked before point(number) is called, as that indexes
                // kDensityConstants with number - 1.
                return number >= 1 && number <= 4 ? Begin(point(number)) : kInvalidSelection;
            });
        for (int number = 1; number <= 4; ++number) OfferCoil("DensityPoint" + std::to_string(number), point(number));
        OnCommand(HartSet::C249_PerformAirDensityCal, [=, this](const Fields&) { return Begin(point(1)); });
        // These share the second point's constant, as the air calibration above shares the
        // first's.
        for (const HartSet set : {HartSet::C186_PerformFluidBDensityCal, HartSet::C250_PerformWaterDensityCal})
            OnCommand(set, [=, this](const Fields&) { return Begin(point(2)); });
        OfferBoth(HartSet::C187_PerformHighFlowDensityCal, "FlowingDensity", Add("sfpFlowEffectOnDensCorrFactor", 1.5));
    }

    // The zero lasts as long as its register says, in place of kSeconds.
    int BeginZero() { return Begin(Add(kOffset, 0.00123456), memory.Number("w40136_MaxZeroTime")); }
    // A stored result is what marks a calibration as running, so a second one is refused until End
    // clears it. The duration counts only after the hesitation.
    int Begin(Result result, double seconds = kSeconds) {
        if (m_result) return kBusy;
        m_result = std::move(result);
        m_left = seconds;
        m_beginsIn = m_delay;
        // Without a delay, Pass would never call Show, so it is done here.
        if (!m_delay) Show();
        return 0;
    }
    // Alarms of an earlier failure stay up until the next calibration shows its start.
    void Show() {
        for (int alarm = kFailure; alarm <= kLastReason; ++alarm) alarms.Set(alarm, false);
        alarms.Set(Alarm::CalibrationInProgress, true);
    }
    void End() {
        m_result = nullptr;
        alarms.Set(Alarm::CalibrationInProgress, false);
    }

    Result m_result;                                 // of the one that runs
    double m_left = 0, m_beginsIn = 0, m_delay = 0;  // seconds
    // 0 means that none is forced. A calibration that is stopped early leaves it for the next.
    int m_nextFailure = 0;
    bool m_isTraining = false;  // the overshoot compensation
};
const Offer<Calibrations> offered;
}  // namespace
}  // namespace simulated
