// The tab "Sensor Limits": what the sensor can measure. Nothing can be changed here.
#include "client/views/configuration/measurement/sensorlimits.h"
#include "client/shell/page/pagerows.h"
#include "platform/ui/readout.h"

namespace {
using namespace SensorLimitsDialog;
const ClientText IDS_CONFIG_SENSOR_LIMITS(10095, L"Configuration - Sensor Limits");

constexpr Line LimitRow(Id quantity, Limit limit, const wchar_t* name) {
    return Measured({LimitOf(quantity, limit) - 1, name}, LimitOf(quantity, limit), UnitOf(quantity, limit));
}
template <Id quantity>
constexpr Line kLimits[] = {
    LimitRow(quantity, Lower, L"Lower Sensor Limit"),
    LimitRow(quantity, Upper, L"Upper Sensor Limit"),
    LimitRow(quantity, MinSpan, L"Min Span"),
};
// clang-format off
constexpr Line kLines[] = {
    Box(-1, L"Mass Flow"), Use(kLimits<MassFlow>), EndBox(),
    Box(-1, L"Volume Flow"), Use(kLimits<VolumeFlow>), EndBox(),
    Column(),
    Box(-1, L"Density"), Use(kLimits<Density>), EndBox(),
    Box(-1, L"Temperature"), Use(kLimits<Temperature>), EndBox(),
};
// clang-format on
constexpr DialogTemplate kDialog{349, L"Sensor Limits", kLines};
}  // namespace

struct ConfigSensorLimits : PageOf<ConfigSensorLimitsGroup> {
    ConfigSensorLimits() : PageOf(kDialog, IDS_CONFIG_SENSOR_LIMITS) {}
};

static const OfferScreen<ConfigSensorLimits> kOffer("ConfigSensorLimits");
