/*
 * Decides which alarms each status page shows, in which column and order. GetStatusColumns asks
 * the database for the page name that belongs to a severity, finds that name in kLists and calls
 * the function beside it with the connected transmitter. These functions hold the lists and vary
 * them by model, option or software revision. Several build on the columns of another, so a change
 * to one list can reach other pages.
 */
#include "client/device/alarms/statuslists.h"
#include "client/device/connection/transmitter.h"
#include "shared/qorstore/clientdatabase.h"
#include <algorithm>

namespace {
using enum Alarm;
using enum Severity;
using T = const QorTransmitter;
// The Pike and Coral Nickel pages have separate, shorter lists for such a transmitter.
bool OnlyCountsPulses(T& t) { return t.Has(Option::FrequencyInputOnly); }
// For a page that exists but has no alarms. Callers get the same empty columns as for an unknown
// page.
StatusColumns Nothing(T&) { return {}; }

// clang-format off
// ---- The earlier generation

template <int RevisionWithA028>
StatusColumns CriticalEarlier(T& t) {
    StatusColumns c{{A001, A002, A003, A004, A005, A006, A008, A009, A010, A011, A012, A013, A014},
                    {A016, A017, A018, A019, A020, A021, A022, A023, A024, A025, A026, A027}};
    // The template argument is the first software revision that shows A028. With 41, revision 40
    // gets 12 alarms in the right column and revision 41 gets 13. A Cobalt never gets it,
    // whichever page the database names.
    if (!t.Is("Cobalt") && t.GetSoftwareRevision() >= RevisionWithA028) c.right.push_back(A028);
    return c;
}
StatusColumns OperationalDefault(T&) {
    return {{A100, A101, A102, A103, A104, A105, A110, A111, A115, A116, A117, A118}};
}
StatusColumns OperationalIS(T&) {
    // The left column is also used by the ConfigIO, Pike and Coral Nickel pages, so an alarm added
    // here appears there too. The right column is this page's own.
    return {{A100, A101, A102, A103, A104, A105, A110, A111, A113, A114, A115, A116, A117}, {A118}};
}
// Replaces the right column instead of adding to it, which is why A118 is named again.
StatusColumns OperationalConfigIO(T& t) { return {OperationalIS(t).left, {A118, A119}}; }
StatusColumns InformationalDefault(T&) { return {{A106, A107, A108, A109, A112, DiscreteOutput1}}; }
StatusColumns InformationalConfigIO(T&) {
    return {{A106, A107, A108, A109, A112, DiscreteOutput1, DiscreteOutput2, DiscreteInput1}};
}

StatusColumns CriticalPike(T& t) {
    // Three alarms remain when only pulses are counted. Otherwise the argument 0 lets A028 in
    // without waiting for a later revision.
    return OnlyCountsPulses(t) ? StatusColumns{{A018, A019, A027}} : CriticalEarlier<0>(t);
}
StatusColumns OperationalPike(T& t) {
    if (OnlyCountsPulses(t)) return {{A100, A101, A110, A111, A113, A114, A118, A119, A122, A125, A126, A127, A128}};
    return {OperationalIS(t).left, {A118, A119, A122, A125, A126, A127, A128}};
}
StatusColumns InformationalPike(T& t) {
    // Compared with the full list, A112 and the five discrete events are left out, and the outputs
    // move into the one column.
    if (OnlyCountsPulses(t))
        return {{A106, A107, A130, DiscreteInput1, DiscreteInput2, DiscreteOutput1, DiscreteOutput2, DiscreteOutput3}};
    return {{A106, A107, A112, A130, DiscreteEvent1, DiscreteEvent2, DiscreteEvent3, DiscreteEvent4, DiscreteEvent5,
             DiscreteInput1, DiscreteInput2},
            {DiscreteOutput1, DiscreteOutput2, DiscreteOutput3}};
}

// ---- The later generation

std::vector<Alarm> AndEvents(std::vector<Alarm> column) {
    // The events go to the end of the column, in this order. An empty column gives just the five
    // events.
    column.insert(column.end(), {DiscreteEvent1, DiscreteEvent2, DiscreteEvent3, DiscreteEvent4, DiscreteEvent5});
    return column;
}
StatusColumns CriticalFjorda(T& t) {
    // Only the left column is borrowed. A028 would be added to the right one, so the rule about
    // revisions has no effect here.
    return {CriticalEarlier<0>(t).left, {A016, A017, A020, A021, A027, A029, A030, A031, A032, A033}};
}
StatusColumns OperationalFjorda(T& t) {
    // Safe outputs add A113 and A114; the rest is the same in both lists.
    if (t.HasSafeOutputs()) return {{A100, A101, A102, A104, A105, A110, A111, A113, A114, A115, A118, A131}};
    return {{A100, A101, A102, A104, A105, A110, A111, A115, A118, A131}};
}
StatusColumns InformationalFjorda(T&) { return {AndEvents({A106, A107, A132, A133, DiscreteInput1, DiscreteOutput1})}; }

StatusColumns CriticalNickel(T&) {
    // A028 is fixed in this list: neither model nor revision is asked, unlike in CriticalEarlier.
    return {{A001, A002, A003, A004, A005, A006, A008, A009, A010, A011, A012, A013, A014, A016, A017},
            {A018, A019, A020, A021, A022, A023, A024, A025, A026, A027, A028, A031, A032, A033}};
}
StatusColumns OperationalDefaultNickel(T& t) {
    // A Kavika shows A116, A117 and A118 as well. Where the other list lacks A116 and A117,
    // GetFaults still adds them for a Veyra that measures flow.
    if (t.Is("Kavika")) return {{A100, A101, A102, A103, A104, A105, A110, A111, A115, A116, A117, A118, A131}};
    return {{A100, A101, A102, A103, A104, A105, A110, A111, A115, A131}};
}
StatusColumns OperationalISNickel(T&) {
    return {{A100, A101, A102, A103, A104, A105, A110, A111, A113, A114, A115, A116, A117, A118, A131}};
}
StatusColumns OperationalCIONickel(T&) {
    // Has A119 in addition to the alarms of OperationalISNickel, and puts A131 in the second
    // column.
    return {{A100, A101, A102, A103, A104, A105, A110, A111, A113, A114, A115, A116, A117, A118, A119}, {A131}};
}
StatusColumns OperationalCoralNickel(T& t) {
    // Both lists are those of OperationalPike with A124 added; the second has A131 too.
    if (OnlyCountsPulses(t))
        return {{A100, A101, A110, A111, A113, A114, A118, A119, A122, A124, A125, A126, A127, A128}};
    return {OperationalIS(t).left, {A118, A119, A122, A124, A125, A126, A131, A127, A128}};
}
StatusColumns InformationalDefaultNickel(T& t) {
    // The only difference is A120 and A121, which the CIO page shows for every model.
    if (t.Is("Kavika Kaviki")) return {{A106, A107, A108, A109, A112, A120, A121, A132}, AndEvents({DiscreteOutput1})};
    return {{A106, A107, A108, A109, A112, A132}, AndEvents({DiscreteOutput1})};
}
StatusColumns InformationalCIONickel(T&) {
    return {{A106, A107, A108, A109, A112, A120, A121, A132},
            AndEvents({DiscreteInput1, DiscreteOutput1, DiscreteOutput2})};
}
StatusColumns InformationalCoralNickel(T& t) {
    StatusColumns c{{A106, A107, A108, A109, A112, A120, A121, A129, A130, A132}, AndEvents({})};
    // Replaces both columns, so it must stand before the inserts below. A pulse counter ends with
    // 10 alarms on the left and just A134 and A135 on the right; others get 15 and 7, the events
    // among them.
    if (OnlyCountsPulses(t)) c = {{A106, A107, A129, A130, A132}};
    c.left.insert(c.left.end(), {DiscreteInput1, DiscreteInput2, DiscreteOutput1, DiscreteOutput2, DiscreteOutput3});
    c.right.insert(c.right.end(), {A134, A135});
    return c;
}

// ---- The Ostra line

StatusColumns CriticalTarn(T&) {
    return {{TransmitterFailure, SensorFailure, EepromError, RamError, NotConfigured, InputOverrange,
             TemperatureOverrange, DensityOverrange},
            {Initializing, CalibrationFailure, ZeroTooHigh, ZeroTooLow, ZeroTooNoisy, SecurityBreach}};
}
StatusColumns OperationalTarn(T&) {
    return {{SlugFlow, FrequencySaturated, Milliamp1Saturated, Milliamp2Saturated, Milliamp1Fixed},
            {Milliamp2Fixed, DisplayReadbackError, DataLossPossible, CalibrationInProgress, DriveOverrange}};
}
StatusColumns InformationalTarn(T&) {
    return {{BurstMode, Event1, Event2, ErrorCleared, PowerReset, PressureInputError, RealTimeInterruptFailure}};
}
StatusColumns CriticalSorn(T&) {
    // Several entries are Sorn's own alarms, such as SornMassFlowOverrange, where CriticalTarn has
    // the general InputOverrange. Keep them apart when copying between the lists.
    return {{TransmitterFailure, SensorFailure, EepromError, SornRtdError, NotConfigured, SornMassFlowOverrange,
             Initializing, SornRawFlowOverflow},
            {SornVolumeFlowOverrange, TemperatureOverrange, DensityOverrange, CalibrationFailure, SornRawZeroOverflow}};
}
StatusColumns OperationalSorn(T&) {
    return {{SlugFlow, SornFrequencySaturated, Milliamp1Saturated, Milliamp1Fixed},
            {SornFrequencyFixed, SornDataLossPossible, CalibrationInProgress, DriveOverrange}};
}
StatusColumns CriticalWend(T&) {
    return {{SensorFailure, EepromError, RamError, NotConfigured, InputOverrange, ZeroTooHigh, ZeroTooLow},
            {ZeroTooNoisy, TemperatureOverrange, CalibrationFailure, WendCalibrationFailure0, WendCalibrationFailure200}};
}
StatusColumns OperationalWend(T&) { return {{FrequencySaturated}}; }
// clang-format on

constexpr StatusList kLists[] = {
    {"StatusPageCriticalDefault", Critical, CriticalEarlier<41>},
    {"StatusPageCriticalCobalt", Critical, CriticalEarlier<41>},
    {"StatusPageCriticalFieldbus", Critical, CriticalEarlier<41>},
    {"StatusPageCriticalIS", Critical, CriticalEarlier<37>},
    {"StatusPageCriticalConfigIO", Critical, CriticalEarlier<37>},
    {"StatusPageCriticalPike", Critical, CriticalPike},
    {"StatusPageCriticalFjorda", Critical, CriticalFjorda},
    {"StatusPageCriticalDefaultNickel", Critical, CriticalNickel},
    {"StatusPageCriticalTarn", Critical, CriticalTarn},
    {"StatusPageCriticalSorn", Critical, CriticalSorn},
    {"StatusPageCriticalWend", Critical, CriticalWend},

    {"StatusPageOperationalDefault", Operational, OperationalDefault},
    {"StatusPageOperationalCobalt", Operational, OperationalDefault},
    {"StatusPageOperationalFieldbus", Operational, OperationalDefault},
    {"StatusPageOperationalIS", Operational, OperationalIS},
    {"StatusPageOperationalConfigIO", Operational, OperationalConfigIO},
    {"StatusPageOperationalPike", Operational, OperationalPike},
    {"StatusPageOperationalFjorda", Operational, OperationalFjorda},
    {"StatusPageOperationalDefaultNickel", Operational, OperationalDefaultNickel},
    {"StatusPageOperationalISNickel", Operational, OperationalISNickel},
    {"StatusPageOperationalCIONickel", Operational, OperationalCIONickel},
    {"StatusPageOperationalCoralNickel", Operational, OperationalCoralNickel},
    {"StatusPageOperationalTarn", Operational, OperationalTarn},
    {"StatusPageOperationalSorn", Operational, OperationalSorn},
    {"StatusPageOperationalWend", Operational, OperationalWend},

    {"StatusPageInformationalDefault", Informational, InformationalDefault},
    {"StatusPageInformationalCobalt", Informational, InformationalDefault},
    {"StatusPageInformationalFieldbus", Informational, InformationalDefault},
    {"StatusPageInformationalIS", Informational, InformationalDefault},
    {"StatusPageInformationalConfigIO", Informational, InformationalConfigIO},
    {"StatusPageInformationalPike", Informational, InformationalPike},
    {"StatusPageInformationalFjorda", Informational, InformationalFjorda},
    {"StatusPageInformationalDefaultNickel", Informational, InformationalDefaultNickel},
    {"StatusPageInformationalCIONickel", Informational, InformationalCIONickel},
    {"StatusPageInformationalCoralNickel", Informational, InformationalCoralNickel},
    {"StatusPageInformationalTarn", Informational, InformationalTarn},
    {"StatusPageInformationalSorn", Informational, Nothing},
    {"StatusPageInformationalWend", Informational, Nothing},
};
}  // namespace

// The span refers to a constant table, so it stays valid, and it can be asked for without a
// transmitter.
std::span<const StatusList> AllStatusLists() { return kLists; }
StatusColumns GetStatusColumns(Severity severity) {
    // Indexed by the value of the severity, so the order must follow that of the Severity
    // enumerators.
    constexpr const wchar_t* kScreens[] = {L"StatusPageCritical", L"StatusPageOperational", L"StatusPageInformational"};
    const auto t = Session().GetTransmitter();
    const ClientDatabase* database = Session().GetClientDatabase();
    CString page;
    // Without a transmitter, a database or a row for the category there are no columns, and
    // callers see no error.
    if (!t || !database ||
        !database->GetFieldValue(L"Screens", L"Name", page, {{L"CategoryName", kScreens[int(severity)]}}))
        return {};
    // The name must match exactly. For example, StatusPageCriticalPike leads to CriticalPike,
    // while a name that is not in kLists gives empty columns. A new page in the database therefore
    // needs an entry there.
    const auto list = std::ranges::find(kLists, ToUtf8(page), &StatusList::page);
    return list == std::end(kLists) ? StatusColumns() : list->columns(*t);
}
