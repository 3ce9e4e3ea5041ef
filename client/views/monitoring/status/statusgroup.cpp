#include "client/views/monitoring/status/statusgroup.h"
#include "client/device/alarms/alarmtable.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/device/group/missingnumbers.h"
#include "client/views/monitoring/status/status.h"

/// By severity.
static constexpr GroupKind kKinds[] = {
    {L"STATUS_CRITICAL_DEFAULT", true},
    {L"STATUS_OPERATIONAL_DEFAULT", true},
    {L"STATUS_INFORMATIONAL_DEFAULT", true},
};

StatusGroup::StatusGroup(const StatusList& list, const QorTransmitter& t) : QorGroup(kKinds[int(list.severity)]) {
    const StatusColumns columns = list.columns(t);
    for (const std::vector<Alarm>* column : {&columns.left, &columns.right}) {
        int place = column == &columns.right;
        for (const Alarm alarm : *column) {
            const auto light = StatusDialog::Id(StatusDialog::kLights[place]);
            const AlarmFacts facts = FindAlarmBit(alarm, t);
            if (IsHart() ? BindOverHart(facts, light, t) : BindOverModbus(facts, light))
                m_lights.push_back({light, alarm});
            place += 2;
        }
    }
}

bool StatusGroup::BindOverHart(const AlarmFacts& a, ControlId light, const QorTransmitter& t) {
    const bool isEvent = a.alarm >= Alarm::DiscreteEvent1 && a.alarm <= Alarm::DiscreteEvent5;
    if (a.word.mask && t.IsLaterGeneration() && (!isEvent || t.HasEnhancedCore()))
        if (const ItemRef words = item(Opc::StatusWords))
            return bind(words.command->GetField("wStatusWord" + std::to_string(a.word.number)), {light},
                        ShowStatusBit{a.word.mask});
    return a.byte.mask &&
           bind(m_bytes.GetField(ToUtf8(Format(L"byStatus%02d", a.byte.number))), {light}, ShowStatusBit{a.byte.mask});
}
bool StatusGroup::BindOverModbus(const AlarmFacts& a, ControlId light) {
    constexpr Register kWords[] = {"wbf30419", "wbf30420", "wbf30421", "wbf30422", "wbf30423", "wbf30424", "wbf30433"};
    for (const Register word : kWords)
        if (registerFacts(word.name).number == a.word.number) return bind(word, {light}, ShowStatusBit{a.word.mask});
    return a.input && (bind(*a.input, {light}) || LacksNumber(GetShortName(IdOf(*a.input))));
}
