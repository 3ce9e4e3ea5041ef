#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/quarto.h"

using namespace QuartoDialog;

class HartQorGroupConfigQuartoCfg : public ConfigQuartoCfgGroup {
public:
    HartQorGroupConfigQuartoCfg() {
        bind(m_density["sfpDensCalConstantK3"], {K3}, through(m_writeDensity));
        bind(m_density["sfpDensCalConstantD3"], {D3}, through(m_writeDensity));
        bind(m_density["sfpDensCalConstantD4"], {D4}, through(m_writeDensity));
        bind(m_density["sfpDensCalConstantK4"], {K4}, through(m_writeDensity));
        bind(m_quarto["sfpFlowTempGradientCoeff"], {FTG}, through(m_writeQuarto));
        bind(m_quarto["sfpFlowFrequencyCoeff"], {FFQ}, through(m_writeQuarto));
        bind(m_quarto["sfpDensityTempGradientCoeff"], {DTG}, through(m_writeQuarto));
        bind(m_quarto["sfpDensityFrequencyCoeff1"], {DFQ1}, through(m_writeQuarto));
        bind(m_quarto["sfpDensityFrequencyCoeff2"], {DFQ2}, through(m_writeQuarto));
    }

private:
    C190_ReadAddlDensityParameters m_density{*this};
    C191_WriteAddlDensityParameters m_writeDensity{*this};
    C164_ReadQuartoParameters m_quarto{*this};
    C165_WriteQuartoParameters m_writeQuarto{*this};
};

static const OfferGroups<HartQorGroupConfigQuartoCfg> offered;
