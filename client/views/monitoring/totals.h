// What the screens with totals share.
#pragma once
#include "platform/ui/dialog.h"

class QorTransmitter;

bool HasGasVolume(const QorTransmitter&);
bool ShowsGasVolume(const QorTransmitter&);  ///< in the place of the liquid's
/// A total's heading: the user's own name for it, if the transmitter keeps one, else the template's text.
void ShowTotalLabel(CDialog&, int control, int variable);
/// What a flow is counted in: "lb" of "lb/min".
CString TotalUnitOf(const CString& flowUnit);
