// The base of this room's groups: they all show status bits.
#pragma once
#include "client/device/alarms/alarmtable.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/device/kinds/groupbase.h"
#include <string>

template <class Kind>
class HartCalibrationGroup : public Kind {
protected:
    using Kind::bind;
    using Kind::execute;
    using Kind::item;
    using Kind::refresh;
    using Kind::whole;

    template <class Show = ShowStatusBit>
    void BindBit(Alarm alarm, ControlId control) {
        const auto t = Session().GetTransmitter();
        const AlarmFacts facts = FindAlarmBit(alarm, *t);
        const auto [byte, word] = std::pair(facts.byte, facts.word);
        if (!t->IsLaterGeneration())
            bind(m_status.GetField((byte.number < 10 ? "byStatus0" : "byStatus") + std::to_string(byte.number)),
                 {control}, Show(byte.mask));
        else if (const ItemRef words = item(Opc::StatusWords))
            bind(words.command->GetField("wStatusWord" + std::to_string(word.number)), {control}, Show(word.mask));
    }

    C048_ReadAddlTransmitterStatus m_status{*this};
};
