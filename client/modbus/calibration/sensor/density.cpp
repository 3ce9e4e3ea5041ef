/*
 * Calibrates the density at one of four points. Each concrete group passes its point's number,
 * which picks a row of kPoints; SensorGroup takes the start coil from it and shows progress and
 * failure, while the density and the constant are bound here. The calibration is started by a
 * single write, and its outcome is seen in the status bits.
 */
#include "client/modbus/calibration/sensor/sensorgroup.h"

namespace {
// The first two are shown, the third is the coil that starts the calibration. A row must keep to
// one point, since nothing else ties the three together.
constexpr struct {
    Register density, constant, start;
} kPoints[] = {
    {"sfp40155_Density1", "sfp40159_DensityCalConstant1", Open("b0xxxx_CalibrateDensityPoint1")},
    {"sfp40157_Density2", "sfp40161_DensityCalConstant2", Open("b0xxxx_CalibrateDensityPoint2")},
    {"sfp40509_QuartoD3", "sfp40503_QuartoK3", Open("b0xxxx_CalibrateDensityPoint3")},
    {"sfp40511_QuartoD4", "sfp40519_QuartoK4", Open("b0xxxx_CalibrateDensityPoint4")},
};
}  // namespace

template <class Kind, int Point>
class DensityPoint : public SensorGroup<Kind> {
public:
    // Point counts from 1: point 3 takes kPoints[2], thus D3, K3 and the coil of point 3.
    DensityPoint() : SensorGroup<Kind>(kPoints[Point - 1].start) {
        this->bind(kPoints[Point - 1].density, {DensityPointDialog::D});
        this->bind(kPoints[Point - 1].constant, {DensityPointDialog::K});
        this->BindDensity();
    }
    // Success means only that the coil was written, not that the calibration is done.
    DWORD PerformCalibration() override { return this->Switch(true); }
};
class QorGroupCalDensityPoint1 : public DensityPoint<CalDensityPoint1Group, 1> {};
class QorGroupCalDensityPoint2 : public DensityPoint<CalDensityPoint2Group, 2> {};
class QorGroupCalDensityPoint3 : public DensityPoint<CalDensityPoint3Group, 3> {};
class QorGroupCalDensityPoint4 : public DensityPoint<CalDensityPoint4Group, 4> {};

static const OfferGroups<QorGroupCalDensityPoint1, QorGroupCalDensityPoint2, QorGroupCalDensityPoint3,
                         QorGroupCalDensityPoint4>
    offered;
