#include "catalogue/standins.h"
#include "catalogue/openregisters.h"
#include "catalogue/variables.h"
#include <algorithm>

namespace {
using enum StandIn::Meaning;

struct Row : StandIn {
    consteval Row(Register open, Meaning how, Register from, int operandOfIt = 0)
        : StandIn{open.name, how, from.name, operandOfIt} {}
    consteval Row(Register open, int variable, int ownSlot = 0) : StandIn{open.name, Slot, {}, variable, ownSlot} {}
};
constexpr Row kEveryModel[] = {
    {Open("wnc30045_StdOrSpclMassTotalOrInventUnitCode"), TotalUnit, "wnc40039_StdOrSpclMassFlowRateUnitCode"},
    {Open("wnc31235_FrequencyInputTotalOrInventUnitCode"), TotalUnit, "wnc41221_FrequencyInputUnitCode"},
    {Open("wnc42602_GSVTotalOrInventUnitCode"), TotalUnit, "wnc42601_GSVFlowRateUnitCode"},
};
constexpr Row kAllButOstra[] = {
    {Open("sfp30257_Pressure"), Same, "sfp40451_External_PressureInput"},
};
constexpr Row kEnhancedCores[] = {
    {Open("b1xxxx_DiscreteEvent1State"), Bit, "wbf30424", 0x0100},
    {Open("b1xxxx_DiscreteEvent2State"), Bit, "wbf30424", 0x0200},
    {Open("b1xxxx_DiscreteEvent3State"), Bit, "wbf30424", 0x0400},
    {Open("b1xxxx_DiscreteEvent4State"), Bit, "wbf30424", 0x0800},
    {Open("b1xxxx_DiscreteEvent5State"), Bit, "wbf30424", 0x1000},
};
constexpr Row kVeyra[] = {
    {Open("b1xxxx_DiscreteOutput1State"), Bit, "wbf30423", 0x0010},
    {Open("b1xxxx_DiscreteOutput2State"), Bit, "wbf30423", 0x0020},
    {Open("b1xxxx_DiscreteOutput3State"), Bit, "wbf30423", 0x0100},
    {Open("b1xxxx_PurgeDelayPhase"), Code, "wnc31256_DiscreteBatchState", 4},
    {Open("b1xxxx_PurgeInProgress"), Code, "wnc31256_DiscreteBatchState", 5},
    {Open("b1xxxx_CleaningInProgress"), Code, "wnc31256_DiscreteBatchState", 6},
    {Open("b1xxxx_FillStartNotOkay"), Same, "b10228"},

    {Open("sfp30259_MassTotal"), Variable::MassTotal},
    {Open("sfp30263_MassInventory"), Variable::MassInventory},
    {Open("sfp30261_VolumeTotal"), Variable::VolumeTotal},
    {Open("sfp30265_VolumeInventory"), Variable::VolumeInventory},
    {Open("sfp30289_RightPickoff"), Variable::RightPickoff},
    {Open("sfp30293_LiveZero"), Variable::LiveZero},
    {Open("sfp30325_APIDensityAtRefTemp"), Variable::ApiDensity},
    {Open("sfp30331_APIVolumeFlowRate"), Variable::ApiVolumeFlow},
    {Open("sfp30333_APIVolumeTotal"), Variable::ApiVolumeTotal},
    {Open("sfp30335_APIVolumeInventory"), Variable::ApiVolumeInventory},
    {Open("sfp30337_APIAverageDensity"), Variable::ApiAverageDensity},
    {Open("sfp30339_APIAverageTemperature"), Variable::ApiAverageTemperature},
    {Open("sfp30329_APICTL"), Variable::ApiCTL},
    {Open("sfp30455_GSVFlowRate"), Variable::GasVolumeFlow},
    {Open("sfp30457_GSVTotal"), Variable::GasVolumeTotal},
    {Open("sfp30459_GSVInventory"), Variable::GasVolumeInventory},
    {Open("sfp31229_FrequencyInputFlowRate"), Variable::FrequencyInputFlow},
    {Open("sfp31231_FrequencyInputTotal"), Variable::FrequencyInputTotal},
    {Open("sfp31233_FrequencyInputInventory"), Variable::FrequencyInputInventory},

    {Open("sfp3xxxx_InputVoltage"), Variable::InputVoltage, 2},
    {Open("sfp3xxxx_CoreInputVoltage"), Variable::InputVoltage, 2},
    {Open("sfp3xxxx_BoardTemperature"), Variable::BoardTemperature, 3},
    {Open("sfp3xxxx_MeterTemperature"), Variable::MeterTemperature, 4},
    {Open("sfp3xxxx_EDStandardVolumeFlow"), Variable::EdStandardVolumeFlow, 5},
    {Open("sfp3xxxx_EDStandardVolumeTotal"), Variable::EdStandardVolumeTotal, 6},
    {Open("sfp3xxxx_EDStandardVolumeInventory"), Variable::EdStandardVolumeInventory, 7},
    {Open("sfp3xxxx_EDNetMassFlow"), Variable::EdNetMassFlow, 8},
    {Open("sfp3xxxx_EDNetMassTotal"), Variable::EdNetMassTotal, 9},
    {Open("sfp3xxxx_EDNetMassInventory"), Variable::EdNetMassInventory, 10},
    {Open("sfp3xxxx_EDNetVolumeFlow"), Variable::EdNetVolumeFlow, 11},
    {Open("sfp3xxxx_EDNetVolumeTotal"), Variable::EdNetVolumeTotal, 12},
    {Open("sfp3xxxx_EDNetVolumeInventory"), Variable::EdNetVolumeInventory, 13},
    {Open("sfp3xxxx_EDDensityAtReference"), Variable::EdDensityAtReference, 14},
    {Open("sfp3xxxx_EDDensitySG"), Variable::EdDensitySG, 15},
    {Open("sfp3xxxx_EDConcentration"), Variable::EdConcentration, 16},
    {Open("sfp3xxxx_EDDensityBaume"), Variable::EdDensityBaume, 17},
};

}  // namespace

const StandIn* FindStandIn(std::string_view name, const Model& model) {
    const struct {
        std::span<const Row> rows;
        bool apply;
    } tables[] = {{kEveryModel, true},
                  {kAllButOstra, model.line != Family::Ostra},
                  {kVeyra, model.line == Family::Veyra},
                  {kEnhancedCores, model.enhancedCore}};
    for (const auto& table : tables)
        if (const auto row = std::ranges::find(table.rows, name, &StandIn::name);
            table.apply && row != table.rows.end())
            return &*row;
    return nullptr;
}
