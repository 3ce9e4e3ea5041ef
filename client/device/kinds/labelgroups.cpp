#include "client/device/kinds/labelgroups.h"
#include "client/device/kinds/groupbase.h"

static constexpr struct {
    int variable;
    Register item;
} kLabels[] = {
    {2, "str43221_MassTotalLabel_Str22"},
    {4, "str43232_MassInventoryLabel_Str22"},
    {6, "str43243_VolumeTotalLabel_Str22"},
    {7, "str43254_VolumeInventoryLabel_Str22"},
    {92, "str43199_FrequencyInputTotalLabel_Str22"},
    {93, "str43210_FrequencyInputInventoryLabel_Str22"},
};

QorGroupLabelMassVolToTotInv::QorGroupLabelMassVolToTotInv() : QorGroup(FindGroupKind(125)) {
    for (auto& label : kLabels) bind(label.item);
}
std::map<int, CString> QorGroupLabelMassVolToTotInv::ReadLabels() {
    std::map<int, CString> labels;
    if (ReadAllItems()) return labels;
    for (auto& label : kLabels)
        if (const ClientSideItem* item = FindItem(label.item)) item->GetValueText(labels[label.variable]);
    return labels;
}
