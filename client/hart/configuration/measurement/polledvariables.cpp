#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/polledvariables.h"

using namespace PolledVariablesDialog;

class HartQorGroupConfigPolledVars : public ConfigPolledVarsGroup {
public:
    HartQorGroupConfigPolledVars() {
        bind(m_polling["byPollingControlCode1"], {Control1}, through(m_write));
        bind(m_polling["strTransmitter1Tag_Pck8"], {Tag1}, through(m_write));
        bind(m_type1, {Type1}, through(m_write));
        bind(m_vars["sfpDataValue0"], {Value1});
        bind(m_vars["byUnitsCode0"], {Unit1}, ShowUnitTextForCode{m_type1});
        bind(m_polling["byPollingControlCode2"], {Control2}, through(m_write));
        bind(m_polling["strTransmitter2Tag_Pck8"], {Tag2}, through(m_write));
        bind(m_type2, {Type2}, through(m_write));
        bind(m_vars["sfpDataValue1"], {Value2});
        bind(m_vars["byUnitsCode1"], {Unit2}, ShowUnitTextForCode{m_type2});
        bind(m_compensates);
        bind(m_usesExternalTemperature);
        onDemand(m_vars);
    }
    DWORD ReadSpecialData() override {
        if (ValueOf(m_type1) < 0) return QOR_E_ITEM_HAS_NO_DATA;
        return ask(m_vars, {VariableToAsk(m_type1), VariableToAsk(m_type2), kFiller, kFiller});
    }
    bool IsPressureCompensationEnabled() override { return !FindItem(m_compensates) || ValueOf(m_compensates, 0) != 0; }
    bool IsExternalTemperatureEnabled() override { return ValueOf(m_usesExternalTemperature, 0) != 0; }

protected:
    void CompleteRequest(HartCommand&) override {
        if (!Session().GetTransmitter()->Is("Fjorda")) return;  // its one control serves both variables
        const VARIANT control = FindItem(m_write["byPollingControlCode1"])->GetRequestedValue();
        FindItem(m_write["byPollingControlCode2"])->SetRequestedValue(control);
    }

private:
    static constexpr int kFiller = Variable::MassFlow;  // for a slot that nothing shows
    int VariableToAsk(const ItemRef& type) const {
        const int code = ValueOf(type, Variable::None);
        return code == Variable::None ? kFiller : code;
    }
    C193_ReadPollingInfo m_polling{*this};
    C192_WritePollingInfo m_write{*this};
    C205_ReadPressCompFactors m_pressure{*this};
    C218_ReadExternTempConfiguration m_temperature{*this};
    C033_ReadTransmitterVars m_vars{*this};
    const ItemRef m_type1 = m_polling["byPolledVarCode1"], m_type2 = m_polling["byPolledVarCode2"],
                  m_compensates = m_pressure["byEnablePressCorrCode"],
                  m_usesExternalTemperature = m_temperature["byEnableExternTempInput"];
};

class HartQorGroupConfigPolledVarsTarn : public ConfigPolledVarsTarnGroup {
public:
    HartQorGroupConfigPolledVarsTarn() {
        bind(m_polling["byDPXPollControlCode"], {Control1}, through(m_write));
        bind(m_polling["strDPXTag_Pck8"], {Tag1}, through(m_write));
    }

private:
    C193_ReadViscosityInfo m_polling{*this};
    C192_WriteViscosityInfo m_write{*this};
};

static const OfferGroups<HartQorGroupConfigPolledVars, HartQorGroupConfigPolledVarsTarn> offered;
