/*
 * Reads the texts a user has given to totals and inventories out of the transmitter and files them
 * by variable code. One table ties group kind, item and variable together: the constructor binds
 * the rows of its kind, and ReadLabels walks the same table to carry values into the caller's map.
 * MakeAll builds one group per kind, so their ReadLabels calls can fill one map in turn.
 */
#include "client/device/kinds/labelgroups.h"
#include "catalogue/openregisters.h"
#include "catalogue/variables.h"

namespace {
constexpr const wchar_t *kMassVolume = L"H_MOSFLOW_TO_TOT_INVN_LABEL",
                        *kEdMassVolume = L"H_ED_MOSFLOW_TO_TOT_INVN_LABEL",
                        *kEdStandardFrequency = L"H_ED_STD_MOSFLOW_TO_TOT_INVN_LABEL",
                        *kApiGas = L"H_API_MOSFLOW_TO_TOT_INVN_LABEL";

// A new label of a known kind needs just a row here, but a new kind must also go into the list in
// MakeAll, or no group is made for it.
constexpr struct {
    std::wstring_view kind;
    int variable;
    Register item;
} kLabels[] = {
    {kMassVolume, Variable::MassTotal, "str43221_MassTotalLabel_Str22"},
    {kMassVolume, Variable::MassInventory, "str43232_MassInventoryLabel_Str22"},
    {kMassVolume, Variable::VolumeTotal, "str43243_VolumeTotalLabel_Str22"},
    {kMassVolume, Variable::VolumeInventory, "str43254_VolumeInventoryLabel_Str22"},
    {kEdMassVolume, Variable::EdNetMassTotal, Open("str3xxxx_EDNetMassTotalLabel_Str22")},
    {kEdMassVolume, Variable::EdNetMassInventory, Open("str3xxxx_EDNetMassInventoryLabel_Str22")},
    {kEdMassVolume, Variable::EdNetVolumeTotal, Open("str3xxxx_EDNetVolumeTotalLabel_Str22")},
    {kEdMassVolume, Variable::EdNetVolumeInventory, Open("str3xxxx_EDNetVolumeInventoryLabel_Str22")},
    {kEdStandardFrequency, Variable::EdStandardVolumeTotal, Open("str3xxxx_EDStandardVolumeTotalLabel_Str22")},
    {kEdStandardFrequency, Variable::EdStandardVolumeInventory, Open("str3xxxx_EDStandardVolumeInventoryLabel_Str22")},
    {kEdStandardFrequency, Variable::FrequencyInputTotal, "str43199_FrequencyInputTotalLabel_Str22"},
    {kEdStandardFrequency, Variable::FrequencyInputInventory, "str43210_FrequencyInputInventoryLabel_Str22"},
    {kApiGas, Variable::GasVolumeTotal, Open("str3xxxx_GasStandardVolumeTotalLabel_Str22")},
    {kApiGas, Variable::GasVolumeInventory, Open("str3xxxx_GasStandardVolumeInventoryLabel_Str22")},
    {kApiGas, Variable::ApiVolumeTotal, Open("str3xxxx_APICorrectedVolumeTotalLabel_Str22")},
    {kApiGas, Variable::ApiVolumeInventory, Open("str3xxxx_APICorrectedVolumeInventoryLabel_Str22")},
};
}  // namespace

// The kind is compared by its characters, not by pointer. One that matches no row binds nothing.
LabelGroup::LabelGroup(const wchar_t* kind) : QorGroup(GroupKind{kind}) {
    for (auto& label : kLabels)
        if (label.kind == kind) bind(label.item);
}
std::vector<std::unique_ptr<LabelGroup>> LabelGroup::MakeAll() {
    std::vector<std::unique_ptr<LabelGroup>> groups;
    for (const wchar_t* kind : {kMassVolume, kEdMassVolume, kEdStandardFrequency, kApiGas})
        groups.push_back(std::make_unique<LabelGroup>(kind));
    return groups;
}
void LabelGroup::ReadLabels(std::map<int, CString>& labels) {
    // A failed read leaves the whole map as it was.
    if (ReadAllItems()) return;
    for (auto& label : kLabels) {
        const ClientSideItem* item = FindItem(label.item);
        if (!item || item->GetValue().vt != VT_BSTR) continue;
        if (CString text; !item->GetValueText(text)) labels[label.variable] = text;
        // The subscript makes an empty entry if the text could not be fetched and none was there
        // before, so this removes that one too. With "Batch" in the map, a blank text erases it
        // and a failed fetch keeps it.
        if (labels[label.variable].empty()) labels.erase(label.variable);
    }
}
