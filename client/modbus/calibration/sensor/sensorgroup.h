// The base of the groups that calibrate the sensor.
#pragma once
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/sensor/calibration.h"

template <class Kind>
class SensorGroup : public CalibrationGroup<Kind> {
protected:
    // Start is kept for Switch, and its item is made here, so a derived class needs no binding of
    // its own to start a calibration.
    explicit SensorGroup(Register start) : m_start(start) {
        using namespace CalibrationControls;
        // The first alarm is for other transmitters, the second for the Ostra family.
        this->BindBit(Alarm::A104, Alarm::CalibrationInProgress, InProgress);
        this->BindBit(Alarm::A010, Alarm::CalibrationFailure, Failure);
        this->BindAction(start, {Calibrate});
    }
    // Not part of the constructor, because only some of the derived groups show the density.
    void BindDensity() {
        this->bind("sfp30249_Density", {CalibrationControls::Density});
        this->bind("wnc40040_DensityUnitCode", {CalibrationControls::DensityUnit}, ShowUnitCode{L"DensityUnit"});
    }
    // True starts the calibration; false is used to stop a zeroing.
    DWORD Switch(bool on) { return this->Send(m_start, on); }

private:
    const Register m_start;  // a coil
};
