/*
 * Binds the API settings page and gives it the table type, the units and the reference temperature
 * as plain numbers. The units of temperature and density come from the transmitter variables and
 * are written for each variable separately. The other settings are read and written with a pair of
 * API commands.
 */
#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/curves/api.h"

using namespace ApiDialog;

class HartQorGroupConfigAPI : public ConfigAPIGroup {
public:
    HartQorGroupConfigAPI() {
        // One write command serves both units; the variable code given to indexed tells it which
        // one is meant.
        bind(m_vars["byUnitsCode0"], {ExpansionUnit, TemperatureUnitCode}, ShowUnitCode{L"TemperatureUnit"},
             indexed(m_writeUnits, Variable::Temperature));
        bind(m_vars["byUnitsCode1"], {DensityUnitCode}, indexed(m_writeUnits, Variable::Density));
        bind(m_api["byAPI2540CTLTableTypeCode"], {TableCode}, through(m_write));
        bind(m_api["sfpAPIRefTemp"], {Reference, ReferenceValue}, through(m_write));
        bind(m_api["byAPIRefTempUnitsCode"], {ReferenceUnitCode},
             ShowUnitCode{L"TemperatureUnit"});  // read again after a write
        bind(m_api["sfpAPIThermExpanCoeff"], {Expansion}, through(m_write));
        // Temperature must stay in slot 0 and density in slot 1, as the binds and GetDensityUnit
        // read them there. Mass flow fills the other two slots, which aren't bound.
        refresh(m_vars, {Variable::Temperature, Variable::Density, Variable::MassFlow, Variable::MassFlow});
    }
    int GetApiTableType() override { return ValueOf(m_api["byAPI2540CTLTableTypeCode"]); }
    int GetApiReferenceTemperatureUnit() override { return ValueOf(m_api["byAPIRefTempUnitsCode"]); }
    int GetDensityUnit() override { return ValueOf(m_vars["byUnitsCode1"]); }
    // Returns 0 if there is no item for the field.
    float GetApiReferenceTemperature() override {
        float value = 0;
        if (const ClientSideItem* item = FindItem(m_api["sfpAPIRefTemp"])) item->GetFloatValue(value);
        return value;
    }

private:
    C216_ReadAPIConfiguration m_api{*this};
    C217_WriteAPIConfiguration m_write{*this};
    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
};

static const OfferGroups<HartQorGroupConfigAPI> offered;
