// Alarms as both protocols show them: the bytes of command 48, the status words, and the alarm table.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
using Alarm::A;
// The values index the list in Holds, so both must keep the same order.
enum Models { All, Tarn, Sorn, Pike, EarlierPike, EnhancedCore };
// kNone is no number of a byte or a word, so a row that has it never matches there.
constexpr int kNone = -1, kEvent = Alarm::DiscreteEvent1, kOutput = Alarm::DiscreteOutput1,
              kInput = Alarm::DiscreteInput1;

/// The first row of a code that holds for the model counts.
constexpr struct Bit {
    // Rows for certain models must stand before the general row of their code. Alarm 129 shows
    // why: earlier Pikes use bit 0x20 of byte 16 for their third event, so their own row, with no
    // place at all, keeps the general row from setting that bit for the alarm.
    int code;
    int byte, byteMask;  // of command 48
    int word = kNone, wordMask = 0;
    Models models = All;
} kBits[] = {
    {A(27), 3, 0x08, kNone, 0, Tarn},
    {A(129), 3, 0x10, kNone, 0, Tarn},
    {A(103), 1, 0x02, kNone, 0, Sorn},
    {A(110), 3, 0x08, kNone, 0, Sorn},
    {A(111), 3, 0x10, kNone, 0, Sorn},
    {A(1), 0, 0x01, 420, 0x0100},
    {A(2), 0, 0x02, 420, 0x0200},
    {A(3), 0, 0x04, 419, 0x0008},
    {A(4), 0, 0x08, 420, 0x0800},
    {A(5), 0, 0x10, 420, 0x1000},
    {A(6), 0, 0x40, 420, 0x4000},
    {A(8), 1, 0x10, 420, 0x0010},
    {A(9), 3, 0x04, 421, 0x0004},
    {A(10), 2, 0x01, 421, 0x0100},
    {A(11), 2, 0x02, 421, 0x0200},
    {A(12), 2, 0x04, 421, 0x0400},
    {A(13), 2, 0x08, 421, 0x0800},
    {A(14), 2, 0x10, 421, 0x1000},
    {A(16), 5, 0x04, 422, 0x0004},
    {A(17), 5, 0x08, 422, 0x0008},
    {A(18), 4, 0x04, 422, 0x0400},
    {A(19), 4, 0x08, 422, 0x0800},
    {A(20), 4, 0x02, 422, 0x0200},
    {A(21), 4, 0x10, 422, 0x1000},
    {A(22), 4, 0x20, 422, 0x2000},
    {A(23), 4, 0x40, 422, 0x4000},
    {A(24), 4, 0x80, 422, 0x8000},
    {A(25), 15, 0x01, 423, 0x0001},
    {A(26), 3, 0x80, 421, 0x0080},
    {A(27), 4, 0x01, 424, 0x0040},
    {A(28), 3, 0x10, 421, 0x0008},
    {A(29), kNone, 0, 420, 0x0040},
    {A(30), kNone, 0, 424, 0x8000},
    {A(31), kNone, 0, 433, 0x0004},
    {A(32), kNone, 0, 433, 0x0010},
    {A(33), kNone, 0, 433, 0x0008},
    {A(100), 1, 0x01, 420, 0x0001},
    {A(101), 1, 0x04, 420, 0x0004},
    {A(102), 1, 0x20, 420, 0x0020},
    {A(103), 2, 0x20, 421, 0x2000},
    {A(104), 2, 0x40, 421, 0x4000},
    {A(105), 2, 0x80, 421, 0x8000},
    {A(106), 3, 0x01, 421, 0x0001},
    {A(107), 3, 0x02, 421, 0x0002},
    {A(108), 3, 0x40, 421, 0x0040},
    {A(109), 3, 0x20, 421, 0x0020},
    {A(110), 0, 0x20, 420, 0x2000},
    {A(111), 15, 0x04, 423, 0x0004},
    {A(112), 15, 0x02, 423, 0x0002},
    {A(113), 1, 0x02, 420, 0x0002},
    {A(114), 1, 0x08, 420, 0x0008},
    {A(115), 1, 0x80, 420, 0x0080},
    {A(116), 5, 0x01, 422, 0x0001},
    {A(117), 5, 0x02, 422, 0x0002},
    {A(118), 14, 0x01, 424, 0x0004},
    {A(119), 14, 0x02, 424, 0x0008},
    {A(120), kNone, 0, 422, 0x0040},
    {A(121), kNone, 0, 422, 0x0100},
    {A(122), 16, 0x01, 424, 0x0010},
    {A(124), kNone, 0, 424, 0x0080},
    {A(125), 17, 0x02, 424, 0x0100, Pike},
    {A(126), 17, 0x10, 424, 0x0800, Pike},
    {A(127), kNone, 0, 422, 0x0020, Pike},
    {Alarm::Batching, 17, 0x04, kNone, 0, Pike},
    {Alarm::BatchEndWarning, 17, 0x08, kNone, 0, Pike},
    {Alarm::BatchPump, 17, 0x20, kNone, 0, Pike},
    {Alarm::PrimaryValve, 17, 0x40, kNone, 0, Pike},
    {Alarm::SecondaryValve, 17, 0x80, kNone, 0, Pike},
    {A(129), kNone, 0, kNone, 0, EarlierPike},
    {A(129), 16, 0x20, kNone, 0},
    {A(130), 18, 0x02, 421, 0x0010},
    {A(131), kNone, 0, 433, 0x0020},
    {A(132), kNone, 0, 419, 0x0400},
    {A(133), kNone, 0, 433, 0x0040},
    {kInput, 15, 0x08, 424, 0x0001},
    {kInput + 1, 16, 0x04, 424, 0x0002},
    {kOutput, 15, 0x10, 423, 0x0010},
    {kOutput + 1, 15, 0x20, 423, 0x0020},
    {kOutput + 2, 16, 0x02, 423, 0x0100},
    {kEvent, 16, 0x08, kNone, 0, EarlierPike},
    {kEvent + 1, 16, 0x10, kNone, 0, EarlierPike},
    {kEvent + 2, 16, 0x20, kNone, 0, EarlierPike},
    {kEvent + 3, 16, 0x40, kNone, 0, EarlierPike},
    {kEvent + 4, 16, 0x80, kNone, 0, EarlierPike},
    {kEvent, 19, 0x01, 424, 0x0100, EnhancedCore},
    {kEvent + 1, 19, 0x02, 424, 0x0200, EnhancedCore},
    {kEvent + 2, 19, 0x04, 424, 0x0400, EnhancedCore},
    {kEvent + 3, 19, 0x08, 424, 0x0800, EnhancedCore},
    {kEvent + 4, 19, 0x10, 424, 0x1000, EnhancedCore},
    {kEvent, 19, 0x01, kNone, 0},
    {kEvent + 1, 19, 0x02, kNone, 0},
    {kEvent + 2, 19, 0x04, kNone, 0},
    {kEvent + 3, 19, 0x08, kNone, 0},
    {kEvent + 4, 19, 0x10, kNone, 0},
};
/// Each is an input register of that number, and has a register that takes its place in fixed status mode.
constexpr struct {
    // No row of kBits names word 434, so outside fixed status mode it reads 0.
    int word, fixed;
} kWords[] = {{419, 40647}, {420, 40648}, {421, 40649}, {422, 40650},
              {423, 40651}, {424, 40652}, {433, 40621}, {434, 40622}};
/// The inputs of Tarn and Ulme are the bits of their first status bytes, the lowest first.
constexpr std::string_view kTarnInputs[][8] = {
    {"EepromError", "RamError", "SensorFailure", "TemperatureOverrange", "InputOverrange", "FrequencySaturated",
     "NotConfigured", ""},
    {"Milliamp1Saturated", "Milliamp2Saturated", "Milliamp1Fixed", "Milliamp2Fixed", "DensityOverrange",
     "DriveOverrange", "ErrorCleared", "PressureInputError"},
    {"CalibrationFailure", "ZeroTooLow", "ZeroTooHigh", "ZeroTooNoisy", "TransmitterFailure", "DataLossPossible",
     "CalibrationInProgress", "SlugFlow"},
    {"BurstMode", "", "Initializing", "SecurityBreach", "DisplayReadbackError", "", "", ""},
};

// Keeps no status of its own. The registers are bound to functions that work out their value from
// the active alarms at each read, so there is nothing to update when an alarm changes. These
// functions hold this object's address, so it must outlive their use.
class Status : public Behaviour {
public:
    explicit Status(State& s) : Behaviour(s) {
        // try_emplace keeps the row that came first. On a Sorn, alarm 103 therefore stays at byte
        // 1, mask 0x02, and the later row with byte 2, mask 0x20 is ignored.
        for (const Bit& bit : kBits)
            if (Holds(bit.models)) m_bits.try_emplace(bit.code, bit);
        // The names have two digits: byStatus09 is followed by byStatus10.
        for (int byte = 0; byte <= 24; ++byte)
            memory.Live((byte < 10 ? "byStatus0" : "byStatus") + std::to_string(byte),
                        [=, this] { return Byte(byte); });
        // The element is captured by reference, which holds because kWords is static. A copy in
        // the loop variable would be gone by the time of the read.
        for (const auto& w : kWords) {
            const std::string name = "wbf30" + std::to_string(w.word);
            memory.Live(name, [this, &w] { return Word(w.word); });
            memory.Join({{"wStatusWord" + std::to_string(w.word), name}});
        }
        memory.Live("wbf30001_TransmitterStatus1", [this] { return OstraWord(); });
        memory.Live("wbf40001", [this] { return OstraWord(); });  // where the page for raw registers begins
        // Tarn and Ulme get DisplayReadbackError from their status bytes instead, so the name is
        // bound only once.
        if (Holds(Tarn))
            ShowTarnInputs();
        else
            for (const auto& [name, alarm] :
                 {std::pair("DisplayReadbackError", 129), {"PpiMemoryError", 134}, {"PpiCommunicationError", 135}})
                memory.Live(std::string("b1xxxx_") + name, [this, code = A(alarm)] { return alarms.IsActive(code); });
        memory.Live("w4xxxx_ClearPowerReset", [] { return 0; });
        // Only 0 is accepted, and it ends the alarm; the result false refuses any other value.
        memory.OnWrite("w4xxxx_ClearPowerReset", [this](double value, int) {
            if (value == 0) alarms.Tell(Alarm::PowerReset, false);
            return value == 0;
        });

        // Adds 1 for active and 2 for not acknowledged: 3 is a new alarm, 1 an acknowledged one
        // that is still active, and 2 one that ended without being acknowledged.
        memory.LiveEach(kAlarmStatus,
                        [this](int code) { return alarms.IsActive(code) + 2 * !alarms.IsAcknowledged(code); });
        memory.Join({{"byAlarmNumberCode=* byAlarmStatus", kAlarmStatus}});
        // Writing 0 acknowledges the alarm with the index's code and doesn't end it. Other values
        // are refused.
        memory.OnWrite(kAlarmStatus, [this](double value, int code) {
            if (value == 0) alarms.Acknowledge(code);
            return value == 0;
        });
        // Refuses the codes that the order "nolog" has collected.
        memory.OnWrite("wnc41237_AlarmIndexCode",
                       [this](double code, int) { return !m_withoutPlace.contains(int(code)); });
        // The comma makes 0 the command's result once the alarm is acknowledged.
        OnCommand(HartSet::C177_AcknowledgeAlarm,
                  [this](const Fields& f) { return alarms.Acknowledge(f.Whole("byAlarmNumber")), 0; });

        OnOrder("alarm", "CODE: raises an alarm, as A105 or by its code, 45",
                [this](std::istream& words) { return Tell(words, true); });
        OnOrder("clear", "CODE: ends this alarm", [this](std::istream& words) { return Tell(words, false); });
        OnOrder("nolog", "CODE: the alarm log has no place for this alarm, and refuses its code",
                [this](std::istream& words) {
                    int code = 0;
                    // Fails if the word is no number, and also if the code was already entered.
                    return words >> code && m_withoutPlace.insert(code).second;
                });
    }
    // These two alarms take their state from their registers at each pass.
    void Pass(double) override {
        alarms.Set(Alarm::BurstMode, memory.Whole("b00083_EnableHARTBurstMode"));
        alarms.Set(Alarm::SimulationMode, memory.Whole("b00255_EnableSimulationMode"));
    }

private:
    bool Holds(Models models) const {
        const int type = state.model.type;
        const bool pike = type == DeviceType::Pike;
        // In the order of Models. An earlier Pike holds for both Pike and EarlierPike, so the
        // order of the rows in kBits decides between them. modelOf may give null for a type, hence
        // the test before its use.
        const bool holds[] = {true,
                              type == DeviceType::Tarn || type == DeviceType::Ulme,
                              type == DeviceType::Sorn,
                              pike,
                              pike && !state.model.later,
                              modelOf(type) && modelOf(type)->enhancedCore};
        return holds[models];
    }
    void ShowTarnInputs() {
        // Reads the finished byte, so that an input can't disagree with it, in fixed status mode
        // either. DisplayReadbackError is bit 4 of byte 3, which is mask 0x10, the place that
        // kBits gives alarm 129 on these models. Empty names are bits without an input.
        for (int byte = 0; byte < 4; ++byte)
            for (int bit = 0; bit < 8; ++bit)
                if (const std::string name(kTarnInputs[byte][bit]); !name.empty())
                    memory.Live("b1xxxx_" + name,
                                [=, this] { return memory.Whole("byStatus0" + std::to_string(byte)) >> bit & 1; });
        // Alarm 7 has no row in kBits and so no bit in a status byte; the input asks for the alarm
        // itself.
        memory.Live("b1xxxx_RealTimeInterruptFailure", [this] { return alarms.IsActive(A(7)); });
    }
    bool IsFixed() const { return memory.Whole("b00077_EnableFixedStatusMode"); }
    int Word(int number) const {
        // In fixed status mode the word is what its register holds, whatever alarms are active.
        for (const auto& w : kWords)
            if (w.word == number && IsFixed()) return memory.Whole("wbf" + std::to_string(w.fixed));
        int word = 0;
        for (const auto& [code, bit] : m_bits)
            if (bit.word == number && alarms.IsActive(code)) word |= bit.wordMask;
        return word;
    }
    // In fixed status mode the bits come from the fixed words, so that both protocols agree:
    // 0x8000 in wbf40649, which stands for word 421, sets bit 0x80 of byte 2 for alarm 105. An
    // alarm without a word has the mask 0 and reads as clear then.
    int Byte(int number) const {
        const bool fixed = IsFixed();
        int byte = 0;
        for (const auto& [code, bit] : m_bits)
            if (bit.byte == number && (fixed ? Word(bit.word) & bit.wordMask : alarms.IsActive(code)))
                byte |= bit.byteMask;
        // The three outputs take 0x20, 0x40 and 0x80, above the five events at 0x01 to 0x10. They
        // follow the alarms even in fixed status mode.
        if (number == 19 && state.model.later)  // they tell their discrete outputs here too
            for (int i = 0; i < 3; ++i) byte |= alarms.IsActive(kOutput + i) ? 0x20 << i : 0;
        return byte;
    }
    int OstraWord() const {
        constexpr int kPowerReset = 0x8000, kFault = 1;  // the second is assumed
        int word = alarms.IsActive(Alarm::PowerReset) ? kPowerReset : 0;
        // One active alarm with a code below that of A100 is enough for the fault bit; with a
        // power reset the word is then 0x8001.
        for (int code = 1; code < A(100); ++code)
            if (alarms.IsActive(code)) word |= kFault;
        return word;
    }
    // Takes "A105" as the alarm's number, which A() turns into a code, and a bare "45" as the code
    // itself. The result false refuses the order.
    bool Tell(std::istream& words, bool active) {
        const bool named = (words >> std::ws).peek() == 'A';
        int number = 0;
        words.ignore(named) >> number;
        // There are no alarms A34 to A99. A wrong number makes the code 0, and so does a word that
        // can't be read, which leaves number at 0; the check below refuses both.
        const bool isNumber = (number >= 1 && number <= 33) || (number >= 100 && number <= 135);
        const int code = named ? isNumber * A(number) : number;
        // Codes beyond A135, such as those of events and outputs, need a row in kBits. The whole
        // table is searched, so a code that only other models show is accepted too.
        if (code < 1 || (code > A(135) && !std::ranges::count(kBits, code, &Bit::code))) return false;
        alarms.Tell(code, active);
        return true;
    }

    static constexpr const char* kAlarmStatus = "wnc41239_AlarmStatusCode";
    // Chosen once, in the constructor, for the model of that moment.
    std::map<int, Bit> m_bits;  // by code
    std::set<int> m_withoutPlace;
};
// Status can't be named outside this unnamed namespace, so this object is what offers it to the
// simulator.
const Offer<Status> offered;
}  // namespace
}  // namespace simulated
