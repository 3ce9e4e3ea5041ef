#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/viscosity.h"

using namespace ViscosityDialog;

class HartQorGroupConfigViscosityTarn : public ConfigViscosityTarnGroup {
public:
    HartQorGroupConfigViscosityTarn() {
        const auto t = Session().GetTransmitter();
        if (!t->Is("Tarn Kavikc")) return;
        bind(m_vars["byUnitsCode0"], {ViscosityUnits}, indexed(m_writeUnits, Variable::Viscosity));
        if (t->Is("Tarn"))
            bind(m_tarnInfo["strViscosityCalFactor_Str14"], {CalFactor}, through(m_writeTarnInfo));
        else
            bind(m_info["strViscosityCalFactor_Str14"], {CalFactor}, through(m_writeInfo));
        refresh(m_vars, {Variable::Viscosity, Variable::Viscosity, Variable::Viscosity, Variable::Viscosity});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
    C193_ReadViscosityInfo m_tarnInfo{*this};
    C192_WriteViscosityInfo m_writeTarnInfo{*this};
    C250_ReadViscosityInfo m_info{*this};
    C249_WriteViscosityInfo m_writeInfo{*this};
};

static const OfferGroups<HartQorGroupConfigViscosityTarn> offered;
