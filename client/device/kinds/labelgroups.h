// The user's own names of totals and inventories, which some transmitters keep. Screens that need no group of their
// own ask QorTransmitter::GetTotalizerLabels.
#pragma once
#include "client/device/group/group.h"
#include <map>

class LabelGroup : public QorGroup {
public:
    explicit LabelGroup(const wchar_t* kind);
    static std::vector<std::unique_ptr<LabelGroup>> MakeAll();
    /// From the device, by the code of their variables. Blank ones go; those that can't be read stay as they are.
    void ReadLabels(std::map<int, CString>& labels);
};
