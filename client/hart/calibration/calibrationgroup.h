// The base of this room's groups: they all show status bits.
#pragma once
#include "client/device/alarms/alarmtable.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/groupbase.h"

// The using lines let derived templates reach these names, which lie in a base that depends on
// Kind.
template <class Kind>
class HartCalibrationGroup : public Kind {
protected:
    using Kind::bind;
    using Kind::execute;
    using Kind::item;
    using Kind::refresh;
    using Kind::whole;

    // m_bits knows which item carries the alarm and at which bit, so callers name just the alarm.
    template <class Show = ShowStatusBit>
    void BindBit(Alarm alarm, ControlId control) {
        const AlarmBit bit = m_bits[alarm];
        bind(bit.item, {control}, bit.GetDisplay<Show>());
    }

    AlarmBits m_bits{*this};
};
