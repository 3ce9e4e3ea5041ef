// The tab "Sensor": what its name plate says.
#include "client/views/configuration/measurement/sensor.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace SensorDialog;
const ClientText IDS_CONFIG_SENSOR(10013, L"Configuration - Sensor Dialog");

constexpr Line kLines[] = {
    Row({1153, L"Sensor s/n"}, edit(SerialNumber)),
    Row({1154, L"Sensor Model"}, edit(SensorModel)),
    Row({1155, L"Sensor Matl"}, codes(Material, L"SensorMaterial")),
    Row({1156, L"Liner Matl"}, codes(Liner, L"SensorLiner")),
    Row({1157, L"Flange"}, codes(Flange, L"SensorFlangeType")),
    Row({-1, L"*These are informational fields only and are not used in any calculations.", Note}),
    kPageButtons,
};
constexpr DialogTemplate kDialog{207, L"Sensor", kLines}, kTarnDialog{170, L"Sensor", kLines};
constexpr int kHighestSerialNumber = 0xFFFFFF;  // HART has three bytes for it
}  // namespace

class ConfigSensorBase : public PageOf<ConfigSensorGroup> {
protected:
    ConfigSensorBase(const DialogTemplate& t, int modelLength)
        : PageOf(t, IDS_CONFIG_SENSOR), m_modelLength(modelLength) {}
    void DoDataExchange(CDataExchange& dx) override {
        long long number = 0;
        if (dx.m_bSaveAndValidate && IsHot({SerialNumber}))
            DDX_Integer(dx, SerialNumber, number, 0, kHighestSerialNumber);
        CheckLength(dx, SensorModel, m_modelLength);
    }
    Applied Apply() override { return ApplyChanges({.confirm = false}); }

private:
    const int m_modelLength;
};

struct ConfigSensor : ConfigSensorBase {
    ConfigSensor() : ConfigSensorBase(kDialog, 16) {}
    void UpdateControls() override { EnableIf(!Connected().HasEnhancedCore(), {SensorModel}); }
};
struct ConfigSensorTarn : ConfigSensorBase {
    ConfigSensorTarn() : ConfigSensorBase(kTarnDialog, 8) {}
    void UpdateControls() override { ShowIf(HasItem(SensorModel), RowsOf({SensorModel})); }
};

static const OfferScreen<ConfigSensor> kOffer("ConfigSensor");
static const OfferScreen<ConfigSensorTarn> kOfferTarn("ConfigSensorTarn");
