#include "catalogue/variables.h"
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/gas/gasgroup.h"

class HartQorGroupEntrainedGasAnalyst : public GasGroup {
public:
    HartQorGroupEntrainedGasAnalyst() {
        m_massFlow = {bind(m_variables["sfpDataValue0"]), bind(m_variables["byUnitsCode0"])};
        m_density = {bind(m_variables["sfpDataValue1"]), bind(m_variables["byUnitsCode1"])};
        m_temperature = {bind(m_variables["sfpDataValue2"]), bind(m_variables["byUnitsCode2"])};
        refresh(m_variables,
                {Variable::MassFlow, Variable::Density, Variable::Temperature, Variable::ExternalPressure});
        m_driveGain = bind(m_testPoints["sfpDriveGain"]);
        m_leftPickoff = bind(m_testPoints["sfpLeftPickoff"]);
        m_tubeFrequency = bind(m_testPoints["sfpTubeFrequency"]);
        m_sensorType = Unsubscribed(bind(item(Opc::SensorModel)));
        m_sensorSerial = Unsubscribed(bind(m_sensor["dwPVSensorSerialNumber"]));
    }

private:
    C033_ReadTransmitterVars m_variables{*this};
    C214_ReadTransmitterTestPointDiagnostic m_testPoints{*this};
    C014_ReadPVSensorInfo m_sensor{*this};
};

static const OfferGroups<HartQorGroupEntrainedGasAnalyst> offered;
