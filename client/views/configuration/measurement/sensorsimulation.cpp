// The tab "Sensor Simulation": the transmitter makes up mass flow, density and temperature instead of measuring them.
#include "client/views/configuration/measurement/sensorsimulation.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace SensorSimulationDialog;
const ClientText IDS_CONFIG_SENSOR_SIMULATION(10093, L"Configuration - Sensor Simulation");

constexpr Line ValueRow(const wchar_t* label, Id id, const wchar_t* unit = L"Units") {
    return Row({id - 1, label}, edit(id), {UnitOf(id), unit});
}
template <const Wave& wave>
constexpr Line kWave[] = {
    Row({wave.form - 1, L"Wave Form"}, codes(wave.form, L"WaveForm")),
    ValueRow(L"Fixed Value", wave.fixed),
    ValueRow(L"Period", wave.period, L"Sec"),
    ValueRow(L"Minimum", wave.minimum),
    ValueRow(L"Maximum", wave.maximum),
};
// clang-format off
constexpr Line kLines[] = {
    Box(-1, L"Sensor Simulation"), Row(check(Simulate, L"Enable Simulation Mode")),
    Below(),
    Box(2421, L"Mass Flow"), Use(kWave<kMassFlow>), EndBox(),
    Column(),
    Box(2422, L"Density"), Use(kWave<kDensity>), EndBox(),
    Column(),
    Box(2423, L"Temperature"), Use(kWave<kTemperature>), EndBox(),
    EndBox(),
    kPageButtons,
};
// clang-format on
constexpr DialogTemplate kDialog{331, L"Sensor Simulation", kLines};
constexpr int kFixedValue = 1;  // of table "WaveForm"
}  // namespace

struct ConfigSensorSimulation : PageOf<ConfigSensorSimulationGroup> {
    ConfigSensorSimulation() : PageOf(kDialog, IDS_CONFIG_SENSOR_SIMULATION) {}
    void UpdateControls() override {
        const bool simulates = IsChecked(Simulate);
        for (const Wave& wave : {kMassFlow, kDensity, kTemperature}) {
            const bool isFixed = CodeOf(wave.form) == kFixedValue;
            EnableIf(simulates, RowsOf({wave.form}));
            EnableIf(simulates && isFixed, RowsOf({wave.fixed}));
            EnableIf(simulates && !isFixed, RowsOf({wave.period, wave.minimum, wave.maximum}));
        }
    }
};

static const OfferScreen<ConfigSensorSimulation> kOffer("ConfigSensorSimulation");
