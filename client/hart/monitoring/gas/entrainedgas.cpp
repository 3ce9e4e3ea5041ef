/*
 * Supplies the gas analysis with flow, density, temperature, drive gain and pickoff signals from
 * two command 33 requests, and with the sensor's type and serial number, by storing the bound
 * items in members inherited from GasGroup.
 */
#include "catalogue/variables.h"
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/gas/gasgroup.h"

class HartQorGroupEntrainedGasAnalyst : public GasGroup {
public:
    HartQorGroupEntrainedGasAnalyst() {
        m_massFlow = {bind(m_variables["sfpDataValue0"]), bind(m_variables["byUnitsCode0"])};
        m_density = {bind(m_variables["sfpDataValue1"]), bind(m_variables["byUnitsCode1"])};
        m_temperature = {bind(m_variables["sfpDataValue2"]), bind(m_variables["byUnitsCode2"])};
        m_driveGain = bind(m_variables["sfpDataValue3"]);
        refresh(m_variables, {Variable::MassFlow, Variable::Density, Variable::Temperature, Variable::DriveGain});
        m_leftPickoff = bind(m_signals["sfpDataValue0"]);
        m_tubeFrequency = bind(m_signals["sfpDataValue1"]);
        // The request names four variables but just the first two slots are bound; TubeFrequency
        // is repeated to fill the rest. Slot 1 must remain the tube frequency.
        refresh(m_signals,
                {Variable::LeftPickoff, Variable::TubeFrequency, Variable::TubeFrequency, Variable::TubeFrequency});
        m_sensorType = Unsubscribed(bind(item(Opc::SensorModel)));
        m_sensorSerial = Unsubscribed(bind(m_sensor["dwPVSensorSerialNumber"]));
    }

private:
    C033_ReadTransmitterVars m_variables{*this}, m_signals{*this};
    C014_ReadPVSensorInfo m_sensor{*this};
};

static const OfferGroups<HartQorGroupEntrainedGasAnalyst> offered;
