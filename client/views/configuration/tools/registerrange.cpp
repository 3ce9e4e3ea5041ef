#include "client/views/configuration/tools/registerrange.h"
#include "client/device/access/identityregisters.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/transmitter.h"
#include "shared/qorstore/clientdatabase.h"
#include "shared/qorwidgets/qoredit.h"
#include <algorithm>

namespace {
constexpr int kLastNumber = 0xFFFF, kMostBytes = 40;  // of the server's direct transaction

int SiblingOf(int table) {
    if (table == kCoils || table == kDiscreteInputs) return table == kCoils ? kDiscreteInputs : kCoils;
    return table == kInputRegisters ? kHoldingRegisters : kInputRegisters;
}
CString LookUp(std::wstring_view field, int table, int number) {
    const ClientDatabase* database = Session().GetClientDatabase();
    CString text;
    for (const int t : {table, SiblingOf(table)})
        if (database && text.empty())
            database->GetFieldValue(L"DataItems", field, text,
                                    {{L"StartingAddress", std::to_wstring(number)},
                                     {L"LocationType", std::to_wstring(t)},
                                     {L"bIsModbus", L"1"}});
    return text;
}
}  // namespace

RegisterRange RegisterRange::Of(std::string_view name) {
    const RegisterFacts facts = registerFacts(name);
    return {facts.table, facts.number, (CountBytes(facts.type, facts.length) + 1) / 2};
}
RegisterRange RegisterRange::Of(int table, const CString& number, int bytes) {
    const std::int64_t first = ParseWholeNumber(number).value_or(0);  // 0 is the number of all open registers
    if (first < 1 || first > kLastNumber) return {table, 0, 0};
    return {table, int(first), (std::clamp(bytes, 1, kMostBytes) + 1) / 2};
}

CString RegisterRange::FindName() const { return count ? LookUp(L"Name", table, first) : CString(); }
bool RegisterRange::Touches(Register name) const {
    const RegisterRange other = Of(name.name);
    return other.table == table && other.first < first + count && first < other.first + other.count;
}
bool RegisterRange::HoldsPassword() const {
    for (int number = first; number < first + count; ++number)
        if (LookUp(L"bIsSensitive", table, number) == L"1") return true;
    return false;
}

DWORD WriteByHand(const RegisterRange& range, const std::function<DWORD()>& write) {
    const auto touches = [&](Register name) { return range.Touches(name); };
    const bool restores = touches("b00247_RestoreFactoryConfiguration");
    std::optional<OwnIdentityChange> own;
    if (restores || std::ranges::any_of(kIdentityRegisters, touches)) own.emplace();
    const DWORD result = write();
    own.reset();
    if (const auto t = Session().GetTransmitter(); t && (restores || touches("wnc40521_FloatingPointByteOrderCode")))
        t->ReadFloatByteOrder();  // confirmed or not
    return result;
}

void MaskIf(bool masked, QorEdit& edit) {
    if (masked == edit.IsMasked()) return;
    if (!masked) {
        edit.Display(L"");
        edit.ClearHot(true);
    }
    edit.SetMasked(masked);
}
