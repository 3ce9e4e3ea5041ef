/*
 * Reads the stored samples of the transmitter's current trigger and writes them to a log file as a
 * table. ReadCapture collects the facts, then the slots, then the units of the slots' variables;
 * WriteCapture takes that result and fetches the sample values themselves, one row at a time. Both
 * ask a callback whether to go on, so a long transfer can be stopped between steps.
 */
#include "client/logging/files/capturefile.h"
#include "catalogue/servers.h"
#include "catalogue/units.h"
#include "catalogue/variables.h"
#include "client/device/access/busy.h"
#include "client/device/connection/session.h"
#include "client/device/displays/displays.h"
#include "client/logging/texts.h"
#include "client/shell/screen/unknownunit.h"
#include "platform/base/locale.h"
#include "platform/base/time.h"
#include "shared/qortools/itemnames.h"
#include <array>
#include <bit>
#include <set>

// On a failed read the error is returned and the caller's facts stay as they were. Given a
// Capture, only its CaptureFacts part is assigned; slots and units are not touched.
DWORD ReadCaptureFacts(DeviceDataLoggerGroup& group, CaptureFacts& facts) {
    const auto item = [&](Register r) { return group.FindItem(r); };
    ClientSideItem *trigger = item("w42800_TriggerIndex"), *start = item("dw42821_TriggerDataStorageStarted"),
                   *rate = item("w42806_StorageRate");
    if (const DWORD r = group.ReadItems(std::array{trigger, start, rate, item("w42807_NumSamplesInBuffer")})) return r;
    DWORD exchanged = 0;  // its halves, as of every 32-bit register
    start->GetULongValue(exchanged);
    // Rotating by 16 bits swaps the halves, so 0x56781234 as read becomes 0x12345678. The rate
    // counts in steps of 10 ms: a register value of 5 gives 50 ms between samples.
    facts = {.trigger = QorGroup::ValueOf(trigger),
             .sampleCount = group.GetSampleCount(),
             .start = std::rotl(exchanged, 16),
             .stepMs = 10 * QorGroup::ValueOf(rate, 0)};
    return 0;
}

CString GetVariableName(int code) {
    // The number in parentheses is put in first, to remain as the name where the lookup supplies
    // none.
    CString name = Format(L"(%d)", code);
    Session().Find(L"ProcessVariable", L"Name", code, name);
    return name;
}

/// Of the register that tells the variable's unit; empty when that is fixed.
static CString GetUnitId(int variable) {
    CString name;
    Session().Find(L"ProcessVariable", L"UnitsRegisterName", variable, name);
    return name.empty() ? name : QorUtility::ExpandRegisterName(name, kRegisterBranch);
}
/// Together, since registers travel in blocks. Should one be refused, it spoils that for the others.
static void ReadUnitItems(QorGroup& group, const std::set<CString>& ids) {
    std::vector<std::unique_ptr<ClientSideItem>> missing;
    for (const CString& id : ids)
        if (!group.FindItem(id)) missing.emplace_back(new ClientSideItem(&group, id))->isActive = false;
    // ReadUnits looks these items up by id after the read, so they have to belong to the group by
    // then.
    if (!missing.empty()) group.AddItems(std::move(missing));
    // One request for all is tried first. If it fails, each register is read alone, so a refused
    // one fails by itself; the results are dropped because ReadUnits asks each item whether its
    // read failed.
    if (group.ReadItemsById(std::vector(ids.begin(), ids.end())))
        for (const CString& id : ids) std::ignore = group.ReadItemById(id);  // the item tells
}
// Special units get their text with the help of the group, the others from their code alone. If
// neither gives a text, a name is made from the code.
static CString GetUnitText(QorGroup& group, const ClientSideItem& unit, int variable) {
    const int code = QorGroup::ValueOf(&unit);
    CString text;
    code == kSpecialUnit ? GetSpecialUnitText(group, unit, variable, text) : GetUnitText(code, variable, text);
    return text.empty() ? NameUnknownUnit(code) : text;
}
CaptureUnits ReadUnits(DeviceDataLoggerGroup& group, const std::vector<int>& variables) {
    // Variables that share a unit register add the same id, which the set keeps once, so it is
    // read once.
    std::set<CString> ids;
    for (const int variable : variables) ids.insert(GetUnitId(variable));
    ids.erase(L"");
    ReadUnitItems(group, ids);
    CaptureUnits units;
    for (const int variable : variables) {
        CString text;
        if (const CString id = GetUnitId(variable); id.empty())
            Session().Find(L"ProcVar_FixedUnits", L"UnitName", variable, text);
        else if (const ClientSideItem* unit = group.FindItem(id); unit && !unit->IsReadFailed())
            text = GetUnitText(group, *unit, variable);
        // A variable without a text gets no entry, and WriteCapture then heads its column with the
        // bare name.
        if (!text.empty()) units[variable] = text;
    }
    return units;
}
DWORD ReadCapture(DeviceDataLoggerGroup& group, Capture& capture, const std::function<bool(int)>& goOn) {
    DWORD result = ReadCaptureFacts(group, capture);
    SlotSeries slots(capture.trigger);
    // The facts come first because the series of slots depends on the trigger. The callback sees
    // slots.next as it stands at each call.
    if (!result) result = slots.Run(group, [&] { return goOn(slots.next); });
    // Slots found before a failure or a stop are handed over too, so the result has to be checked
    // before the list is taken as complete.
    capture.slots = std::move(slots.found);
    std::vector<int> variables;
    for (const StorageSlot& s : capture.slots) variables.push_back(s.variable);
    if (!result) capture.units = ReadUnits(group, variables);
    return result;
}

int WriteCapture(DeviceDataLoggerGroup& group, const Capture& capture, CLogFile& file,
                 const std::function<bool(int)>& goOn) {
    const auto heading = [](const CString& text) { return CLogFile::Cell{text, false, true}; };
    CLogFile::Cells header{heading(LoadString(IDS_LOG_DATE)), heading(LoadString(IDS_LOG_TIME))};
    for (const StorageSlot& s : capture.slots) {
        const auto unit = capture.units.find(s.variable);
        header.push_back(
            heading(GetVariableName(s.variable) + (unit == capture.units.end() ? L"" : L" (" + unit->second + L")")));
    }
    if (!file.WriteCaptureHeader(header)) return 0;

    int whole = 0;
    for (int sample = 0; sample < capture.sampleCount && goOn(sample); ++sample) {
        // A refusal costs just this sample and the loop goes on; any other error ends the writing,
        // and the rows so far stay counted.
        if (const DWORD result = group.SelectBufferSample(sample)) {
            if (IsRefusal(result)) continue;
            break;
        }
        // For sample 21 at 50 ms this is 1050: one second is added to the start and the fraction
        // becomes 050, padded to three digits behind the user's decimal sign.
        const std::int64_t ms = sample * capture.stepMs;
        const SYSTEMTIME time = CTime(capture.start + ms / 1000).GetAsSystemTime();
        const CString fraction = UserLocale().numbers.decimal + Format(L"%.3d", ms % 1000);
        CLogFile::Cells row{{GetDateFormat(DATE_SHORTDATE, time), false}, {GetTimeFormat(time) + fraction, false}};
        bool isWhole = true;
        // The same order as in the header keeps values under their names. An empty value still
        // takes its cell; the row is written but not counted as whole.
        for (const StorageSlot& s : capture.slots) {
            row.push_back({group.GetBufferValue(s.slot)});
            isWhole = isWhole && !row.back().text.empty();
        }
        if (!file.WriteRow(row)) break;
        whole += isWhole;
    }
    return whole;
}
