/*
 * Holds what the client knows of one OPC item: its value with quality and time, the value
 * requested for a write, and flags for what is changed, pending, failed or awaited. Values from
 * the server come in through Deliver, StoreRead and Confirm, and the getters copy them out,
 * convert them or format them as text. SetText goes the other way, from typed text to a requested
 * value of the type last seen. An item can also be pointed at a variable slot, and then its value
 * counts only while the slot shows the right variable. The state is guarded by one lock for all
 * items.
 */
#include "client/device/group/item.h"
#include "catalogue/floatorder.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/group/fieldlimits.h"
#include "client/device/group/group.h"
#include "client/device/group/hartcommand.h"
#include "client/device/group/variableslots.h"
#include "platform/base/time.h"
#include "shared/qortools/numbers.h"
#include "shared/qortools/texts.h"
#include <atomic>
#include <cerrno>
#include <cmath>
#include <cwchar>
#include <limits>
#include <mutex>

namespace {
// One lock for what all items hold: it is taken to copy values, never across a call to the server or a window.
std::mutex& ItemsLock() {
    // Never deleted, so it still exists while static objects are destroyed at exit. The mutex
    // isn't recursive: code that holds it must not call Get, Set or a method that uses them, on
    // this item or another.
    static auto* one = new std::mutex;
    return *one;
}
OPCHANDLE NextClientHandle() {
    static std::atomic<OPCHANDLE> last = 1;
    // The first handle given out is 2, and the atomic step keeps two threads from getting the same
    // one.
    return ++last;
}
// For example, 0x12345678 becomes 0x56781234.
constexpr DWORD SwapHalves(DWORD v) { return v << 16 | v >> 16; }
bool IsWhole(VARTYPE t) { return t == VT_I2 || t == VT_I4 || t == VT_UI1 || t == VT_UI2; }
/// `converted` goes out when the value's type fits.
template <class T>
DWORD Take(const VARIANT& v, bool fits, T converted, T& out) {
    // On success the comma expression stores the value and returns 0. An empty value resets `out`,
    // while a type that doesn't fit leaves it as it was.
    if (fits) return out = converted, 0;
    if (v.vt != VT_EMPTY && v.vt != VT_NULL) return QOR_E_UNKNOWN_DATA_TYPE;
    out = {};
    return QOR_E_ITEM_HAS_NO_DATA;
}
/// The whole text as a whole number, or false.
bool ParseWhole(CString text, std::int64_t low, std::int64_t high, std::int64_t& out) {
    QorUtility::TrimRight(text);
    wchar_t* end = nullptr;
    // wcstoll sets errno on overflow but doesn't clear it on success, so an old error would make a
    // good number fail.
    errno = 0;
    out = std::wcstoll(text.c_str(), &end, 10);
    // An empty text would convert to 0 with nothing left over, so it needs its own test. "12x"
    // stops at the x and fails.
    return !text.empty() && !*end && !errno && out >= low && out <= high;
}
template <class T>
bool ParseTo(const CString& text, VARIANT& out) {
    std::int64_t v = 0;
    // The limits are those of the target type, so "300" is refused for a uint8_t instead of
    // wrapping to 44.
    if (!ParseWhole(text, std::numeric_limits<T>::min(), std::numeric_limits<T>::max(), v)) return false;
    out = VARIANT(T(v));
    return true;
}
bool ParseFloat(const CString& text, VARIANT& out) {
    if (text == QorUtility::NanText()) {
        out = VARIANT(std::numeric_limits<float>::quiet_NaN());
        return true;
    }
    CString number = QorUtility::GetWriteFormatString(text);
    QorUtility::TrimRight(number);
    // A conversion that yields infinity is refused; NaN gets in only by its exact text above.
    return VariantChangeType(out, VARIANT(std::move(number)), VT_R4) == S_OK && std::isfinite(out.fltVal);
}
}  // namespace

// `source` is built from the member `id`, as the parameter has been moved from by then; `id` must
// stay declared before `source`, and `source` before m_serverId.
ClientSideItem::ClientSideItem(QorGroup* g, CString itemId, DisplayPtr d, std::vector<int> c)
    : group(g),
      id(std::move(itemId)),
      source(ItemSource::Of(id)),
      display(std::move(d)),
      controls(std::move(c)),
      clientHandle(NextClientHandle()),
      m_serverId(source.id) {}

// Gives a copy of one field. Two calls are not one snapshot, so a method whose fields must belong
// together takes the lock itself, as HasGoodValue does for value and quality.
template <class T>
T ClientSideItem::Get(T State::*member) const {
    std::lock_guard lock(ItemsLock());
    return m_state.*member;
}
template <class T>
void ClientSideItem::Set(T State::*member, const T& v) {
    std::lock_guard lock(ItemsLock());
    m_state.*member = v;
}

VARIANT ClientSideItem::GetValue() const { return Get(&State::value); }
void ClientSideItem::SetValue(const VARIANT& v) {
    std::lock_guard lock(ItemsLock());
    // Only the first own value saves what was there. With 5 from the server, then 6 and 7 set
    // here, 5 stays beneath, and TakeOwnValue returns 7 and puts 5 back.
    if (!m_state.beneathOwn) m_state.beneathOwn = m_state.value;
    m_state.value = v;
}
VARIANT ClientSideItem::TakeOwnValue() {
    std::lock_guard lock(ItemsLock());
    if (!m_state.beneathOwn) return {};
    return std::exchange(m_state.value, *std::exchange(m_state.beneathOwn, std::nullopt));
}
bool ClientSideItem::HasGoodValue() const {
    // Asked before locking, because ShowsAnother reads the index item under the same lock.
    if (IsUnconfirmed() || ShowsAnother()) return false;
    std::lock_guard lock(ItemsLock());
    return m_state.value.vt != VT_EMPTY && (m_state.quality & OPC_QUALITY_MASK) == OPC_QUALITY_GOOD;
}
WORD ClientSideItem::GetQuality() const {
    const WORD quality = Get(&State::quality);
    return (quality & OPC_QUALITY_MASK) == OPC_QUALITY_GOOD && ShowsAnother() ? WORD(OPC_QUALITY_LAST_USABLE) : quality;
}
bool ClientSideItem::IsLost() const { return IsLoss(GetQuality()) && !IsWriteOnly(); }
// The whole quality word is compared, so a bad quality with a sub-status doesn't count, nor does
// one with a zero time.
bool ClientSideItem::IsRefused() const { return GetQuality() == OPC_QUALITY_BAD && GetTimeStamp().Value(); }
bool ClientSideItem::IsEverRead() const { return !IsWriteOnly() && (!command || command->IsRead()); }
bool ClientSideItem::HadValue() const { return Get(&State::lastNonEmpty).vt != VT_EMPTY; }
void ClientSideItem::SetSlot(std::shared_ptr<const VariableSlot> slot, std::shared_ptr<const ClientSideItem> index) {
    // From here on the item stands for the slot's value on the server, while `id` stays the same.
    // DropSlot goes back to the id from `source`.
    m_serverId = VariableSlots::ValueId(slot->number);
    m_slot = std::move(slot);
    m_slotIndex = std::move(index);
    Await();  // the server may still know what the slot showed before
}
void ClientSideItem::AwaitSlot() {
    m_serverId.clear();
    m_awaitsSlot = true;
    Await();
}
void ClientSideItem::DropSlot() {
    m_serverId = source.id;
    m_slotIndex.reset();
    m_slot.reset();
    m_awaitsSlot = false;
}
bool ClientSideItem::ShowsAnother() const {
    int variable = 0;
    // GetLongValue returns nonzero on failure, so an index that isn't known counts as another
    // variable. With an operand of 3, an index of 5 gives true and 3 gives false.
    return m_slotIndex && (m_slotIndex->GetLongValue(variable) || variable != source.standIn->operand);
}
FILETIME ClientSideItem::GetTimeStamp() const { return Get(&State::timeStamp); }
VARIANT ClientSideItem::GetRequestedValue() const {
    VARIANT v = Get(&State::requested);
    // Only the copy is converted; the stored value stays as it was set, so repeated calls don't
    // swap it back and forth.
    if (v.vt == VT_R4) v.fltVal = FixFloatByteOrder(v.fltVal);
    return v;
}
void ClientSideItem::ClearPending() { Set(&State::isPending, false); }
bool ClientSideItem::IsPending() const { return Get(&State::isPending); }
void ClientSideItem::SetReadFailed(bool on) { Set(&State::readFailed, on); }
bool ClientSideItem::IsReadFailed() const { return Get(&State::readFailed); }
void ClientSideItem::SetWriteFailed(bool on) { Set(&State::writeFailed, on); }
bool ClientSideItem::IsWriteFailed() const { return Get(&State::writeFailed); }
bool ClientSideItem::IsChanged() const { return Get(&State::isChanged); }
void ClientSideItem::SetChanged(bool on) { Set(&State::isChanged, on); }
bool ClientSideItem::IsFreshRead() const { return Get(&State::isFreshRead); }
void ClientSideItem::ClearFreshRead() { Set(&State::isFreshRead, false); }
bool ClientSideItem::IsOnServer() const { return Get(&State::isOnServer); }
bool ClientSideItem::IsWriteOnly() const {
    // Access rights are known only once the server has the item; until then it doesn't count as
    // write-only.
    return IsOnServer() && !(Get(&State::server).dwAccessRights & OPC_READABLE);
}
OPCHANDLE ClientSideItem::GetServerHandle() const { return Get(&State::server).hServer; }
void ClientSideItem::SetServerSide(const OPCITEMRESULT& result, bool accepted) {
    std::lock_guard lock(ItemsLock());
    m_state.server = result;
    m_state.isOnServer = accepted;
}
void ClientSideItem::FlagPending() {
    std::lock_guard lock(ItemsLock());
    m_state.isPending = true;
    // A new request wipes out the failures of the one before.
    m_state.readFailed = m_state.writeFailed = false;
}

DWORD ClientSideItem::GetLongValue(int& out) const {
    const VARIANT v = GetValue();
    // lVal is read for the narrower types too, so whoever stores one must have filled it. VT_UI4
    // is refused here, since its upper half doesn't fit an int.
    return Take(v, IsWhole(v.vt), int(v.lVal), out);
}
DWORD ClientSideItem::GetULongValue(DWORD& out) const {
    const VARIANT v = GetValue();
    return Take(v, IsWhole(v.vt) || v.vt == VT_UI4 || v.vt == VT_UINT, v.ulVal, out);
}
DWORD ClientSideItem::GetBoolValue(bool& out) const {
    const VARIANT v = GetValue();
    return Take(v, IsWhole(v.vt) || v.vt == VT_UI4 || v.vt == VT_BOOL, v.lVal != 0, out);
}
DWORD ClientSideItem::GetFloatValue(float& out) const {
    const VARIANT v = GetValue();
    // The arguments are worked out before Take looks at `fits`, so the type is tested again to
    // keep other data from being converted as a float.
    return Take(v, v.vt == VT_R4, v.vt == VT_R4 ? FixFloatByteOrder(v.fltVal) : 0, out);
}

DWORD ClientSideItem::FormatValue(CString& out, int decimals, bool localeFormat) const {
    const VARIANT v = GetValue();
    out.clear();
    switch (v.vt) {
        case VT_EMPTY:
        case VT_NULL:
            return 0;
        case VT_I2:
        case VT_I4:
        case VT_UI1:
        case VT_UI2:
        case VT_UINT:
            out = Format(L"%d", v.lVal);
            return 0;
        case VT_UI4:
            out = Format(L"%u", v.ulVal);
            return 0;
        case VT_BOOL:
            out = v.lVal ? L"1" : L"0";
            return 0;
        case VT_R4: {
            const float value = FixFloatByteOrder(v.fltVal);
            // This text for NaN is the one that ParseFloat accepts and GetValueTextBlankNaN looks
            // for.
            out = std::isnan(value) ? QorUtility::NanText() : QorUtility::FormatDouble(value, decimals, localeFormat);
            return 0;
        }
        case VT_R8:
            out = QorUtility::FormatDouble(v.dblVal, decimals, localeFormat);
            return 0;
        case VT_BSTR:
            // Trailing blanks are cut. In a text of blanks only, the search gives npos, npos + 1
            // is 0, and the result is empty.
            out = v.bstrVal.substr(0, v.bstrVal.find_last_not_of(L' ') + 1);
            return 0;
        default:
            return QOR_E_UNKNOWN_DATA_TYPE;
    }
}
DWORD ClientSideItem::GetValueText(CString& out, bool localeFormat) const {
    return FormatValue(out, m_precision, localeFormat);
}
DWORD ClientSideItem::GetValueTextFullPrecision(CString& out) const { return FormatValue(out, 8, true); }
DWORD ClientSideItem::GetValueTextBlankNaN(CString& out) const {
    const DWORD code = GetValueText(out);
    if (out == QorUtility::NanText()) out.clear();
    return code;
}

void ClientSideItem::SetRequestedValue(const VARIANT& v) { Set(&State::requested, v); }
DWORD ClientSideItem::SetText(const CString& text) {
    VARIANT v;
    // The type comes from the last value that wasn't empty, so text can still be set after the
    // present value is lost. An item that has never had a value gives QOR_E_ITEM_HAS_NO_DATA.
    switch (Get(&State::lastNonEmpty).vt) {
        case VT_I2:
            if (!ParseTo<std::int16_t>(text, v)) return QOR_E_VALUE_OUT_OF_RANGE;
            break;
        case VT_I4:
            if (!ParseTo<std::int32_t>(text, v)) return QOR_E_VALUE_OUT_OF_RANGE;
            break;
        case VT_UI1:
            if (!ParseTo<std::uint8_t>(text, v)) return QOR_E_VALUE_OUT_OF_RANGE;
            break;
        case VT_UI2:
            if (!ParseTo<std::uint16_t>(text, v)) return QOR_E_VALUE_OUT_OF_RANGE;
            break;
        case VT_UI4:
            if (!ParseTo<std::uint32_t>(text, v)) return QOR_E_VALUE_OUT_OF_RANGE;
            // The display shows the halves swapped, so typed text is swapped back: 65536, or
            // 0x00010000, is requested as 1.
            if (display && display->SwapsHalves()) v.ulVal = SwapHalves(v.ulVal);
            break;
        case VT_BOOL:
            if (!ParseTo<std::int32_t>(text, v)) return QOR_E_VALUE_OUT_OF_RANGE;
            // Any whole number other than 0 counts as true; words are refused.
            v = VARIANT(v.lVal != 0);
            break;
        case VT_R4:
            if (!ParseFloat(text, v)) return QOR_E_VALUE_OUT_OF_RANGE;
            break;
        case VT_BSTR:
            v = VARIANT(text);
            break;
        default:
            return QOR_E_ITEM_HAS_NO_DATA;
    }
    // The state is set only after every check, so refused text leaves the earlier request in
    // place.
    if (const DWORD r = FitToField(id, v)) return r;
    Set(&State::requested, v);
    return 0;
}

// The caller holds the lock. The old value and quality are kept for Differs, and an own value is
// given up, along with what lay beneath it.
void ClientSideItem::State::Store(const VARIANT& v, WORD q, FILETIME stamp) {
    previous = std::exchange(value, v);
    beneathOwn.reset();
    previousQuality = std::exchange(quality, q);
    if (v.vt != VT_EMPTY) lastNonEmpty = v;
    timeStamp = stamp;
    if (!std::exchange(isAwaited, false)) return;
    isChanged = true;
    previousQuality = OPC_QUALITY_BAD;  // news, even if it is the same value
}
bool ClientSideItem::State::Differs() const {
    if (quality != previousQuality || value.vt != previous.vt || isFreshRead) return true;
    if (value.vt != VT_R4) return !(value == previous);
    // NaN is unequal even to itself, so a plain comparison would report a change each time. NaN
    // after NaN is no change, but NaN after 1.5 is.
    if (std::isnan(value.fltVal) || std::isnan(previous.fltVal))
        return std::isnan(value.fltVal) != std::isnan(previous.fltVal);
    return value.fltVal != previous.fltVal;
}
void ClientSideItem::ForgetUnchangedRead() {
    std::lock_guard lock(ItemsLock());
    // Must come before Differs, which returns true for as long as the flag is set.
    m_state.isFreshRead = false;
    if (!m_state.Differs()) m_state.isChanged = false;
}
void ClientSideItem::Deliver(const VARIANT& v, WORD quality, FILETIME stamp, bool isRead) {
    if (IsLoss(quality) && IsServerSetting(id)) return;  // no transmitter has told it
    std::lock_guard lock(ItemsLock());
    // Await sets the time to now, so values stamped before it are dropped here as well. An equal
    // stamp passes.
    if (stamp.Value() < m_state.timeStamp.Value()) {
        m_state.isChanged |= m_state.isFreshRead;  // the newer value is shown instead: the server won't tell again
        return;
    }
    const bool isPlaceholder = (quality & OPC_QUALITY_MASK) == OPC_QUALITY_UNCERTAIN;
    // An uncertain quality brings only its quality and time, and the present value stays. The copy
    // is needed because Store moves the old value out before assigning the new one, which would
    // empty a reference to it.
    m_state.Store(isPlaceholder ? VARIANT(m_state.value) : v, quality, stamp);
    if (isRead || m_state.Differs()) m_state.isChanged = true;
}
void ClientSideItem::StoreRead(const VARIANT& v, WORD quality, FILETIME stamp) {
    std::lock_guard lock(ItemsLock());
    // Unlike Deliver, this doesn't compare times: the result of a read is stored even with an
    // older stamp.
    m_state.Store(v, quality, stamp);
    m_state.isChanged = m_state.isFreshRead = true;
}
void ClientSideItem::Confirm(const VARIANT& v, FILETIME stamp) {
    std::lock_guard lock(ItemsLock());
    // The comparison is with the server's value, which lies beneath an own value if there is one.
    // A match only moves the time forward; it neither marks a change nor ends the waiting.
    const bool isSame = v == (m_state.beneathOwn ? *m_state.beneathOwn : m_state.value);
    if (isSame && stamp.Value() > m_state.timeStamp.Value()) m_state.timeStamp = stamp;
}
void ClientSideItem::Await() {
    std::lock_guard lock(ItemsLock());
    // Makes Deliver drop whatever is stamped earlier, so the next value stored is a new one and is
    // reported as changed even if it equals the old.
    m_state.timeStamp = CoFileTimeNow();
    m_state.isAwaited = true;
    m_state.isFreshRead = false;
}
bool ClientSideItem::IsAwaited() const { return Get(&State::isAwaited); }

float ClientSideItem::FixFloatByteOrder(float value) {
    // The order is asked for at each call, as the state keeps floats the way they were stored.
    return InByteOrder(value, CurrentConnection().GetFloatByteOrder());
}
