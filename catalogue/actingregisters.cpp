#include "catalogue/actingregisters.h"
#include "catalogue/openregisters.h"
#include <algorithm>

static constexpr Register kActing[] = {
    "b00005_PerformAutoFlowZero",
    "b00209",  // start the overshoot calibration
    "b00210",  // save it
    Open("b0xxxx_CalibrateDensityPoint1"),
    Open("b0xxxx_CalibrateDensityPoint2"),
    Open("b0xxxx_CalibrateDensityPoint3"),
    Open("b0xxxx_CalibrateDensityPoint4"),
    Open("b0xxxx_CalibrateFlowingDensity"),
    Open("b0xxxx_CalibrateTemperatureOffset"),
    Open("b0xxxx_CalibrateTemperatureSlope"),
    Open("b0xxxx_CalibrateViscosityOffset"),
    Open("b0xxxx_CalibrateViscositySlope"),
    Open("sfp4xxxx_TrimMilliamp1At4mA"),
    Open("sfp4xxxx_TrimMilliamp1At20mA"),
    Open("sfp4xxxx_TrimMilliamp2At4mA"),
    Open("sfp4xxxx_TrimMilliamp2At20mA"),
};

bool ActsOnEachWrite(std::string_view name) {
    return std::ranges::any_of(kActing, [&](Register r) { return r.name == name; });
}
