// A batch, or a fill: counts its flow up to the target, works the valves, and keeps inventories and statistics.
#include "tools/transmitter/behaviour/behaviour.h"
#include <algorithm>
#include <utility>

namespace simulated {
namespace {
// The order matters: Start, Reset and the switches compare phases with < and >, and StateCode
// shows the number itself, so Paused reads 2 and Running 3.
enum class Phase { Ready, Ended, Paused, Running, PurgeDelay, Purging, Cleaning };
using enum Phase;
// kPump is the output function code that picks the first entry of byFunction in WorkValves.
constexpr int kPresets = 6, kPump = 109;
constexpr int kTimeout = Alarm::A(125), kOverrun = Alarm::A(126), kNoReset = Alarm::A(127),
              kCannotStart = Alarm::A(128);
constexpr const char *kSource = "wnc41251_DiscreteBatchFlowSource",
                     *kPreset = "w41252_DiscreteBatchCurrentPresetNumber",
                     *kTarget = "sfp41289_DiscreteBatchCurrentTarget", *kInhibit = "b00218";

class Batch : public Behaviour {
public:
    explicit Batch(State& s) : Behaviour(s) {
        OnCommand(HartSet::C224_BatcherControl,
                  [this](const Fields& f) { return Control(f.Whole("byBatcherControlCode")); });
        // Switched off, a fill ends for good, while a batch only pauses and can be resumed.
        OnSwitch(
            "b00100", [this] { return m_phase == Running; },
            [this](bool on) { on        ? Start()
                              : m_fills ? End()
                                        : Pause(); });
        // Switching it off is accepted but does nothing.
        OnSwitch(
            "b00198", [this] { return HasEnded(); }, [this](bool on) { on ? End() : void(); });
        OnCoil("b00101", [this] { Resume(); });
        OnCoil("b00211", [this] { Reset(); });
        // Only a change of preset loads that preset's target. Writing the same preset again keeps
        // a target that was set by hand. This relies on memory still holding the old preset while
        // the handler runs.
        memory.OnWrite(kPreset, [this](double preset, int) {
            if (preset < 0 || preset >= kPresets) return false;
            if (int(preset) != memory.Whole(kPreset))
                memory.Set(kTarget, OfPreset("sfp41285_DiscreteBatchPresetXTarget", int(preset)));
            return true;
        });
        for (int i = 0; i < kPresets; ++i) {
            // Each total takes two registers, so preset 2 reads at 31297 and is cleared by coil
            // b00214.
            memory.Live("sfp" + std::to_string(31293 + 2 * i), [=, this] { return m_inventories[i]; });
            OnCoil("b00" + std::to_string(212 + i), [=, this] { m_inventories[i] = 0; });
        }
        // After "latestate 2" the register shows the former code for the first 2 s of a phase.
        // With the default of 0 the new one shows at once.
        memory.Live("wnc31256_DiscreteBatchState",
                    [this] { return m_inPhase < m_lateness ? m_formerCode : StateCode(); });
        OnOrder("latestate", "SECONDS: the batch's state shows only so long after it has changed",
                [this](std::istream& words) { return words >> m_lateness && m_lateness >= 0; });
        // With a target of 100 and 30 counted, it shows 30 when counting up and 70 when counting
        // down.
        memory.Live("sfp31291_DiscreteBatchCurrentTotal", [this] {
            return memory.Whole("b00203_EnableDiscreteBatchCountUp") ? m_total : memory.Number(kTarget) - m_total;
        });
        const std::pair<const char*, int> inputs[] = {{"b10221", kTimeout},
                                                      {"b10222", Alarm::Batching},
                                                      {"b10223", Alarm::BatchEndWarning},
                                                      {"b10224", kOverrun},
                                                      {"b10225", Alarm::BatchPump},
                                                      {"b10226", Alarm::PrimaryValve},
                                                      {"b10227", Alarm::SecondaryValve},
                                                      {"b10228", kCannotStart}};
        for (const auto& input : inputs) memory.Live(input.first, [=, this] { return alarms.IsActive(input.second); });
        // Tells whether Start would get to Running now: an ended batch qualifies only if the start
        // resets it first.
        memory.Live("b10231",
                    [this] { return MayStart() && (m_phase == Ready || (m_phase == Ended && ResetsOnStart())); });
        AddFiller();
    }
    // The steps run in this order so that one pass can go through several phases: a fill that ends
    // with a purge delay of 0 is purging in the same pass. Enter zeroes m_inPhase, so time left
    // over from a long step is not carried into the next phase. The valves come last, to follow
    // the phase that was reached.
    void Pass(double seconds) override {
        m_inPhase += seconds;
        if (m_phase == Running) Count(seconds);
        if (m_phase == PurgeDelay && m_inPhase >= memory.Number("sfp41311_ClearCycleAutoStartDelay")) Enter(Purging);
        if (m_phase == Purging && !PurgesByHand() && m_inPhase >= memory.Number("sfp41313_ClearCycleLength"))
            Enter(Ended);
        if (m_fills || state.model.type == DeviceType::Pike) WorkValves();
    }

private:
    void AddFiller() {
        OnCoil("b00107", [this] { Pause(); });
        OnCoil("b00108", [this] { m_statistics = {}; });
        OnCoil("b00220", [this] { m_count = 0; });
        OnCoil("b00106", [this] { memory.Set("b1xxxx_AOCFlowRateTooHigh", 0); });
        OnCoil("b00110", [this] { memory.Set("b1xxxx_AOCFlowRateTooHigh", 0); });
        for (const auto& service : {std::pair("b00199", Purging), std::pair("b00109", Cleaning)})
            OnSwitch(
                service.first, [=, this] { return m_phase == service.second; },
                [=, this](bool on) {
                    // Purging and cleaning begin only from Ready or Ended, so they can't break
                    // into a running or paused batch. Switching off ends only the coil's own
                    // phase.
                    if (on ? m_phase <= Ended : m_phase == service.second) Enter(on ? service.second : Ended);
                });
        memory.Live("b1xxxx_CleaningInProgress", [this] { return m_phase == Cleaning; });
        memory.Live("b1xxxx_PurgeInProgress", [this] { return m_phase == Purging; });
        memory.Live("b1xxxx_PurgeDelayPhase", [this] { return m_phase == PurgeDelay; });
        memory.Live("b1xxxx_MaxFillTimeExceeded", [this] { return alarms.IsActive(kTimeout); });
        memory.Live("b1xxxx_FillStartNotOkay", [this] { return !MayStart(); });
        memory.Live("wbf32526", [this] { return memory.Whole("b10230") << 8; });
        memory.Live("sfp3xxxx_FillTime", [this] { return m_seconds; });
        memory.Live("w3xxxx_FillCount", [this] { return m_count; });
        memory.Live("sfp3xxxx_FillTotalAverage", [this] { return m_statistics.Mean(); });
        memory.Live("sfp3xxxx_FillTotalVariance", [this] { return m_statistics.Variance(); });
    }
    // Unlike a coil of OnCoil, it reads back the real state. The write is accepted even if the
    // action declines, so a reader sees whether it took effect.
    void OnSwitch(std::string_view coil, std::function<double()> isOn, std::function<void(bool)> act) {
        memory.Live(coil, std::move(isOn));
        memory.OnWrite(coil, [act](double on, int) { return act(on != 0), true; });
    }
    double OfPreset(const std::string& setting, int preset) const {
        return memory.Number(setting + "[" + std::to_string(preset) + "]");
    }
    // Clamped because it indexes m_inventories, whatever the memory holds.
    int Preset() const { return std::clamp(memory.Whole(kPreset), 0, kPresets - 1); }
    bool ResetsOnStart() const { return m_fills || memory.Whole("b00202_EnableDiscreteBatchResetOnStart"); }
    bool PurgesByHand() const { return memory.Whole("b00200_ClearCycleMode"); }
    // Start and Resume both ask this. For a fill, the flow rate mark blocks them until b00106 or
    // b00110 clears it.
    bool MayStart() const {
        return memory.Whole(kSource) != Variable::None && memory.Number(kTarget) > 0 && !memory.Whole(kInhibit) &&
               !(m_fills && memory.Whole("b1xxxx_AOCFlowRateTooHigh"));
    }
    /// A batcher that resets at its start waits for it as if a batch had just ended.
    bool HasEnded() const { return !m_fills && (m_phase == Ended || (m_phase == Ready && ResetsOnStart())); }
    // Ready and Ended share code 1 in a fill. In a batcher Ended reads 2, like Paused, and so does
    // Ready if a start resets.
    int StateCode() const { return HasEnded() ? int(Paused) : std::max(int(m_phase), 1); }

    // ---- Commands
    int Control(int code) {
        constexpr int kInvalidSelection = 2;
        // The code is the index: 0 starts, 5 resets. Code 3 and those from 6 up are refused. The
        // others answer 0 even if the phase makes the action do nothing.
        constexpr void (Batch::*kByCode[])() = {&Batch::Start, &Batch::Pause,  &Batch::End,
                                                nullptr,       &Batch::Resume, &Batch::Reset};
        if (code >= int(std::size(kByCode)) || !kByCode[code]) return kInvalidSelection;
        (this->*kByCode[code])();
        return 0;
    }
    // The former code must be taken before m_phase changes. The counted total stays, so that a
    // resumed batch goes on where it paused.
    void Enter(Phase phase) {
        m_formerCode = StateCode();
        m_phase = phase, m_inPhase = m_withoutFlow = 0;
    }
    // A paused batch ignores this and needs Resume. The reset comes first, since it turns Ended
    // into Ready; without it, an ended batch stays ended and raises kNoReset. Totals are cleared
    // even if the start is then refused.
    void Start() {
        if (m_phase > Ended) return;
        if (ResetsOnStart()) Reset();
        alarms.Set(kNoReset, m_phase == Ended);
        alarms.Set(kCannotStart, !MayStart());
        if (m_phase == Ready && MayStart()) Enter(Running);
    }
    void Pause() {
        if (m_phase == Running) Enter(Paused);
    }
    void Resume() {
        if (m_phase != Paused || !MayStart()) return;
        alarms.Set(kTimeout, false);
        Enter(Running);
    }
    // Only a running or paused batch enters the statistics, so ending twice counts once. During a
    // purge or its delay this just cuts it short.
    void End() {
        if (m_phase == Running || m_phase == Paused) m_statistics.Add(m_total), ++m_count;
        if (m_phase != Ready) Enter(Ended);
    }
    // Ignored while running, purging or cleaning. Inventories and statistics are kept.
    void Reset() {
        if (m_phase > Paused) return;
        m_total = m_seconds = 0;
        for (const int alarm : {kTimeout, kNoReset}) alarms.Set(alarm, false);
        Enter(Ready);
    }

    // ---- While it runs
    void Count(double seconds) {
        if (memory.Whole(kInhibit)) return Pause();
        // Backward flow counts as none, so the total never falls.
        const double flow = memory.Whole("b00232") ? 0 : std::max(variables.PerSecond(memory.Whole(kSource)), 0.0);
        // The amount is cut to what is missing: with a target of 100, 98 counted and 5 per second,
        // a step of 1 s adds 2 and ends the batch. A target lowered below the total leaves a rest
        // of 0 and ends it too.
        const double rest = std::max(memory.Number(kTarget) - m_total, 0.0);
        const double amount = memory.Whole("b00219") ? 0 : std::min(flow * seconds, rest);
        m_total += amount;
        m_inventories[Preset()] += amount;
        m_seconds += seconds;
        m_withoutFlow = flow > 0 ? 0 : m_withoutFlow + seconds;
        // A fill is limited by its whole running time, a batch by the time without flow. A limit
        // of 0 turns the check off.
        const double limit =
            memory.Number(m_fills ? "sfp41305_ExpectedValveClosureTime" : "sfp41257_DiscreteBatchNoFlowTimeout");
        if (amount >= rest) {
            End();
            // End comes first because it records the fill, which it does only from Running or
            // Paused.
            if (m_fills && memory.Whole("b00111_EnableBlowout") && !PurgesByHand()) Enter(PurgeDelay);
        } else if (limit > 0 && (m_fills ? m_seconds : m_withoutFlow) > limit) {
            alarms.Set(kTimeout, true);
            m_fills ? End() : Pause();
        }
    }
    /// The presets' marks are taken as per cent of the target.
    void WorkValves() {
        const bool runs = m_phase == Running, hasTwo = memory.Whole("w41253_DiscreteBatchNumberOfStages") == 2;
        // A mark of 80 with a target of 50 is passed from 40 on.
        const auto isPast = [&](const char* mark) {
            return m_total >= OfPreset(mark, Preset()) / 100 * memory.Number(kTarget);
        };
        // With two stages and that mark, the primary valve closes at 40 and the secondary stays
        // open to the end. With one stage the primary stays open throughout.
        const bool primary =
            m_phase == Cleaning || (runs && !(hasTwo && isPast("sfp41281_DiscreteBatchPresetXClosePrimary")));
        const bool secondary = m_phase == Purging || (hasTwo && (runs || m_phase == Cleaning));
        alarms.Set(Alarm::Batching, runs);
        alarms.Set(Alarm::BatchPump, runs);
        alarms.Set(Alarm::PrimaryValve, primary);
        alarms.Set(Alarm::SecondaryValve, secondary);
        alarms.Set(Alarm::BatchEndWarning, runs && memory.Whole("b00204_EnableDiscreteBatchEndWarning") &&
                                               isPast("sfp41283_DiscreteBatchPresetXEndWarning"));
        for (int i = 0; i < 3; ++i) {
            const int function = memory.Whole("wnc" + std::to_string(41151 + 2 * i));
            const bool byFunction[] = {runs, primary, secondary};
            const bool isOurs = function >= kPump && function <= Variable::BatchSecondaryValve;
            // An output taken off these functions is switched off once and then left alone, so
            // that another function can drive it. The test of isOurs also guards the index.
            if (std::exchange(m_drives[i], isOurs) || isOurs)
                alarms.Set(Alarm::DiscreteOutput1 + i, isOurs && byFunction[function - kPump]);
        }
    }

    const bool m_fills = state.model.type == DeviceType::Brent || state.model.type == DeviceType::FjordFilling;
    Phase m_phase = Ready;
    // m_total and m_seconds last through a pause until Reset; m_inPhase and m_withoutFlow restart
    // with each Enter.
    double m_total = 0, m_seconds = 0, m_inPhase = 0, m_withoutFlow = 0, m_inventories[kPresets] = {};
    double m_lateness = 0;
    int m_count = 0, m_formerCode = 1;
    bool m_drives[3] = {};
    struct Statistics {
        double count = 0, sum = 0, squares = 0;
        void Add(double x) { ++count, sum += x, squares += x * x; }
        double Mean() const { return count > 0 ? sum / count : 0; }
        // Mean of the squares less the square of the mean: 2 and 4 give 10 - 9 = 1. Rounding could
        // bring it just below 0, hence the max.
        double Variance() const { return count > 0 ? std::max(squares / count - Mean() * Mean(), 0.0) : 0; }
    } m_statistics;
};
const Offer<Batch> offered;
}  // namespace
}  // namespace simulated
