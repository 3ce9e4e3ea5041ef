/*
 * Binds the viscosity unit and the calibration factor text to the Tarn viscosity page, with
 * default displays for both.
 */
#include "client/views/configuration/measurement/viscosity.h"

using namespace ViscosityDialog;

class QorGroupConfigViscosityTarn : public ConfigViscosityTarnGroup {
public:
    QorGroupConfigViscosityTarn() {
        bind("wnc40043_ViscosityUnitCode", {ViscosityUnits});
        bind("str40088_ViscosityCalFactor_Str14", {CalFactor});
    }
};

static const OfferGroups<QorGroupConfigViscosityTarn> offered;
