/*
 * Ties nine Quarto calibration factors to their controls, each register to one control of its own.
 * There are no conditions, special displays or shared units, so the order of the bindings carries
 * no meaning.
 */
#include "client/views/configuration/measurement/quarto.h"

using namespace QuartoDialog;

class QorGroupConfigQuartoCfg : public ConfigQuartoCfgGroup {
public:
    QorGroupConfigQuartoCfg() {
        bind("sfp40503_QuartoK3", {K3});
        bind("sfp40505_QuartoFTG", {FTG});
        bind("sfp40507_QuartoFFQ", {FFQ});
        bind("sfp40509_QuartoD3", {D3});
        bind("sfp40511_QuartoD4", {D4});
        bind("sfp40513_QuartoDTG", {DTG});
        bind("sfp40515_QuartoDFQ1", {DFQ1});
        bind("sfp40517_QuartoDFQ2", {DFQ2});
        bind("sfp40519_QuartoK4", {K4});
    }
};

static const OfferGroups<QorGroupConfigQuartoCfg> offered;
