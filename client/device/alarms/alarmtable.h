// The catalogue's alarms in the user's language, and where the connected transmitter tells them.
#pragma once
#include "catalogue/alarms.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"

class QorTransmitter;

CString GetAlarmText(Alarm);  ///< empty for a code that no alarm has
AlarmFacts FactsOf(Alarm, const QorTransmitter&);

struct AlarmBit {
    ItemRef item;  ///< empty: the transmitter doesn't tell this alarm
    DWORD mask = 0;
    bool isWholeItem = false;  ///< the item is the bit
    template <class Show = ShowStatusBit>
    DisplayPtr GetDisplay() const {
        return isWholeItem ? DisplayPtr() : DisplayPtr(Show(mask));
    }
};
/// As a group sees them.
class AlarmBits {
public:
    explicit AlarmBits(QorGroup& group) : bytes(group), m_words(group) {}
    AlarmBit operator[](Alarm) const;
    C048_ReadAddlTransmitterStatus bytes;

private:
    C215_ReadAddlDiagnostic m_words;
};
