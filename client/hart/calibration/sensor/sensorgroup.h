// The base of the groups that calibrate the sensor.
#pragma once
#include "catalogue/variables.h"
#include "client/hart/calibration/calibrationgroup.h"
#include "client/views/calibration/sensor/calibration.ids.h"

template <class Kind>
class HartSensorGroup : public HartCalibrationGroup<Kind> {
protected:
    void BindLights() {
        if (!Session().GetTransmitter()->Is("Wend")) this->BindBit(Alarm::A104, CalibrationControls::InProgress);
        this->BindBit(Alarm::A010, CalibrationControls::Failure);
    }
    void BindDensity() {
        this->bind(m_vars["sfpDataValue0"], {CalibrationControls::Density});
        this->bind(m_vars["byUnitsCode0"], {CalibrationControls::DensityUnit}, ShowUnitCode{L"DensityUnit"});
        this->refresh(m_vars, {Variable::Density, Variable::Density, Variable::Density, Variable::Density});
    }
    /// For a command whose first field guards it: that must hold the final assembly number.
    DWORD ExecuteGuarded(HartCommand& command, Arguments rest = {}) {
        if (const DWORD r = m_assembly.AddItems(false)) return r;
        if (const DWORD r = m_assembly.Read()) return r;
        rest.insert(rest.begin(), m_assembly["dwFinalAssyNumber"]);
        return this->execute(command, rest);
    }

    C033_ReadTransmitterVars m_vars{*this};

private:
    C016_ReadFinalAssyNumber m_assembly{*this};
};
