#include "client/device/displays/variabledisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/variablemapping.h"

using namespace VariableMappingDialog;

template <class Kind>
class HartThreeVariables : public Kind {
protected:
    HartThreeVariables() {
        this->bind(m_variables["byPVCode"], {Primary}, Kind::through(m_write));
        this->bind(m_variables["bySVCode"], {Secondary}, Kind::through(m_write));
        this->bind(m_variables["byTVCode"], {Tertiary}, Kind::through(m_write));
    }
    C050_ReadDynVarAssignments m_variables{*this};
    C051_WriteDynVarAssignments m_write{*this};
};

class HartQorGroupConfigVariableMapping : public HartThreeVariables<ConfigVariableMappingGroup> {
public:
    HartQorGroupConfigVariableMapping() {
        bind(m_variables["byQVCode"], {Quaternary}, through(m_write));
        if (auto* api = bind(m_api["byEnableAPICalcs"], {}, RefillCodeCombos{Primary, Secondary, Tertiary, Quaternary}))
            api->isValueRequired = true;
    }

private:
    C216_ReadAPIConfiguration m_api{*this};
};
class HartQorGroupConfigVariableMappingTarn : public HartThreeVariables<ConfigVariableMappingTarnGroup> {};

static const OfferGroups<HartQorGroupConfigVariableMapping, HartQorGroupConfigVariableMappingTarn> offered;
