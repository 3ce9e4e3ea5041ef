// The catalogue's alarms in the user's language and for the connected transmitter.
#pragma once
#include "catalogue/alarms.h"
#include "platform/base/text.h"

class QorTransmitter;

CString GetAlarmText(Alarm);  ///< empty for a code that no alarm has
AlarmFacts FindAlarmBit(Alarm, const QorTransmitter&);
