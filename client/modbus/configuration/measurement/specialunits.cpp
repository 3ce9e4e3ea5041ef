/*
 * Binds the definitions of special mass, volume and gas units: a base unit, a base time, a
 * conversion factor and the texts for flow and total. The three groups have the same shape, but
 * the gas group is bound only for later transmitter generations.
 */
#include "client/device/connection/transmitter.h"
#include "client/device/displays/numberdisplays.h"
#include "client/views/configuration/measurement/specialunits.h"

using namespace SpecialUnitsDialog;

class QorGroupConfigSpecialUnits : public ConfigSpecialUnitsGroup {
public:
    QorGroupConfigSpecialUnits() {
        bind("wnc40132_BaseMassUnit", {MassBase});
        bind("wnc40133_BaseTimeUnitForSpecialMassUnit", {MassTime});
        // Conversion factors use their own display here and in the other two groups; the base
        // codes and texts use the default.
        bind("sfp40237_SpecialMassUnitConversionFactor", {MassFactor}, ShowConversionFactor());
        bind("str40052_SpecialMassFlowUnit_Str8", {MassFlowText});
        bind("str40056_SpecialMassTotalOrInventUnit_Str8", {MassTotalText});
        bind("wnc40134_BaseVolumeUnit", {VolumeBase});
        bind("wnc40135_BaseTimeUnitForSpecialVolumeUnit", {VolumeTime});
        bind("sfp40239_SpecialVolumeUnitConversionFactor", {VolumeFactor}, ShowConversionFactor());
        bind("str40060_SpecialVolumeFlowUnit_Str8", {VolumeFlowText});
        bind("str40064_SpecialVolumeTotalOrInventUnit_Str8", {VolumeTotalText});
        // Everything below is for gas standard volume. A binding needed by all transmitters must
        // stay above this return.
        if (!Session().GetTransmitter()->IsLaterGeneration()) return;
        bind("wnc42603_BaseGSVUnit", {GasBase});
        bind("wnc42604_BaseTimeUnitForSpecialGSVUnit", {GasTime});
        bind("sfp42605_SpecialGSVUnitConversionFactor", {GasFactor}, ShowConversionFactor());
        bind("str42607_SpecialGSVFlowUnit_Str8", {GasFlowText});
        bind("str42611_SpecialGSVTotalOrInventUnit_Str8", {GasTotalText});
    }
};

static const OfferGroups<QorGroupConfigSpecialUnits> offered;
