/*
 * Binds density calibration, damping, slug limits and cutoff to the density page. The
 * transmitter's kind and software revision decide which register stands behind the flowing factor
 * and whether the cutoff is bound.
 */
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/views/configuration/measurement/density.h"

using namespace DensityDialog;

class QorGroupConfigDensity : public ConfigDensityGroup {
public:
    QorGroupConfigDensity() {
        const auto t = Session().GetTransmitter();
        // Both branches feed the same control, so exactly one may run. If the Is() test holds,
        // revision 35 takes the K3 register and revision 36 the FD one; otherwise the revision
        // doesn't matter.
        if (t->Is("Tarn Ulme") && t->GetSoftwareRevision() < 36)
            bind("sfp40277_DensityK3", {FlowingFactor});
        else
            bind("sfp40303_DensityFDCalibration", {FlowingFactor});
        bind("sfp40141_SlugDuration", {SlugDuration});
        bind("sfp40155_Density1", {D1});
        bind("sfp40157_Density2", {D2});
        bind("sfp40159_DensityCalConstant1", {K1});
        bind("sfp40161_DensityCalConstant2", {K2});
        bind("sfp40163_DensityTemperatureCoefficient", {TemperatureCoefficient});
        bind("sfp40193_DensityInternalDamping", {Damping});
        bind("sfp40199_HighDensityLimit", {SlugHigh});
        bind("sfp40201_LowDensityLimit", {SlugLow});
        if (!t->Is("Tarn Ulme")) bind("sfp40149_LowDensityCutoff", {Cutoff});
        bind("wnc40040_DensityUnitCode", {DensityUnits, CutoffUnit}, ShowUnitCode{L"DensityUnit"});
    }
};

static const OfferGroups<QorGroupConfigDensity> offered;
