// The user's own names of totals and inventories, which some transmitters keep.
#pragma once
#include "client/device/group/group.h"
#include <map>

/// A label by the code of its variable. The other totals of these transmitters have no label that could be read.
class QorGroupLabelMassVolToTotInv : public QorGroup {
public:
    QorGroupLabelMassVolToTotInv();
    std::map<int, CString> ReadLabels();  ///< from the device; without those that can't be read
};
