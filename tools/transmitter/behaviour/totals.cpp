// Totals and inventories: they count their flows, can be stopped, and are reset singly or together.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
using namespace Variable;

// Adds up flows into totals and inventories and lets HART commands, coils and a run switch control
// them. Each row of kCounters ties one flow to its total and its inventory; Pass adds the same
// amount to both, and they differ only through separate resets. The counts themselves are in
// m_counted, by variable code, and all reads and resets go there. Start, stop and the resets by
// code meet in Control, whichever protocol asked.
constexpr struct Counter {
    int flow, total, inventory;
    Quantity quantity;
    std::string_view totalRegister, inventoryRegister;
} kCounters[] = {
    {MassFlow, MassTotal, MassInventory, Quantity::MassTotal, "sfp30259_MassTotal", "sfp30263_MassInventory"},
    {VolumeFlow, VolumeTotal, VolumeInventory, Quantity::VolumeTotal, "sfp30261_VolumeTotal",
     "sfp30265_VolumeInventory"},
    {ApiVolumeFlow, ApiVolumeTotal, ApiVolumeInventory, Quantity::VolumeTotal, "sfp30333_APIVolumeTotal",
     "sfp30335_APIVolumeInventory"},
    {GasVolumeFlow, GasVolumeTotal, GasVolumeInventory, Quantity::GasTotal, "sfp30457_GSVTotal",
     "sfp30459_GSVInventory"},
    {FrequencyInputFlow, FrequencyInputTotal, FrequencyInputInventory, Quantity::InputTotal,
     "sfp31231_FrequencyInputTotal", "sfp31233_FrequencyInputInventory"},
    {EdStandardVolumeFlow, EdStandardVolumeTotal, EdStandardVolumeInventory, Quantity::VolumeTotal,
     "sfp3xxxx_EDStandardVolumeTotal", "sfp3xxxx_EDStandardVolumeInventory"},
    {EdNetMassFlow, EdNetMassTotal, EdNetMassInventory, Quantity::MassTotal, "sfp3xxxx_EDNetMassTotal",
     "sfp3xxxx_EDNetMassInventory"},
    {EdNetVolumeFlow, EdNetVolumeTotal, EdNetVolumeInventory, Quantity::VolumeTotal, "sfp3xxxx_EDNetVolumeTotal",
     "sfp3xxxx_EDNetVolumeInventory"},
};

enum ControlCode { Start = 1, Stop = 2, ResetAllTotals = 4 };  // of command 146
// The single resets. A row may lack a HART code or a coil: GasVolumeTotal answers to codes 9 and
// 12, but its coil stands in one row only, so that it is registered once.
constexpr struct {
    int variable, code;  // 0: HART has none
    std::string_view coil = {};
} kResets[] = {
    {MassTotal, 8, "b0xxxx_ResetMassTotal"},
    {VolumeTotal, 16, "b0xxxx_ResetVolumeTotal"},
    {ApiVolumeTotal, 6, "b0xxxx_ResetApiVolumeTotal"},
    {GasVolumeTotal, 9, "b0xxxx_ResetGasVolumeTotal"},
    {GasVolumeTotal, 12},
    {FrequencyInputTotal, 5, "b0xxxx_ResetFrequencyInputTotal"},
    {MassInventory, 13, "b0xxxx_ResetMassInventory"},
    {VolumeInventory, 14, "b0xxxx_ResetVolumeInventory"},
    {ApiVolumeInventory, 15, "b0xxxx_ResetApiVolumeInventory"},
    {GasVolumeInventory, 20, "b0xxxx_ResetGasVolumeInventory"},
    {EdStandardVolumeTotal, 0, "b0xxxx_ResetEDVolumeTotal"},
    {EdNetMassTotal, 0, "b0xxxx_ResetEDNetMassTotal"},
    {EdNetVolumeTotal, 0, "b0xxxx_ResetEDNetVolumeTotal"},
    {EdStandardVolumeInventory, 0, "b00195_ResetEDVolumeInventory"},
    {EdNetMassInventory, 0, "b00196_ResetEDNetMassInventory"},
    {EdNetVolumeInventory, 0, "b00197_ResetEDNetVolumeInventory"},
};

class Totals : public Behaviour {
public:
    explicit Totals(State& s) : Behaviour(s) {
        for (const Counter& c : kCounters) {
            Count(c.total, c.quantity, c.totalRegister);
            Count(c.inventory, c.quantity, c.inventoryRegister);
        }
        // What Control returns becomes the response code of the command, 0 for success.
        OnCommand(HartSet::C146_TotalizerControl,
                  [this](const Fields& f) { return Control(f.Whole("byTotalizerControlCode")); });
        OnCommand(HartSet::C242_ResetInventory, [this](const Fields&) { return ResetAll(&Counter::inventory), 0; });
        OnCoil("b0xxxx_ResetAllTotals", [this] { ResetAll(&Counter::total); });
        OnCoil("b0xxxx_ResetAllInventories", [this] { ResetAll(&Counter::inventory); });
        memory.Live(kRun, [this] { return m_counting; });
        // Takes the same way as HART codes 1 and 2, so that both protocols switch one m_counting.
        memory.OnWrite(kRun, [this](double on, int) { return Control(on != 0 ? Start : Stop) == 0; });
        // The reference to the row stays valid, as kResets is never destroyed while the program
        // runs.
        for (const auto& reset : kResets)
            if (!reset.coil.empty()) OnCoil(reset.coil, [this, &reset] { m_counted[reset.variable] = 0; });
    }
    void Pass(double seconds) override {
        // While stopped, time passes uncounted; it isn't made up for after the next start.
        if (!m_counting || seconds == 0) return;
        for (const Counter& c : kCounters) {
            // Flow has to be per second here: 2 per second over a step of 5 seconds adds 10 to the
            // total and 10 to the inventory. A negative flow would count down.
            const double amount = variables.Flow(c.flow) * seconds;
            m_counted[c.total] += amount;
            m_counted[c.inventory] += amount;
        }
    }

private:
    // The definition gives the bare count, while the register reads it back through variables, as
    // any other reader of the variable does. A count that nothing has touched yet starts at 0 when
    // the map is first asked for it.
    void Count(int variable, Quantity quantity, std::string_view where) {
        variables.Define(variable, quantity, [=, this] { return m_counted[variable]; });
        memory.Live(where, [=, this] { return variables.Value(variable); });
    }
    int Control(int code) {
        constexpr int kInvalidSelection = 2;
        // The comma sets m_counting first and then returns 0. Stopping keeps the counts.
        if (code == Start || code == Stop) return m_counting = code == Start, 0;
        if (code == ResetAllTotals) return ResetAll(&Counter::total), 0;
        // Code 0 marks rows without a HART code. Without the first test, a request with code 0
        // would reset EdStandardVolumeTotal, the first such row, and not be refused.
        for (const auto& reset : kResets)
            if (code && reset.code == code) return m_counted[reset.variable] = 0, 0;
        return kInvalidSelection;
    }
    // The pointer to member picks the column, total or inventory, so one loop serves both. It goes
    // by kCounters and so reaches FrequencyInputInventory too, which has no row in kResets.
    void ResetAll(int Counter::*kind) {
        for (const Counter& c : kCounters) m_counted[c.*kind] = 0;
    }

    static constexpr std::string_view kRun = "b0xxxx_RunTotalizers";
    bool m_counting = true;
    std::map<int, double> m_counted;  // by variable
};
const Offer<Totals> offered;
}  // namespace
}  // namespace simulated
