#pragma once
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"

/// The code by which the connected transmitter knows its pressure.
inline int PressureVariable() {
    return Session().GetTransmitter()->Is("Tarn") ? Variable::Pressure : Variable::ExternalPressure;
}
