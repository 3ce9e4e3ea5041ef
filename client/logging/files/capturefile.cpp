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

namespace {
DWORD EachSlot(DeviceDataLoggerGroup& group, const std::function<DWORD(int slot)>& work) {
    DWORD first = 0;
    for (int slot = 0; slot < kStorageSlots; ++slot) {
        DWORD result = group.SelectStorageType(slot);
        if (!result) result = work(slot);
        if (!first) first = result;
        if (result && !IsRefusal(result)) break;  // the next request would meet the same, after the same wait
    }
    return first;
}
}  // namespace

DWORD ReadStorageSlots(DeviceDataLoggerGroup& group, std::vector<StorageSlot>& slots) {
    return EachSlot(group, [&](int slot) {
        const int variable = group.ReadStorageTypeValue();
        if (variable != Variable::None) slots.push_back({slot, variable});
        const ClientSideItem* item = group.FindItem(Register("w42832_TriggerStorageTypeValue"));
        return !item || item->IsReadFailed() ? QOR_E_SYNC_READ_FAILED : 0;
    });
}
DWORD WriteStorageSlots(DeviceDataLoggerGroup& group, const std::vector<int>& variables) {
    return EachSlot(group, [&](int slot) {
        return group.WriteStorageTypeValue(slot < std::ssize(variables) ? variables[std::size_t(slot)]
                                                                        : Variable::None);
    });
}

DWORD ReadCaptureFacts(DeviceDataLoggerGroup& group, CaptureFacts& facts) {
    const auto item = [&](Register r) { return group.FindItem(r); };
    ClientSideItem *trigger = item("w42800_TriggerIndex"), *start = item("dw42821_TriggerDataStorageStarted"),
                   *rate = item("w42806_StorageRate");
    if (const DWORD r = group.ReadItems(std::array{trigger, start, rate, item("w42807_NumSamplesInBuffer")})) return r;
    DWORD exchanged = 0;  // its halves, as of every 32-bit register
    start->GetULongValue(exchanged);
    facts = {.trigger = QorGroup::ValueOf(trigger),
             .sampleCount = group.GetSampleCount(),
             .start = std::rotl(exchanged, 16),
             .stepMs = 10 * QorGroup::ValueOf(rate, 0)};
    return 0;
}

CString GetVariableName(int code) {
    CString name = Format(L"(%d)", code);
    Session().Find(L"ProcessVariable", L"Name", code, name);
    return name;
}

static CString ReadUnitText(QorGroup& group, int variable) {
    CString name, text;
    Session().Find(L"ProcVar_FixedUnits", L"UnitName", variable, text);
    if (!Session().Find(L"ProcessVariable", L"UnitsRegisterName", variable, name) || name.empty()) return text;
    const CString id = QorUtility::ExpandRegisterName(name, kRegisterBranch);
    if (!group.FindItem(id)) {
        std::vector<std::unique_ptr<ClientSideItem>> items;
        items.emplace_back(new ClientSideItem(&group, id))->isActive = false;
        group.AddItems(std::move(items));
    }
    ClientSideItem* unit = group.FindItem(id);
    if (!unit || group.ReadItems({&unit, 1})) return {};
    const int code = QorGroup::ValueOf(unit);
    code == kSpecialUnit ? GetSpecialUnitText(group, *unit, variable, text) : GetUnitText(code, variable, text);
    return text.empty() ? NameUnknownUnit(code) : text;
}
CaptureUnits ReadUnits(DeviceDataLoggerGroup& group, const std::vector<int>& variables) {
    CaptureUnits units;
    for (const int variable : variables)
        if (const CString unit = ReadUnitText(group, variable); !unit.empty()) units[variable] = unit;
    return units;
}
DWORD ReadCapture(DeviceDataLoggerGroup& group, Capture& capture) {
    DWORD result = ReadCaptureFacts(group, capture);
    if (!result) result = ReadStorageSlots(group, capture.slots);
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
        if (const DWORD result = group.SelectBufferSample(sample)) {
            if (IsRefusal(result)) continue;
            break;
        }
        const std::int64_t ms = sample * capture.stepMs;
        const SYSTEMTIME time = CTime(capture.start + ms / 1000).GetAsSystemTime();
        const CString fraction = UserLocale().numbers.decimal + Format(L"%.3d", ms % 1000);
        CLogFile::Cells row{{GetDateFormat(DATE_SHORTDATE, time), false}, {GetTimeFormat(time) + fraction, false}};
        bool isWhole = true;
        for (const StorageSlot& s : capture.slots) {
            row.push_back({group.GetBufferValue(s.slot)});
            isWhole = isWhole && !row.back().text.empty();
        }
        if (!file.WriteRow(row)) break;
        whole += isWhole;
    }
    return whole;
}
