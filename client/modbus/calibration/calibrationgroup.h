// The base of this room's groups: they show status bits, and have buttons that write.
#pragma once
#include "catalogue/openregisters.h"
#include "catalogue/servers.h"
#include "client/device/alarms/alarmtable.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/device/kinds/groupbase.h"

template <class Kind>
class CalibrationGroup : public Kind {
protected:
    using Kind::bind;

    template <class Show = ShowStatusBit>
    void BindBit(Alarm alarm, ControlId control) {
        const AlarmBit bit = m_bits[alarm];
        bind(bit.item, {control}, bit.GetDisplay<Show>());
    }
    /// The Ostra family has no status words.
    void BindBit(Alarm alarm, Alarm ofOstra, ControlId control) {
        BindBit(Session().GetTransmitter()->IsOstra() ? ofOstra : alarm, control);
    }
    /// Never read. Without its number the buttons are disabled, and the screen says why.
    void BindAction(Register target, Controls buttons) {
        if (ClientSideItem* item = bind(target, buttons)) {
            item->controls.clear();
            item->isActive = item->isValueRequired = false;
        }
    }
    template <class T>
    DWORD Send(Register target, T value) {
        return this->WriteItem(this->FindItem(target), VARIANT(value));
    }

private:
    AlarmBits m_bits{*this};
};
