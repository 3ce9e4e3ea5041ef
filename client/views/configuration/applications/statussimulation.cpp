// The tab "Status Simulation": the alarms that the transmitter reports while its status is fixed.
#include "client/views/configuration/applications/statussimulation.h"
#include "client/device/alarms/alarmtable.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace StatusSimulationDialog;
using enum Alarm;
const ClientText IDS_CONFIG_STATUS_SIMULATION(10094, L"Configuration - Status Simulation");

// The order decides the layout: the first half fills the left column, the second half the right
// one. The 26 entries make 13 rows. With 27 the half would still be 13 and the last alarm would be
// in no row, so alarms are added in twos, along with another Pair in the layout.
constexpr struct {
    int box;
    Alarm alarm;
    const wchar_t* caption;
} kAlarms[] = {
    {2470, A001, L"A001: EEPROM Checksum Error"},
    {2471, A002, L"A002: RAM Failure"},
    {2472, A003, L"A003: Sensor Failure"},
    {2473, A004, L"A004: Temperature Sensor Failure"},
    {2474, A005, L"A005: Input Overrange"},
    {2475, A006, L"A006: Not Configured"},
    {2476, A008, L"A008: Density Overrange"},
    {2477, A009, L"A009: Transmitter Initializing/Warming Up"},
    {2478, A010, L"A010: Calibration Failure"},
    {2479, A011, L"A011: Zero Too Low"},
    {2480, A012, L"A012: Zero Too High"},
    {2481, A013, L"A013: Zero Too Noisy"},
    {2483, A014, L"A014: Transmitter Failed"},
    {2482, A016, L"A016: Line RTD Temperature Out-of-Range"},
    {2485, A017, L"A017: Meter RTD Temperature Out-of-Range"},
    {2484, A020, L"A020: Calibration Factors Unentered (Flow Cal)"},
    {2486, A021, L"A021: Incorrect Sensor Type (K1)"},
    {2487, A029, L"A029: PIC/Daughterboard Communication Failure"},
    {2488, A030, L"A030: Incorrect Board Type"},
    {2489, A031, L"A031: Low Power"},
    {2490, A032, L"A032: Meter Verification/Outputs In Fault"},
    {2491, A033, L"A033 - Sensor OK/Tubes Stopped by Process"},
    {2492, A102, L"A102 - Drive Overrange/Partially Full Tube"},
    {2493, A104, L"A104: Calibration-in-Progress"},
    {2494, A105, L"A105: Slug Flow"},
    {2495, A131, L"A131: Meter Verification/Outputs at Last Value"},
};
// Ties each hidden edit to the number of the status word it holds, by which the alarms' places are
// matched.
constexpr struct {
    int edit, word;
} kWords[] = {{Word419, 419}, {Word420, 420}, {Word421, 421}, {Word422, 422}, {Word424, 424}, {Word433, 433}};

// Pair(0) puts A001 on the left and, 13 entries further on, A016 on the right.
constexpr Line Pair(std::size_t row) {
    const auto &left = kAlarms[row], &right = kAlarms[row + std::size(kAlarms) / 2];
    return Row(check(left.box, left.caption), check(right.box, right.caption));
}
// clang-format off
constexpr Line kLines[] = {
    Row(check(EnableFixedStatus, L"Enable Fixed Status")),
    Box(2512, L"Status Bits"),
    Pair(0), Pair(1), Pair(2), Pair(3), Pair(4), Pair(5), Pair(6),
    Pair(7), Pair(8), Pair(9), Pair(10), Pair(11), Pair(12),
    EndBox(),
    Row(edit(Word419, Hidden), edit(Word420, Hidden), edit(Word421, Hidden), edit(Word422, Hidden),
        edit(Word423, Hidden), edit(Word424, Hidden), edit(Word433, Hidden), edit(Word434, Hidden)),
    kPageButtons,
};
// clang-format on
constexpr DialogTemplate kDialog{332, L"Status Simulation", kLines};
}  // namespace

// The check boxes have no items of their own. Each stands for one bit in a hidden status word, and
// it is the words that the group carries.
struct ConfigStatusSimulation : PageOf<ConfigStatusSimulationGroup> {
    ConfigStatusSimulation() : PageOf(kDialog, IDS_CONFIG_STATUS_SIMULATION) {}
    void UpdateControls() override {
        // The boxes open when fixed status is checked, even before that is applied. A029 needs an
        // enhanced core besides.
        for (const auto& a : kAlarms)
            EnableIf(IsChecked(EnableFixedStatus) && (a.alarm != A029 || Connected().HasEnhancedCore()), {a.box});
        // Collects for each word the boxes of the alarms placed in it. An alarm's word and mask
        // depend on the connected transmitter, so the lists are made at run time and not kept in
        // kAlarms. An alarm placed in none of these words gets no bit.
        for (const auto& w : kWords) {
            std::vector<Bit> bits;
            for (const auto& a : kAlarms)
                if (const auto place = FactsOf(a.alarm, Connected()).word; place.number == w.word)
                    bits.push_back({a.box, place.mask});
            Bits(w.edit, bits);
        }
    }
};

static const OfferScreen<ConfigStatusSimulation> kOffer("ConfigStatusSimulation");
