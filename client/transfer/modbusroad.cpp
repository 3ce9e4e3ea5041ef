// Over Modbus each register is read or written by itself.
#include "catalogue/servers.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/group.h"
#include "client/transfer/road.h"
#include "client/transfer/texts.h"
#include "client/transfer/values.h"
#include <algorithm>
#include <bit>

namespace {
using Registers = std::initializer_list<Register>;
bool IsOneOf(const CString& name, Registers registers) {
    return std::ranges::any_of(registers, [narrow = ToUtf8(name)](Register r) { return narrow == r.name; });
}
/// These arrive with their halves exchanged; a file holds the number itself.
bool IsSwapped(const CString& name) {
    return IsOneOf(name, {"dw40127_SensorSerialNumber", "dw40048_FinalAssemblyNumber", "dw41439_StartNumberBOL"});
}
// Turning by 16 bits exchanges the halves: 131073, or 0x00020001, becomes 65538, or 0x00010002.
// Doing it twice gives the first number back, so Adjust uses the same step for writing.
std::optional<CString> TextOf(const ClientSideItem& item, const CString& name) {
    return IsSwapped(name) ? std::to_wstring(std::rotl(item.GetValue().ulVal, 16)) : FileTextOf(item);
}
constexpr Register kDay = "w40050_DateDay", kMonthYear = "w40051_DateMonthYear",
                   kByteOrder = "wnc40521_FloatingPointByteOrderCode",
                   kDerivedVariable = "wnc40524_EnhancedDensityMode", kWriteProtection = "b00237_EnableWriteProtection";
constexpr int kTriesAfterDerivedVariable = 60;  // the transmitter may be busy with the curves for a minute

// Each register is added to the server's group, used and removed again. Two things pass from one
// Send to the next: whether the byte order of floating-point numbers is known, and how many tries
// the next write gets. The order of the lines therefore matters.
class ModbusRoad : public Road {
public:
    using Road::Road;
    std::optional<CString> Load(const TransferRecord&) override;
    bool Send(const TransferRecord&, const ItemLine&) override;
    bool Compare(const Settings&, const std::atomic<bool>& stop, const std::function<void(int)>& tell) override;
    void Refuse(const ItemLine& line) override { LogFailure(IDS_ADD_ITEM, line.name); }

private:
    // What really goes out for a line; it may differ from the line in name and value. No value
    // means that the file's text can't be used.
    struct Write {
        CString name;
        std::optional<VARIANT> value;
    };
    Write Adjust(const ItemLine&) const;
    ClientSideItem* Add(const CString& name);
    void Remove(ClientSideItem*, const CString& name);
    bool MayLack(const CString& name) const;
    bool LearnByteOrder();
    bool IsWriteProtected();
    bool CompareTogether(std::span<const ItemLine> ofFile, const std::atomic<bool>& stop);
    void LogFailure(DWORD step, const CString& name) { log.Failed(step, L"[" + name + L"]"); }

    // Cleared when the order can't be read back after a write to its register. Until a later one
    // succeeds, no floating-point number is written.
    bool m_knowsByteOrder = true;
    int m_tries = kTries;  // of the next write
};

/// Also those that "DataItems" keeps from the model's screens.
ClientSideItem* ModbusRoad::Add(const CString& name) {
    const CString id = kRegisterBranch + name;
    std::vector<std::unique_ptr<ClientSideItem>> items;
    items.push_back(std::make_unique<ClientSideItem>(&group, id));
    // The group takes the item over, so it is looked up again by its ID. The pointer is good until
    // Remove, which has to follow each successful Add.
    if (!group.AddItems(std::move(items))) return group.FindItem(id);
    log.LogError(ErrorLog::TextOf(IDS_ADD_GROUP, L"[" + id + L"]"));
    LogFailure(IDS_ADD_ITEM, name);
    return nullptr;
}
void ModbusRoad::Remove(ClientSideItem* item, const CString& name) {
    if (group.RemoveItems({&item, 1})) LogFailure(IDS_REMOVE_ITEM, name);
}

/// Its file is whole without it.
bool ModbusRoad::MayLack(const CString& name) const {
    return IsOneOf(name, {"wnc41152_DiscreteOutput1Polarity"}) && transmitter.Is("Kavika Kaviki") &&
           !transmitter.IsLaterGeneration();
}
std::optional<CString> ModbusRoad::Load(const TransferRecord& record) {
    ClientSideItem* item = Add(record.name);
    if (!item) return {};
    std::optional<CString> text;
    // The text is taken while the item is still in the group; Remove comes after it.
    if (Retry([&] { return group.ReadItems({&item, 1}); })) text = TextOf(*item, record.name);
    if (!text && !MayLack(record.name)) LogFailure(IDS_READ, record.name);
    Remove(item, record.name);
    return text;
}

ModbusRoad::Write ModbusRoad::Adjust(const ItemLine& line) const {
    Write write{line.name, RegisterValue(line.name, line.value)};
    // The steps below read the value, so a text that couldn't be converted has to leave here.
    if (!write.value) return write;
    if (IsSwapped(line.name)) write.value = std::rotl(write.value->ulVal, 16);
    // With the general switch at 0 in the file, these two are written as 0, whatever their own
    // lines say.
    if (IsOneOf(line.name, {"b00083_EnableExternTempForModulusComp", "b00087_EnableExternTempForModulusComp"}) &&
        file.GetFileValue(Register("b00086_EnableUseExternalTempForCalcs").name) == L"0")
        write.value = 0;
    if (IsOneOf(line.name, {kDay, kMonthYear}) && transmitter.Is("Tarn")) {  // it takes its date only as a whole
        const auto day = ParseWhole(file.GetFileValue(kDay.name).value_or(L""), 0, UINT8_MAX);
        const auto monthYear = ParseWhole(file.GetFileValue(kMonthYear.name).value_or(L""), 0, UINT16_MAX);
        write = {FromUtf8(Register("dw40050_DateDayMonthYear_Tarn").name), {}};
        // Day 5 and month-year 770 give 770 * 65536 + 5 = 50462725. Either line sends the whole
        // date, and if the file lacks one half, neither is sent.
        if (day && monthYear) write.value = DWORD(*monthYear << 16 | *day);
    }
    return write;
}

bool ModbusRoad::LearnByteOrder() {
    // Retry goes on while it gets something other than zero, here for as long as the order is
    // unknown.
    return Retry([&] { return transmitter.ReadFloatByteOrder() == kUnknownByteOrder; });
}

bool ModbusRoad::IsWriteProtected() {
    const CString name = FromUtf8(kWriteProtection.name);
    ClientSideItem* item = Add(name);
    // If the register can't be added or read, the answer is no, and the write is tried again like
    // any other.
    const bool isOn = item && !group.ReadItems({&item, 1}) && QorGroup::ValueOf(item) == 1;
    if (item) Remove(item, name);
    return isOn;
}

bool ModbusRoad::Send(const TransferRecord&, const ItemLine& line) {
    const Write write = Adjust(line);
    if (!write.value) return log.Failed(IDS_TRANSLATION, line), false;
    // With the byte order unknown, the transmitter could take the bytes for quite another number.
    if (write.value->vt == VT_R4 && !m_knowsByteOrder) return log.Failed(IDS_WRITE, line), false;
    ClientSideItem* item = Add(write.name);
    if (!item) return false;
    const auto attempt = [&] {
        const DWORD result = group.WriteItem(item, *write.value);
        // A rejection may concern the value or come from write protection, so the extra read is
        // made only after one. If protection is on, the zero below ends the tries, and the check
        // of isLocked after them turns that into a failure.
        isLocked = result == QOR_S_VALUE_REJECTED && IsWriteProtected();
        return isLocked ? 0 : result;
    };
    const bool isWritten = Retry(attempt, m_tries) && !isLocked;
    // Set after the write, as it is meant for the next one. The longer patience lasts for a single
    // line and then falls back.
    m_tries = IsOneOf(line.name, {kDerivedVariable}) ? kTriesAfterDerivedVariable : kTries;
    if (!isWritten) log.Failed(IDS_WRITE, line);
    // An unconfirmed write may have arrived
    if (IsOneOf(line.name, {kByteOrder})) m_knowsByteOrder = LearnByteOrder();
    Remove(item, line.name);
    return isWritten;
}

// For "wnc40521_FloatingPointByteOrderCode" this is 40521: reading starts at the first digit and
// stops at the underscore. The name must contain a digit.
static int NumberOf(const CString& name) {
    return int(std::wcstol(name.c_str() + name.find_first_of(L"0123456789"), nullptr, 10));
}
/// Some at a time, in few requests: the server joins neighbours.
bool ModbusRoad::Compare(const Settings& ofFile, const std::atomic<bool>& stop, const std::function<void(int)>& tell) {
    constexpr std::ptrdiff_t kTogether = 12;  // a log beside it waits for some of them
    std::vector<ItemLine> lines;
    for (const auto& [name, value] : ofFile) lines.push_back({name, value});
    // By name, prefixes such as "w" and "dw" would part registers that lie side by side.
    std::ranges::sort(lines, {}, [](const ItemLine& line) { return NumberOf(line.name); });
    bool isWhole = true;
    for (auto next = lines.begin(); next != lines.end();) {
        tell(int(next - lines.begin()));
        // 30 lines go as 12, 12 and 6.
        const std::span some(next, std::min(kTogether, lines.end() - next));
        isWhole &= CompareTogether(some, stop);
        // A failed portion makes the result false for good, but the rest is still compared as long
        // as nobody stops it and the transmitter is the same.
        if (!isWhole && (stop || CurrentGuard()->Check() != TransmitterGuard::Same)) break;
        next += std::ssize(some);
    }
    return isWhole;
}
bool ModbusRoad::CompareTogether(std::span<const ItemLine> ofFile, const std::atomic<bool>& stop) {
    std::vector<std::unique_ptr<ClientSideItem>> added;
    std::vector<ClientSideItem*> items;
    for (const ItemLine& line : ofFile)
        items.push_back(
            added.emplace_back(std::make_unique<ClientSideItem>(&group, kRegisterBranch + line.name)).get());
    if (group.AddItems(std::move(added))) return false;
    // After each attempt only the items without a good value stay active, so the next one asks for
    // those alone.
    const auto readMissing = [&] {
        const DWORD result = group.ReadActiveItems();
        for (ClientSideItem* item : items) item->isActive = !item->HasGoodValue();
        return result;
    };
    const bool isRead = Retry(readMissing, kTries, stop);
    // Items and lines run in step. What did arrive is compared even if others are missing.
    for (auto item = items.begin(); const ItemLine& line : ofFile) {
        const auto held = (*item)->HasGoodValue() ? TextOf(**item, line.name) : std::nullopt;
        if (held && !IsSameValue(*held, line.value)) log.HeldOtherwise(line, *held);
        ++item;
    }
    group.RemoveItems(items);
    return isRead;
}
}  // namespace

std::unique_ptr<Road> MakeModbusRoad(const RoadContext& context) { return std::make_unique<ModbusRoad>(context); }
