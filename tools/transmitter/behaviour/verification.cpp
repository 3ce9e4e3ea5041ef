// Meter verification: the stiffness test with its data sets, and a sensor full of a known fluid.
#include "tools/transmitter/behaviour/behaviour.h"
#include <cmath>
#include <optional>

namespace simulated {
namespace {
// Plays a meter verification from start to result, and can fill the sensor with a still fluid.
// Writing kEnable starts or aborts a test; Pass moves m_share from 0 to 1 over m_duration, and
// Complete then settles the drift of both sides and whether it is within the limit. State,
// progress and data are worked out from these members at each read. The orders only set how later
// steps behave, except for fluid, which redefines four variables at once.
constexpr int kInProgress = 1, kCompleted = 15, kLastState = 14, kAbortedByUser = 1;
// Used as numbers: they index the names in ShowData and are compared with the data set that a
// master selects, so their order matters.
enum DataSet { CurrentMean, CurrentDeviation, FactoryAir, FactoryWater };
constexpr struct {
    const char* name;
    double factory;
} kQuantities[] = {
    {"LPOStiffness", 2.4e6}, {"RPOStiffness", 2.5e6}, {"Damping", 0.02}, {"LPOMass", 6.3}, {"RPOMass", 6.4}};
constexpr int kAllQuantities = 23;

class Verification : public Behaviour {
public:
    explicit Verification(State& s) : Behaviour(s) {
        // Switching on during a test, or while one is waiting to begin, changes nothing; switching
        // off when idle does nothing either.
        memory.OnWrite(kEnable, [this](double on, int) { return on ? Start() : Abort(kAbortedByUser), true; });
        // Reads as on from the request until the test ends, the wait before its beginning
        // included.
        memory.Live(kEnable, [this] { return m_runs || m_beginsIn; });
        Show("w33001_AlgorithmState", "byCurrentAlgorithmState", [this] { return AlgorithmState(); });
        Show("w33002_AbortCode", "byAbortCode", [this] { return m_abortCode; });
        Show("w33003_StateAtAbort", "byAlgorithmStateAtAbort", [this] { return m_lastState; });
        Show("w33004_StiffnessOutOfLimitsLPO", "byLPOStiffnessOutOfLimits", [this] { return m_isOut[0]; });
        Show("w33005_StiffnessOutOfLimitsRPO", "byRPOStiffnessOutOfLimits", [this] { return m_isOut[1]; });
        Show("w33017_ZURValidationCounter", "wValidationCounter", [this] { return m_counter; });
        // From 1 at the start to 99 just before the end: half-way it is 1 + 49 = 50. When no test
        // runs it is 0, so 100 is never shown.
        Show("w33020_AlgorithmProgress", "byAlgorithmProgress", [this] { return m_runs ? 1 + int(99 * m_share) : 0; });
        ShowData();

        // A power failure ends the test without an abort code. The counter, the drift found and
        // the limit flags stay from the last whole test.
        OnPowerUp([this] {
            m_runs = false;
            m_beginsIn.reset();
            m_abortCode = 0;
            m_lastState = m_counter ? kCompleted : 0;  // of its last whole test
        });
        OnOrder(
            "verification",
            "duration SECONDS | begins SECONDS | drift PERCENT | abort CODE: of the stiffness test, which shows only "
            "so long after its start; abort 0 ends that",
            [this](std::istream& words) {
                std::string what;
                double value = 0;
                if (!(words >> what >> value)) return false;
                // Must be above 0, since Pass divides by it.
                if (what == "duration" && value > 0) return m_duration = value, true;
                if (what == "begins" && value >= 0) return m_delay = value, true;
                if (what == "drift") return m_drift = value / 100, true;
                // The assignment stands behind the comparison, so an unknown word sets nothing and
                // the order is refused.
                return what == "abort" && (m_abortWith = int(value), true);
            });
        OnOrder("fluid", "water | air: the sensor is full of it, at rest and at 20 degC", [this](std::istream& words) {
            std::string fluid;
            words >> fluid;
            if (fluid != "water" && fluid != "air") return false;
            Fill(fluid == "water" ? 0.998207 : 0.0012046);
            return true;
        });
    }

    void Pass(double seconds) override {
        if (m_beginsIn && (*m_beginsIn -= seconds) <= 0) Begin();
        if (m_runs) m_share += seconds / m_duration;
        if (m_abortWith && m_share >= 0.5) Abort(m_abortWith);
        // Comes after the abort, which clears m_runs: a test can't be aborted and completed in the
        // same step.
        if (m_runs && m_share >= 1) Complete();
        // The register chooses which of the two alarms a running test raises; the other one is
        // off, and without a test both are.
        const bool inFault = memory.Whole("w43093_OutputStateDuringFCFV") != 0;
        alarms.Set(Alarm::A(32), m_runs && inFault);
        alarms.Set(Alarm::A(131), m_runs && !inFault);
    }

private:
    // Counts from 1 to 14 during a test: 8 at half-way, and at most 1 + int(13.86) = 14. The cap
    // at 0.99 keeps it from reaching 15, which means completed.
    int AlgorithmState() const { return m_runs ? 1 + int(kLastState * std::min(m_share, 0.99)) : 0; }
    void Start() {
        if (m_runs || m_beginsIn) return;
        m_beginsIn = m_delay;
        // Without a delay the test begins within the write itself, so the next read already shows
        // it.
        if (!m_delay) Begin();
    }
    void Begin() {
        m_beginsIn.reset();
        m_runs = true;
        m_share = m_abortCode = 0;
        m_lastState = kInProgress;
    }
    void Abort(int code) {
        // Also calls off a test that hasn't begun. That leaves no abort code, as nothing was
        // running.
        m_beginsIn.reset();
        if (!m_runs) return;
        // Has to be taken before m_runs is cleared, since AlgorithmState gives 0 once nothing
        // runs.
        m_lastState = AlgorithmState();
        m_abortCode = code;
        m_runs = false;
    }
    /// The outlet drifts half as much as the inlet.
    void Complete() {
        m_runs = false;
        m_lastState = kCompleted;
        ++m_counter;
        for (int side : {0, 1}) {
            // A fraction, not per cent: after "drift 4" the inlet gets 0.04 and the outlet 0.02,
            // with up to 0.002 either way if values move.
            m_shift[side] = m_drift / (1 + side) + (state.settings.moving ? 0.002 * std::sin(state.seconds + side) : 0);
            // Judged once, at the end of the test, and in both directions. A limit changed later
            // counts from the next test on.
            m_isOut[side] = std::abs(m_shift[side]) > memory.Number("sfp43147_StiffnessLimitSetpoint");
        }
    }

    double Data(int set, int quantity) const {
        // Quantity 7 of set 2 reads 7.2.
        if (quantity >= std::ssize(kQuantities)) return quantity + set / 10.0;  // just so that they can be told apart
        const double factory = kQuantities[quantity].factory;
        // Only the first two quantities, the stiffnesses, have a shift; the others would reach
        // past the end of m_shift. A shift of 0.04 turns 2.4e6 into 2.496e6.
        if (set == CurrentMean) return factory * (1 + (quantity < 2 ? m_shift[quantity] : 0));
        // The last case is the deviation, 0.0005 of the factory value for set 1. Set numbers
        // beyond the enum end up here too.
        return factory * (set == FactoryAir ? 1.001 : set == FactoryWater ? 0.999 : set * 0.0005);
    }
    void ShowData() {
        // Floats two registers apart, from 33101 to 33145. One register selects the data set for
        // all of them, and it is asked at each read.
        for (int q = 0; q < kAllQuantities; ++q)
            memory.Live("sfp" + std::to_string(33101 + 2 * q),
                        [=, this] { return Data(memory.Whole("w43100_ZURVerificationDataSetIndex"), q); });
        for (int q = 0; q < std::ssize(kQuantities); ++q) {
            const std::string name = kQuantities[q].name;
            // In the order of DataSet, which indexes this array below.
            const std::string fields[] = {"sfpCurrent" + name + "Mean", "sfpCurrent" + name + "StdDev",
                                          "sfp" + name + "FactoryCalAirMean", "sfp" + name + "FactoryCalWaterMean"};
            for (int set = CurrentMean; set <= FactoryWater; ++set)
                memory.Live(fields[set], [=, this] { return Data(set, q); });
        }
    }
    // Register and field share one function, so both protocols tell the same.
    void Show(std::string_view reg, std::string_view field, const std::function<double()>& value) {
        memory.Live(reg, value);
        memory.Live(field, value);
    }

    // Takes the place of what the variables were defined as before, so these four no longer move
    // or feel the gas.
    void Fill(double density) {
        const auto measured = [=, this] {
            // Except on an Ostra, a density below the cutoff reads as 0, which is what air with
            // its 0.0012 gives under a higher cutoff. The cutoff is read each time, so changing it
            // takes effect at once.
            return !state.model.ostra && density < memory.Number("sfp40149_LowDensityCutoff") ? 0 : density;
        };
        variables.Define(Variable::Density, Quantity::Density, measured);
        variables.Define(Variable::Temperature, Quantity::Temperature, [] { return 20.0; });
        variables.Define(Variable::MassFlow, Quantity::MassFlow, [] { return 0.0; });
        variables.Define(Variable::VolumeFlow, Quantity::VolumeFlow, [] { return 0.0; });
    }

    static constexpr std::string_view kEnable = "w43000_EnableZURVerification";
    double m_duration = 40, m_drift = 0, m_delay = 0;
    std::optional<double> m_beginsIn;
    int m_abortWith = 0;
    bool m_runs = false;
    double m_share = 0;  // of the duration
    int m_abortCode = 0, m_lastState = 0, m_counter = 0;
    double m_shift[2] = {};  // of the stiffness at the last test, inlet and outlet
    bool m_isOut[2] = {};
};
const Offer<Verification> offered;
}  // namespace
}  // namespace simulated
