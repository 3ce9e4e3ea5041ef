/*
 * Ties the total and inventory labels of the frequency input, mass and volume to six text
 * controls. The bindings are independent of each other and the same for each transmitter, so no
 * order has to be kept.
 */
#include "client/views/configuration/measurement/totallabels.h"

using namespace TotalLabelsDialog;

class QorGroupConfigTotInvLabel : public ConfigTotInvLabelGroup {
public:
    QorGroupConfigTotInvLabel() {
        bind("str43199_FrequencyInputTotalLabel_Str22", {InputTotal});
        bind("str43210_FrequencyInputInventoryLabel_Str22", {InputInventory});
        bind("str43221_MassTotalLabel_Str22", {MassTotal});
        bind("str43232_MassInventoryLabel_Str22", {MassInventory});
        bind("str43243_VolumeTotalLabel_Str22", {VolumeTotal});
        bind("str43254_VolumeInventoryLabel_Str22", {VolumeInventory});
    }
};

static const OfferGroups<QorGroupConfigTotInvLabel> offered;
