#include "client/device/kinds/labelgroups.h"
#include "catalogue/openregisters.h"
#include "client/device/kinds/groupbase.h"

static constexpr struct {
    int kind, variable;
    Register item;
} kLabels[] = {
    {125, 2, "str43221_MassTotalLabel_Str22"},
    {125, 4, "str43232_MassInventoryLabel_Str22"},
    {125, 6, "str43243_VolumeTotalLabel_Str22"},
    {125, 7, "str43254_VolumeInventoryLabel_Str22"},
    {126, 27, Open("str3xxxx_EDNetMassTotalLabel_Str22")},
    {126, 28, Open("str3xxxx_EDNetMassInventoryLabel_Str22")},
    {126, 30, Open("str3xxxx_EDNetVolumeTotalLabel_Str22")},
    {126, 31, Open("str3xxxx_EDNetVolumeInventoryLabel_Str22")},
    {127, 24, Open("str3xxxx_EDStandardVolumeTotalLabel_Str22")},
    {127, 25, Open("str3xxxx_EDStandardVolumeInventoryLabel_Str22")},
    {127, 92, "str43199_FrequencyInputTotalLabel_Str22"},
    {127, 93, "str43210_FrequencyInputInventoryLabel_Str22"},
    {128, 63, Open("str3xxxx_GasStandardVolumeTotalLabel_Str22")},
    {128, 64, Open("str3xxxx_GasStandardVolumeInventoryLabel_Str22")},
    {128, 17, Open("str3xxxx_APICorrectedVolumeTotalLabel_Str22")},
    {128, 18, Open("str3xxxx_APICorrectedVolumeInventoryLabel_Str22")},
};

LabelGroup::LabelGroup(int kind) : QorGroup(FindGroupKind(kind)) {
    SetInitialActive(false);  // no screen follows a change of them
    for (auto& label : kLabels)
        if (label.kind == kind) bind(label.item);
}
int LabelGroup::GetLabel(int variable, CString& out) const {
    for (auto& label : kLabels)
        if (const ClientSideItem* item = label.variable == variable ? FindItem(label.item) : nullptr)
            return item->GetValue().vt != VT_BSTR || item->GetValueText(out);
    return 1;
}
void LabelGroup::ReadLabels(std::map<int, CString>& labels) {
    if (ReadAllItems()) return;
    for (auto& label : kLabels)
        if (CString text; !GetLabel(label.variable, text) && !text.empty()) labels[label.variable] = text;
}
