/*
 * Calibrates the density at one of four points, in two ways. HartDensityPoint shows the constants
 * D and K, lets the user edit D, and sends D with the calibration command. WendDensityPoint has no
 * constants and sends a command guarded by the assembly number. Both show the live density and the
 * lights through HartSensorGroup, whose refresh leaves the settled constants alone while a
 * calibration runs.
 */
#include "client/hart/calibration/sensor/sensorgroup.h"

using namespace DensityPointDialog;

template <class Kind, int Point>
class HartDensityPoint : public HartSensorGroup<Kind> {
public:
    HartDensityPoint() {
        // The value is read by one command and written by another, so the display needs m_write to
        // send an edited D.
        this->bind(m_density, {D}, Kind::through(m_write));
        this->bind(Constant('K'), {K});
        this->BindLights();
        this->BindDensity();
        this->m_settled = {&m_read};
        if (m_calibrate) this->whole(*m_calibrate);
    }
    DWORD PerformCalibration() override {
        if (!m_calibrate) return QOR_E_NOT_SUPPORTED;
        // Reads the constants anew, so that the request carries the D which the transmitter holds
        // now. A failed read ends the calibration before anything is sent.
        if (const DWORD r = m_read.Read()) return r;
        Arguments request{m_density};
        // Some commands serve several points and have a field for the point: there, point 4 sends
        // {D, 4}. The others get {D}.
        if (m_calibrate->GetField("byDensityPointCode")) request.push_back(Point);
        return this->execute(*m_calibrate, request);
    }

private:
    // Constant('K') at point 3 gives the field sfpDensCalConstantK3.
    ItemRef Constant(char letter) const {
        return m_read.GetField(std::string("sfpDensCalConstant") + letter + std::to_string(Point));
    }
    // Points 2 and 4 share one item.
    static constexpr Opc kValue = Point == 1   ? Opc::DensityPoint1Value
                                  : Point == 3 ? Opc::DensityPoint3Value
                                               : Opc::DensityPoint24Value;
    // Must stand before m_density, which is initialized from it.
    std::conditional_t<Point <= 2, C198_ReadDensityParameters, C190_ReadAddlDensityParameters> m_read{*this};
    std::conditional_t<Point <= 2, C199_WriteDensityParameters, C191_WriteAddlDensityParameters> m_write{*this};
    const ItemRef m_density = Constant('D');
    // Null if the transmitter offers no such item; the constructor and PerformCalibration both
    // check it.
    HartCommand* const m_calibrate = this->item(kValue).command;
};
class HartQorGroupCalDensityPoint1 : public HartDensityPoint<CalDensityPoint1Group, 1> {};
class HartQorGroupCalDensityPoint2 : public HartDensityPoint<CalDensityPoint2Group, 2> {};
class HartQorGroupCalDensityPoint3 : public HartDensityPoint<CalDensityPoint3Group, 3> {};
class HartQorGroupCalDensityPoint4 : public HartDensityPoint<CalDensityPoint4Group, 4> {};

template <class Kind, class Command>
class WendDensityPoint : public HartSensorGroup<Kind> {
public:
    WendDensityPoint() {
        this->BindLights();
        this->BindDensity();
        this->whole(m_calibrate);
    }
    DWORD PerformCalibration() override { return this->ExecuteGuarded(m_calibrate); }

private:
    Command m_calibrate{*this};
};
class HartQorGroupCalDensityPoint1Wend : public WendDensityPoint<CalDensityPoint1WendGroup, C249_PerformAirDensityCal> {
};
class HartQorGroupCalDensityPoint2Wend
    : public WendDensityPoint<CalDensityPoint2WendGroup, C250_PerformWaterDensityCal> {};

static const OfferGroups<HartQorGroupCalDensityPoint1, HartQorGroupCalDensityPoint2, HartQorGroupCalDensityPoint3,
                         HartQorGroupCalDensityPoint4, HartQorGroupCalDensityPoint1Wend,
                         HartQorGroupCalDensityPoint2Wend>
    offered;
