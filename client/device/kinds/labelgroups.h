// The user's own names of totals and inventories, which some transmitters keep. Screens that need no group of their
// own ask QorTransmitter::GetTotalizerLabels.
#pragma once
#include "client/device/group/group.h"
#include <map>

namespace LabelKind {
inline constexpr const wchar_t *MassVolume = L"H_MOSFLOW_TO_TOT_INVN_LABEL",
                               *EdMassVolume = L"H_ED_MOSFLOW_TO_TOT_INVN_LABEL",
                               *EdStandardFrequency = L"H_ED_STD_MOSFLOW_TO_TOT_INVN_LABEL",
                               *ApiGas = L"H_API_MOSFLOW_TO_TOT_INVN_LABEL";
}

class LabelGroup : public QorGroup {
public:
    /// From the device, by the code of their variables; without those that are blank or can't be read.
    void ReadLabels(std::map<int, CString>& labels);

protected:
    explicit LabelGroup(const wchar_t* kind);
    int GetLabel(int variable, CString& out) const;  ///< 1, and `out` as it was, when there is none
};

struct QorGroupLabelMassVolToTotInv : LabelGroup {
    QorGroupLabelMassVolToTotInv() : LabelGroup(LabelKind::MassVolume) {}
    int GetMassTotalLabel(CString& out) const { return GetLabel(2, out); }
    int GetMassInventoryLabel(CString& out) const { return GetLabel(4, out); }
    int GetVolumeTotalLabel(CString& out) const { return GetLabel(6, out); }
    int GetVolumeInventoryLabel(CString& out) const { return GetLabel(7, out); }
};

struct QorGroupLabelEDMassVolToTotInv : LabelGroup {
    QorGroupLabelEDMassVolToTotInv() : LabelGroup(LabelKind::EdMassVolume) {}
    int GetEDNetMassTotalLabel(CString& out) const { return GetLabel(27, out); }
    int GetEDNetMassInventoryLabel(CString& out) const { return GetLabel(28, out); }
    int GetEDNetVolumeTotalLabel(CString& out) const { return GetLabel(30, out); }
    int GetEDNetVolumeInventoryLabel(CString& out) const { return GetLabel(31, out); }
};

struct QorGroupLabelEDStdVolFrequency : LabelGroup {
    QorGroupLabelEDStdVolFrequency() : LabelGroup(LabelKind::EdStandardFrequency) {}
    int GetEDStandardVolumeTotalLabel(CString& out) const { return GetLabel(24, out); }
    int GetEDStandardVolumeInventoryLabel(CString& out) const { return GetLabel(25, out); }
    int GetFrequencyInputTotalLabel(CString& out) const { return GetLabel(92, out); }
    int GetFrequencyInputInventoryLabel(CString& out) const { return GetLabel(93, out); }
};

struct QorGroupLabelAPIGasVolToTotInv : LabelGroup {
    QorGroupLabelAPIGasVolToTotInv() : LabelGroup(LabelKind::ApiGas) {}
    int GetGasStandardVolumeTotalLabel(CString& out) const { return GetLabel(63, out); }
    int GetGasStandardVolumeInventoryLabel(CString& out) const { return GetLabel(64, out); }
    int GetAPICorrectedVolumeTotalLabel(CString& out) const { return GetLabel(17, out); }
    int GetAPICorrectedVolumeInventoryLabel(CString& out) const { return GetLabel(18, out); }
};
