#include "client/device/kinds/labelgroups.h"
#include "catalogue/openregisters.h"

static constexpr struct {
    std::wstring_view kind;
    int variable;
    Register item;
} kLabels[] = {
    {LabelKind::MassVolume, 2, "str43221_MassTotalLabel_Str22"},
    {LabelKind::MassVolume, 4, "str43232_MassInventoryLabel_Str22"},
    {LabelKind::MassVolume, 6, "str43243_VolumeTotalLabel_Str22"},
    {LabelKind::MassVolume, 7, "str43254_VolumeInventoryLabel_Str22"},
    {LabelKind::EdMassVolume, 27, Open("str3xxxx_EDNetMassTotalLabel_Str22")},
    {LabelKind::EdMassVolume, 28, Open("str3xxxx_EDNetMassInventoryLabel_Str22")},
    {LabelKind::EdMassVolume, 30, Open("str3xxxx_EDNetVolumeTotalLabel_Str22")},
    {LabelKind::EdMassVolume, 31, Open("str3xxxx_EDNetVolumeInventoryLabel_Str22")},
    {LabelKind::EdStandardFrequency, 24, Open("str3xxxx_EDStandardVolumeTotalLabel_Str22")},
    {LabelKind::EdStandardFrequency, 25, Open("str3xxxx_EDStandardVolumeInventoryLabel_Str22")},
    {LabelKind::EdStandardFrequency, 92, "str43199_FrequencyInputTotalLabel_Str22"},
    {LabelKind::EdStandardFrequency, 93, "str43210_FrequencyInputInventoryLabel_Str22"},
    {LabelKind::ApiGas, 63, Open("str3xxxx_GasStandardVolumeTotalLabel_Str22")},
    {LabelKind::ApiGas, 64, Open("str3xxxx_GasStandardVolumeInventoryLabel_Str22")},
    {LabelKind::ApiGas, 17, Open("str3xxxx_APICorrectedVolumeTotalLabel_Str22")},
    {LabelKind::ApiGas, 18, Open("str3xxxx_APICorrectedVolumeInventoryLabel_Str22")},
};

LabelGroup::LabelGroup(const wchar_t* kind) : QorGroup(GroupKind{kind}) {
    for (auto& label : kLabels)
        if (label.kind == kind) bind(label.item);
}
void LabelGroup::ReadLabels(std::map<int, CString>& labels) {
    if (ReadAllItems()) return;
    for (auto& label : kLabels) {
        const ClientSideItem* item = FindItem(label.item);
        if (!item || item->GetValue().vt != VT_BSTR) continue;
        if (CString text; !item->GetValueText(text)) labels[label.variable] = text;
        if (labels[label.variable].empty()) labels.erase(label.variable);
    }
}
