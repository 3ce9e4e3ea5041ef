/*
 * Turns an alarm into its text and into the item and bits in which the connected transmitter tells
 * it. The facts are looked up by device type and software revision; the protocol then decides
 * whether they lead to a register, an input or a field of a HART command.
 */
#include "client/device/alarms/alarmtable.h"
#include "catalogue/servers.h"
#include "client/device/connection/transmitter.h"
#include "client/texts/clienttexts.h"

namespace {
const ClientText IDS_AI_AO_SIMULATION(12219, L"A106 - AI/AO Simulation Active");  // they have no burst mode
const std::vector<ClientText> kTexts = [] {
    std::vector<ClientText> texts;
    for (const AlarmFacts& a : AllAlarms()) texts.emplace_back(a.textId, a.text);
    return texts;
}();
}  // namespace

CString GetAlarmText(Alarm alarm) {
    const auto t = Session().GetTransmitter();
    // Must come before the loop, which would return the catalogue's own text for A106.
    if (alarm == Alarm::A106 && t && t->Is("Kavikf Kavikp")) return LoadString(IDS_AI_AO_SIMULATION);
    for (const AlarmFacts& a : AllAlarms())
        if (a.alarm == alarm) return LoadString(a.textId);
    return {};
}
AlarmFacts FactsOf(Alarm alarm, const QorTransmitter& t) {
    return FactsOf(alarm, *modelOf(t.GetDeviceTypeCode()), t.GetSoftwareRevision());
}
AlarmBit AlarmBits::operator[](Alarm alarm) const {
    const auto t = Session().GetTransmitter();
    const AlarmFacts a = FactsOf(alarm, *t);
    if (!IsHartProtocol()) {
        if (a.word.mask) return {{nullptr, kRegisterBranch + Format(L"wbf30%d", a.word.number)}, a.word.mask};
        return a.input ? AlarmBit{{nullptr, QorGroup::IdOf(*a.input)}, 1, true} : AlarmBit();
    }
    // The status word goes before the status byte; where the group has no such word field, the
    // byte is tried.
    if (a.word.mask)
        if (const ItemRef word = m_words.GetField("wStatusWord" + std::to_string(a.word.number)))
            return {word, a.word.mask};
    if (!a.byte.mask) return {};
    return {bytes.GetField(ToUtf8(Format(L"byStatus%02d", a.byte.number))), a.byte.mask};
}
