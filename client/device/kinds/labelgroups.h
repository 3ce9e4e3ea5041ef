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
    /// From the device, by the code of their variables. Blank ones go; those that can't be read stay as they are.
    void ReadLabels(std::map<int, CString>& labels);

protected:
    explicit LabelGroup(const wchar_t* kind);
};

struct QorGroupLabelMassVolToTotInv : LabelGroup {
    QorGroupLabelMassVolToTotInv() : LabelGroup(LabelKind::MassVolume) {}
};

struct QorGroupLabelEDMassVolToTotInv : LabelGroup {
    QorGroupLabelEDMassVolToTotInv() : LabelGroup(LabelKind::EdMassVolume) {}
};

struct QorGroupLabelEDStdVolFrequency : LabelGroup {
    QorGroupLabelEDStdVolFrequency() : LabelGroup(LabelKind::EdStandardFrequency) {}
};

struct QorGroupLabelAPIGasVolToTotInv : LabelGroup {
    QorGroupLabelAPIGasVolToTotInv() : LabelGroup(LabelKind::ApiGas) {}
};
