#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/sensor.h"

using namespace SensorDialog;

class HartQorGroupConfigSensor : public ConfigSensorGroup {
public:
    HartQorGroupConfigSensor() {
        bind(m_info["dwPVSensorSerialNumber"], {SerialNumber}, through(m_writeNumber));
        bind(m_materials["byFlangeTypeCode"], {Flange}, through(m_writeMaterials));
        bind(m_materials["byLinerMaterialCode"], {Liner}, through(m_writeMaterials));
        bind(m_materials["bySensorMaterialCode"], {Material}, through(m_writeMaterials));
        bind(ItemRef{&m_materials, GetOpcItemId(Opc::SensorModel)}, {SensorModel}, through(m_writeMaterials));
    }

private:
    C014_ReadPVSensorInfo m_info{*this};
    C049_WritePVSensorSerialNumber m_writeNumber{*this};
    C128_ReadStaticDataMaterialAndSensor m_materials{*this};
    C129_WriteStaticDataMaterialAndSensor m_writeMaterials{*this};
};

static const OfferGroups<HartQorGroupConfigSensor> offered;
