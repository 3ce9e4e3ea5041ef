// What the screens with totals share.
#pragma once
#include "platform/ui/dialog.h"

class QorTransmitter;

bool HasGasVolume(const QorTransmitter&);
bool ShowsGasVolume(const QorTransmitter&);  ///< in the place of the liquid's
/// A total's heading: the user's own name for it, if the transmitter keeps one.
void ShowTotalLabel(CDialog&, const QorTransmitter&, int control, int variable, const wchar_t* otherwise);
struct OwnLabel {
    int control, variable;
};
void ReadTotalLabels(CWnd&, const std::vector<OwnLabel>&);  ///< the same, once, for a screen that opens
/// What a flow is counted in: "lb" of "lb/min".
CString TotalUnitOf(const CString& flowUnit);
