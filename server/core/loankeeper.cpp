/*
 * Gives back to a transmitter what a client took and left behind. A loan names the fields that
 * show the owner, those taken and the former values. Look reads them into a Present and tells
 * whether the loan still stands; TryToGiveBack then writes the former values and looks again. The
 * destructor repeats this for the kept loans until they are settled or the time is up. GivingBack
 * makes new server objects wait for that, and WhoIsThere is held from the look at the owner until
 * after the write.
 */
#include "server/core/loankeeper.h"
#include "catalogue/floatorder.h"
#include "catalogue/units.h"
#include "platform/base/letters.h"
#include "platform/opc/addressspace.h"
#include "platform/opc/operation.h"
#include "server/core/answers.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

namespace {
using Clock = std::chrono::steady_clock;
constexpr std::chrono::milliseconds kPause{300};
constexpr std::chrono::seconds kLongestTry{15};  // with a silent or busy transmitter: longer than it is left alone
constexpr std::chrono::seconds kLastWrites{2};   // what the client sent in the end may still be on its way

// On the heap and never deleted, so that it can still be locked while the process ends.
std::mutex& GivingBack() {
    static auto* one = new std::mutex;
    return *one;
}

/// A transmitter may keep its tag in capitals, filled up with blanks.
CString TextOf(const VARIANT& value) {
    if (value.vt == VT_R8) return std::to_wstring(ULONG(value.dblVal));
    if (value.vt == VT_BOOL) return value.lVal ? L"1" : L"0";
    if (value.vt != VT_BSTR) return std::to_wstring(value.ulVal);
    // If there are only blanks, find_last_not_of gives npos, and npos + 1 is 0: the text becomes
    // empty.
    CString text = value.bstrVal.substr(0, value.bstrVal.find_last_not_of(L' ') + 1);
    std::ranges::transform(text, text.begin(), CapitalLetter);
    return text;
}

/// What the transmitter holds at the moment.
class Present {
public:
    explicit Present(COPCComponent& component) : m_component(component) {}
    // Nothing is sent unless each item is found and each number can be given in the unit of the
    // moment; the first field that fails ends it before WriteDevice.
    HRESULT Write(const Loan::Fields& fields) {
        std::vector<COPCItem> items;
        std::vector<VARIANT> values;
        for (const LoanField& field : fields) {
            if (const HRESULT h = Enter(field.item, items); FAILED(h)) return h;
            // Such a value comes from what was read before, so Look has to run first on the same
            // object.
            if (!field.source.empty())
                values.push_back(m_values[field.source]);
            else if (const auto number = NumberOf(field))
                values.push_back(VARIANT(InByteOrder(*number, m_byteOrder)));
            else if (field.value.vt != VT_R4)
                values.push_back(field.value);
            else
                return E_FAIL;
        }
        std::vector<HRESULT> errors;
        return WriteDevice(m_component.GetScanner(), items, values, errors);
    }
    HRESULT Read(std::vector<CString> ids) {
        // Fields without a unit item leave empty ids in what Collect returns.
        std::erase(ids, CString());
        std::vector<COPCItem> items;
        for (const CString& id : ids)
            if (const HRESULT h = Enter(id, items); FAILED(h)) return h;
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> errors;
        if (const HRESULT h = ReadDevice(m_component.GetScanner(), items, states, errors); h != S_OK) return E_FAIL;
        for (std::size_t i = 0; i < ids.size(); ++i) {
            if (errors[i] == kNoSuchRegister) return kNoSuchRegister;
            if ((states[i].wQuality & OPC_QUALITY_MASK) != OPC_QUALITY_GOOD) return E_FAIL;
            m_values[ids[i]] = states[i].vDataValue;
        }
        return S_OK;
    }
    HRESULT ReadByteOrder(const CString& item) {
        const HRESULT h = item.empty() ? kNoSuchRegister : Read({item});
        if (h == S_OK) m_byteOrder = m_values[item].lVal;
        return h == kNoSuchRegister ? S_OK : h;  // the usual one
    }
    bool Has(const LoanField& field) {
        const VARIANT& now = m_values[field.item];
        // The expected value must lie within the mask: with mask 0x0C and value 0x04, a register
        // of 0x17 matches, since 0x17 & 0x0C is 0x04.
        if (field.mask) return (now.ulVal & field.mask) == field.value.ulVal;
        if (field.value.vt != VT_R4) return TextOf(now) == TextOf(field.value);
        // Half a percent for a measured value, so 100 is matched by about 99.5 to 100.5; other
        // numbers must be equal.
        const float tolerance = field.isMeasured ? 0.005f : 0;
        const auto number = NumberOf(field);
        return number && std::abs(InByteOrder(now.fltVal, m_byteOrder) - *number) <= tolerance * std::abs(*number);
    }

private:
    HRESULT Enter(const CString& id, std::vector<COPCItem>& items) {
        std::shared_ptr<COPCTag> tag;
        const HRESULT h = m_component.GetAddressSpace().GetTag(id, tag);
        items.push_back({std::move(tag)});
        return h;
    }
    /// In the unit of the moment.
    std::optional<float> NumberOf(const LoanField& field) {
        if (field.value.vt != VT_R4) return {};
        if (field.unitItem.empty()) return field.value.fltVal;
        const auto number = ConvertUnit(field.value.fltVal, field.unit, m_values[field.unitItem].lVal);
        return number ? std::optional(float(*number)) : std::nullopt;
    }
    COPCComponent& m_component;
    std::map<CString, VARIANT> m_values;
    int m_byteOrder = 1;
};

// With two members it lists both of each field in turn: item, unit item, item, unit item.
template <class... Member>
std::vector<CString> Collect(const Loan::Fields& fields, Member... member) {
    std::vector<CString> ids;
    for (const LoanField& field : fields) (ids.push_back(field.*member), ...);
    return ids;
}
HRESULT Look(const Loan& loan, Present& now) {
    const auto has = [&](const LoanField& field) { return now.Has(field); };
    // all_of is true for an empty list: without this a loan that names no owner would pass as the
    // owner's.
    if (loan.owner.empty() || loan.taken.empty()) return E_INVALIDARG;
    if (now.Read(Collect(loan.owner, &LoanField::item)) != S_OK) return E_FAIL;
    // Comes before the questions are written, so that a transmitter with another owner isn't
    // written to.
    if (!std::ranges::all_of(loan.owner, has)) return E_ACCESSDENIED;
    // Must be known before the numbers are written or compared, since both go through InByteOrder.
    if (now.ReadByteOrder(loan.byteOrderItem) != S_OK) return E_FAIL;
    if (!loan.questions.empty() && now.Write(loan.questions) != S_OK) return E_FAIL;
    std::vector<CString> ids = Collect(loan.taken, &LoanField::item, &LoanField::unitItem);
    std::ranges::copy(Collect(loan.former, &LoanField::source, &LoanField::unitItem), std::back_inserter(ids));
    if (now.Read(std::move(ids)) != S_OK) return E_FAIL;
    return std::ranges::all_of(loan.taken, has) ? S_OK : S_FALSE;
}
/// S_FALSE when it isn't taken any more.
HRESULT TryToGiveBack(const Loan& loan, COPCComponent& component) {
    const std::lock_guard lock(WhoIsThere());
    // Two objects, so that nothing from before the write, the byte order included, gets into the
    // second look.
    Present before(component), after(component);
    if (const HRESULT h = Look(loan, before); h != S_OK) return h;
    const HRESULT written = before.Write(loan.former);
    const HRESULT h = Look(loan, after);  // a busy transmitter may confirm what it doesn't do
    // Values that are still there mean failure, unless the write succeeded and all of them are
    // measured ones, which may match after it too.
    if (h == S_OK) return written == S_OK && std::ranges::all_of(loan.taken, &LoanField::isMeasured) ? S_OK : E_FAIL;
    return h == S_FALSE ? S_OK : h;
}
}  // namespace

// Recursive, so that a thread that holds it already can still call IsTaken or GiveBack.
std::recursive_mutex& WhoIsThere() {
    static auto* one = new std::recursive_mutex;
    return *one;
}

CLoanKeeper::~CLoanKeeper() {
    if (m_loans.empty()) return;
    const std::lock_guard lock(GivingBack());
    EndGroups();
    // The time is checked between rounds and not within one, so a round that began just before the
    // end is still finished.
    for (const auto begun = Clock::now(); !m_loans.empty() && Clock::now() - begun < kLongestTry;) {
        std::erase_if(m_loans, [&](const Loan& loan) {
            const HRESULT h = TryToGiveBack(loan, *m_component);
            // That it isn't taken, or belongs to another, is believed only after kLastWrites;
            // until then the loan stays in the list and is tried again.
            const bool isBack = h == S_OK || (h == S_FALSE && Clock::now() - begun > kLastWrites);
            if (isBack) DeleteNote(loan.number);
            // A loan whose owner has changed is dropped from the list, but its note stays.
            return isBack || (h == E_ACCESSDENIED && Clock::now() - begun > kLastWrites);
        });
        if (!m_loans.empty()) std::this_thread::sleep_for(kPause);
    }
}
HRESULT CLoanKeeper::FinalConstruct() {
    const std::lock_guard lock(GivingBack());
    return COPCServer::FinalConstruct();
}

HRESULT CLoanKeeper::Keep(std::span<const Loan> all) {
    m_loans.assign(all.rbegin(), all.rend());  // the latest goes back first
    return S_OK;
}
// Not a mere read: once the owner is confirmed, Look writes the loan's questions.
HRESULT CLoanKeeper::IsTaken(const Loan& loan) {
    const std::lock_guard lock(WhoIsThere());
    Present now(*m_component);
    return Look(loan, now);
}
HRESULT CLoanKeeper::GiveBack(const Loan& loan) { return TryToGiveBack(loan, *m_component); }
