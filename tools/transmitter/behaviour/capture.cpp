// The data capture: six triggers, each with its set-up, 32 slots and a buffer. Register 42800 chooses the one shown.
#include "tools/transmitter/behaviour/behaviour.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <utility>

namespace simulated {
namespace {
using namespace Variable;
// Samples variables for each trigger at its own rate into a rolling window, and keeps that window
// once the trigger has fired and enough further samples have followed. Pass hands the waiting
// triggers to Watch, which calls TakeSample for the times that are due. The registers act on the
// trigger that Shown finds at the moment of access, so the index has to be written first. A
// changed setting goes through Erase to Arm, where the triggers compete for one memory of 100,000
// bytes.
constexpr int kTriggers = 6, kFirstOfUser = 3, kSlots = 32, kMemoryBytes = 100'000;
constexpr double kPowerUp = 1'268'308'800;  // 2010-03-11 12:00 UTC

enum Status { NoMemory, Awaiting, Complete, CompleteAndAwaiting, TakingData };
// As assumed in data/client/codes.txt
enum EventKind { Above, Below, AlarmActive, AnyFault = 4, PowerReset, AtOnce, Never, AfterSeconds, Calibration };
enum Operator { OnlyA, AAndB, AOrB };

struct Trigger {
    struct Event {
        // Codes are doubles too, so that one kind of pointer to member serves for each setting;
        // Holds cuts them to int.
        double kind = Never, variable = MassFlow, limit = 0, value = 0;
    };
    Event a = {}, b = {};
    double joined = OnlyA, once = 1, rate = 100 /* in 10 ms */, count = 60, percentAfter = 50;
    std::vector<int> slots = {};

    using Sample = std::array<double, kSlots>;
    Status status = Awaiting;
    std::deque<Sample> taking = {}, buffer = {};
    double armedAt = 0, nextAt = 0, started = 0;
    int missing = 0;  // samples after the trigger
    // Four bytes for each filled slot of each sample: 60 samples of 2 slots need 480. With no slot
    // filled it is 0, and Pass then leaves the trigger alone.
    int Bytes() const { return int(count) * 4 * int(kSlots - std::ranges::count(slots, None)); }
};

class Capture : public Behaviour {
public:
    explicit Capture(State& s) : Behaviour(s) {
        m_triggers[0] = {.a = {Above, DriveGain, 80}, .slots = {MassFlow, Density}, .status = Complete};
        m_triggers[1] = {.a = {AnyFault}, .slots = {MassFlow, Density, Temperature, DriveGain}};
        m_triggers[2] = {.a = {Calibration}, .slots = {LiveZero, TubeFrequency}};
        for (Trigger& t : m_triggers) t.slots.resize(kSlots, None);
        for (int i = 0; i < 60; ++i)  // a slug of gas passes
            m_triggers[0].buffer.push_back({250 - 0.25 * i - 60 * Bump(i), 0.998 - 0.0001 * i - 0.2 * Bump(i)});
        m_triggers[0].started = kPowerUp - 3600;

        memory.OnWrite(kIndex, [](double index, int) { return index < kTriggers; });
        memory.Live(kStatus, [this] { return Shown().status; });
        // Takes nothing but 1, Awaiting. Arm leaves the buffer as it is, so the last capture can
        // be read until the next is complete.
        memory.OnWrite(kStatus, [this](double code, int) { return int(code) == Awaiting && (Arm(Shown()), true); });
        OfferSetUp();
        OfferBuffer();
    }
    void Pass(double) override {
        for (Trigger& t : m_triggers)
            if (t.status != NoMemory && t.status != Complete && t.Bytes()) Watch(t);
    }

private:
    static double Bump(int sample) { return std::exp(-(sample - 30) * (sample - 30) / 50.0); }
    Trigger& Shown() { return m_triggers[std::size_t(memory.Whole(kIndex)) % kTriggers]; }

    void OfferSetUp() {
        using Event = Trigger::Event;
        const auto part = [this](std::string_view name, double Trigger::*field, double least, double most) {
            Setting(
                name, [=, this]() -> double& { return Shown().*field; }, least, most);
        };
        part("wnc42804_TriggerOperatorCode", &Trigger::joined, OnlyA, AOrB);
        part("w42802_TriggerOnceCode", &Trigger::once, 0, 1);
        // At least 1: Watch goes on by a hundredth of it, and with a step of 0 its loop would
        // stand still.
        part("w42806_StorageRate", &Trigger::rate, 1, 65535);
        part("w42807_NumSamplesInBuffer", &Trigger::count, 0, 65535);
        part("w42810_PercentAfterTrigger", &Trigger::percentAfter, 0, 100);
        const auto both = [this](std::string_view a, std::string_view b, double Event::*field) {
            Setting(
                a, [=, this]() -> double& { return Shown().a.*field; }, -INFINITY, INFINITY);
            Setting(
                b, [=, this]() -> double& { return Shown().b.*field; }, -INFINITY, INFINITY);
        };
        both("wnc42803_TriggerEventCode_A", "wnc42805_TriggerEventCode_B", &Event::kind);
        both("wnc42808_TriggerPVCode_A", "wnc42809_TriggerPVCode_B", &Event::variable);
        both("sfp42811_TriggerPVValue_A", "sfp42813_TriggerPVValue_B", &Event::limit);
        both("dw42815_TriggerValue_A", "dw42817_TriggerValue_B", &Event::value);

        constexpr std::string_view kSlot = "w42832_TriggerStorageTypeValue";
        memory.OnWrite("w42831_TriggerStorageTypeIndex", [](double slot, int) { return slot < kSlots; });
        memory.OnWrite(kSlot, [this](double, int) { return IsOfUser(); });
        memory.Convert(
            kSlot, [this](int slot) { return BytesOf(std::uint32_t(Shown().slots[std::size_t(slot) % kSlots]), 2); },
            [this](int slot, ByteView code) {
                // Stored before Erase, because Arm works out the bytes from the new slots.
                Shown().slots[std::size_t(slot) % kSlots] = int(WholeOf(code));
                Erase(Shown());
            });
    }
    void Setting(std::string_view name, std::function<double&()> place, double least, double most) {
        const bool isFloat = FormOf(name) == Form::Float;
        // The first three triggers refuse a change. NaN fails both comparisons, so it is refused
        // even where the bounds are infinite.
        memory.OnWrite(name, [=, this](double value, int) { return IsOfUser() && value >= least && value <= most; });
        memory.Convert(
            name, [=](int) { return isFloat ? BytesOfFloat(place()) : BytesOf(std::uint32_t(place()), 4); },
            [=, this](int, ByteView bytes) {
                place() = isFloat ? FloatOf(bytes) : WholeOf(bytes);
                Erase(Shown());
            });
    }
    bool IsOfUser() const { return memory.Whole(kIndex) >= kFirstOfUser; }

    void OfferBuffer() {
        memory.Live("dw32825_TriggerBufferMemoryTotal", [] { return kMemoryBytes; });
        memory.Live("dw32827_TriggerBufferMemoryFree", [this] { return FreeBytes(); });
        memory.Live("dw42821_TriggerDataStorageStarted", [this] { return Shown().started; });
        for (std::size_t slot = 0; slot < kSlots; ++slot)
            memory.Live("sfp" + std::to_string(32843 + 2 * slot), [=, this] {
                const auto sample = std::size_t(memory.Whole("w42834_TriggerBufferSampleIndex"));
                // Past the end of the buffer, or while it is empty, a slot reads 0.
                return sample < Shown().buffer.size() ? Shown().buffer[sample][slot] : 0;
            });
    }
    int FreeBytes() const {
        int free = kMemoryBytes;
        for (const Trigger& t : m_triggers) free -= t.status == NoMemory ? 0 : t.Bytes();
        return free;
    }

    void Erase(Trigger& t) {
        t.buffer.clear();
        t.started = 0;
        Arm(t);
    }
    void Arm(Trigger& t) {
        // Gives up its own share first, or FreeBytes would count it against itself. With 600
        // samples of 32 slots it needs 76,800 bytes: next to the 1,920 of the first three triggers
        // that fits, but not if its own were subtracted as well.
        t.status = NoMemory;
        if (t.Bytes() <= FreeBytes()) t.status = Awaiting;
        t.taking.clear();
        t.armedAt = t.nextAt = state.seconds;
    }
    /// Catches up with the clock. The process is a function of it, so each sample is taken at its own time.
    void Watch(Trigger& t) {
        const double now = state.seconds, step = t.rate / 100;
        // While the trigger waits, a long leap is cut to its last step, or to 0.2 s if that is
        // longer: at a rate of 100, a leap of 60 s takes one or two samples, not 60. Once it has
        // fired, no sample is skipped.
        if (t.status != TakingData) t.nextAt = std::max(t.nextAt, now - std::max(step, 0.2));  // a leap is cheap
        for (; t.nextAt <= now && t.status != Complete; t.nextAt += step) {
            // The variables and the AfterSeconds event go by this clock, so it is set to each
            // sample's time and restored after the loop.
            state.seconds = t.nextAt;
            TakeSample(t);
        }
        state.seconds = now;
    }
    void TakeSample(Trigger& t) {
        Trigger::Sample& sample = t.taking.emplace_back();
        for (std::size_t i = 0; i < kSlots; ++i) sample[i] = t.slots[i] == None ? 0 : variables.Value(t.slots[i]);
        if (double(t.taking.size()) > t.count) t.taking.pop_front();
        if (t.status != TakingData && HasFired(t)) {
            t.status = TakingData;
            // With 60 samples and 50 percent this is 30. The sample that fired counts as the first
            // of them, since the check below already takes one off.
            t.missing = int(t.count * t.percentAfter / 100);
        }
        // A trigger that fires early goes on past its missing samples until the window is full.
        if (t.status != TakingData || --t.missing > 0 || double(t.taking.size()) < t.count) return;
        t.buffer = std::exchange(t.taking, {});
        t.started = std::floor(kPowerUp + state.seconds - (t.count - 1) * t.rate / 100);
        // If the trigger is to fire again, AfterSeconds counts anew from here.
        t.armedAt = state.seconds;
        t.status = t.once != 0 ? Complete : CompleteAndAwaiting;
    }
    bool HasFired(const Trigger& t) const {
        const bool a = Holds(t.a, t), b = Holds(t.b, t);
        return int(t.joined) == AAndB ? a && b : int(t.joined) == AOrB ? a || b : a;
    }
    bool Holds(const Trigger::Event& e, const Trigger& t) const {
        switch (int(e.kind)) {
            case Above:
                return variables.Value(int(e.variable)) > e.limit;
            case Below:
                return variables.Value(int(e.variable)) < e.limit;
            case AlarmActive:
                // The bound comes first: a 32-bit register can hold more than an int, and the cast
                // would then be undefined.
                return e.value < 1000 && alarms.IsActive(Alarm::A(int(e.value)));
            case AnyFault:
                for (int code = 1; code < Alarm::A(100); ++code)
                    if (alarms.IsActive(code)) return true;
                return false;
            case PowerReset:
                return alarms.IsActive(Alarm::PowerReset);
            case Calibration:
                return alarms.IsActive(Alarm::CalibrationInProgress);
            case AfterSeconds:
                return state.seconds - t.armedAt >= e.value;
            default:
                // Never ends here as false, and so do unlisted kinds such as 3.
                return int(e.kind) == AtOnce;
        }
    }

    static constexpr std::string_view kIndex = "w42800_TriggerIndex", kStatus = "w42801_TriggerStatusCode";
    std::array<Trigger, kTriggers> m_triggers;
};
const Offer<Capture> offered;
}  // namespace
}  // namespace simulated
