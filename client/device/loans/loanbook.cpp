/*
 * Keeps account of settings borrowed from a transmitter, so that they can be given back even if
 * the program dies meanwhile. Note records loans in memory, with the server's keeper and in files;
 * Strike removes them from all three. Later, FindLeft takes over files that remain, gives back at
 * once what needs no question and returns the others for the user to decide, and GiveBack settles
 * one of those by its number. TellServer takes no lock itself and relies on its caller's.
 */
#include "client/device/loans/loanbook.h"
#include "client/device/access/busy.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "platform/base/folder.h"
#include "platform/base/time.h"
#include <algorithm>
#include <bit>
#include <set>

// Never destroyed, so it stays usable while other static objects are being torn down. Close does
// the clearing up.
LoanBook& TheLoans() {
    static auto* one = new LoanBook;
    return *one;
}

// Null without a connected server, or with one that doesn't offer ILoans; callers must test it.
static CComPtr<ILoans> FindKeeper() {
    CComPtr<ILoans> keeper;
    if (const auto server = CurrentConnection().GetServer()) server->QueryInterface(&keeper);
    return keeper;
}

// ---- Whose it is

static bool IsSame(const Loan::Fields& one, const Loan::Fields& other) {
    // The order of the fields counts, as do their masks.
    return std::ranges::equal(one, other, [](const LoanField& a, const LoanField& b) {
        return a.item == b.item && a.value == b.value && a.mask == b.mask;
    });
}
/// 0: it has none that both protocols tell.
static DWORD DeviceIdOf(const Loan::Fields& owner) {
    constexpr std::size_t kTypeAndId = 2;
    if (owner.size() != kTypeAndId) return 0;
    const auto& [item, value] = std::tie(owner[1].item, owner[1].value);
    const DWORD id = DWORD(std::wcstoul(value.bstrVal.c_str(), nullptr, 10));
    if (item.ends_with(L".dwDeviceID")) return id;
    // This item tells the same number with its 16-bit halves swapped: 0x56781234 becomes
    // 0x12345678, which can then be compared with the other protocol's.
    return item.ends_with(L".dw40122_CobaltHartDevID_Cobalt") ? std::rotl(id, 16) : 0;
}
static bool IsSameOverOtherProtocol(const Loan::Fields& one, const Loan::Fields& other) {
    const DWORD id = DeviceIdOf(one);
    // The ids alone are not enough: the type must match as well, and its item must differ, since
    // the same item would mean the same protocol.
    return id && id == DeviceIdOf(other) && one[0].value == other[0].value && one[0].item != other[0].item;
}

// ---- Notes

LoanNumber LoanBook::Note(std::span<NotedLoan> loans) {
    const QorGroupLock lock;
    MakeFolder(LoanFolder(), kOwnFolder);
    const LoanNumber last = m_entries.empty() ? 0 : m_entries.rbegin()->first;
    // The clock keeps numbers rising from one run to the next, and last + 1 keeps them apart
    // within a run: if the last is 1000 and the clock still says 1000, the next is 1001.
    const LoanNumber first = std::max<LoanNumber>(last + 1, CoFileTimeNow().Value());
    for (LoanNumber number = first; NotedLoan & noted : loans) {
        // Owner and number are set in the caller's own loans, which are then written to the files.
        noted.loan.owner = CurrentGuard()->GetOwner();
        noted.loan.number = number++;
        m_entries[noted.loan.number].loan = noted.loan;
    }
    TellServer();  // first: it is to delete the notes if the program dies just now
    for (const NotedLoan& noted : loans) m_entries[noted.loan.number].file.Write(noted);
    // Contents first, then the folder that lists them: a note is sure to outlast a power failure
    // only after both, so the loans should be taken after Note has returned.
    for (const NotedLoan& noted : loans) m_entries[noted.loan.number].file.Flush();
    FlushFolder(LoanFolder());
    return first;
}
void LoanBook::Strike(std::span<const LoanNumber> numbers) {
    if (numbers.empty()) return;
    const QorGroupLock lock;
    for (const LoanNumber number : numbers) {
        LoanFile::Delete(number);
        m_entries.erase(number);
    }
    TellServer();
}
// Drops this transmitter's older notes on the given subjects, whichever protocol they were made
// over. With notes 5 and 8 on one subject and 8 as the latest, only 5 goes.
void LoanBook::StrikeAbout(std::span<const CString> names, LoanNumber latest) {
    const QorGroupLock lock;
    const Loan::Fields owner = CurrentGuard()->GetOwner();
    std::vector<LoanNumber> numbers;
    for (const auto& [loan, report, question, subject] : LoanFile::ReadAll()) {
        const bool isMeant = std::ranges::count(names, subject) && loan.number != latest &&
                             (IsSame(loan.owner, owner) || IsSameOverOtherProtocol(loan.owner, owner));
        // A note outside this book counts only if its file can be taken over; otherwise it is left
        // alone.
        if (isMeant && (m_entries.contains(loan.number) || LoanFile().TakeOver(loan.number)))
            numbers.push_back(loan.number);
    }
    // Strike takes the lock again while it is held here, so the lock must allow nesting.
    Strike(numbers);
}
// The keeper gets the full list each time, not the change. Loans found by FindLeft are left out,
// as they await an answer from the user.
void LoanBook::TellServer() {
    std::vector<Loan> loans;
    for (const auto& [number, entry] : m_entries)
        if (!entry.isLeft) loans.push_back(entry.loan);
    if (const auto keeper = FindKeeper()) keeper->Keep(loans);
}
// Forgets the entries without calling for their files to be deleted. If the server isn't told, it
// holds on to the last list it got.
void LoanBook::Close(bool tellsServer) {
    const QorGroupLock lock;
    if (const auto keeper = tellsServer ? FindKeeper() : nullptr) keeper->Keep({});
    m_entries.clear();
}

// ---- What was left

/// A lost answer is asked for again, but nobody should wait for a silent transmitter.
template <class Question>
static HRESULT Insist(Question ask) {
    HRESULT h = E_FAIL;
    BusyWait wait;
    do {
        const auto verdict = CurrentGuard()->CheckBeforeWrite();
        // In a do loop, continue goes to the condition, so a busy transmitter also uses up the
        // wait and can't hold the loop forever. If nothing was ever asked, E_FAIL comes back.
        if (verdict == TransmitterGuard::Busy) continue;
        if (verdict != TransmitterGuard::Same) break;
        h = ask();
        if (FAILED(h)) CurrentGuard()->NoteLoss();
    } while (FAILED(h) && wait.Pause());
    return h;
}
std::vector<LoanBook::Left> LoanBook::FindLeft() {
    const DeviceAccess access;
    const QorGroupLock lock;
    std::vector<Left> left;
    std::set<CString> told;
    const auto keeper = FindKeeper();
    const Loan::Fields owner = CurrentGuard()->GetOwner();
    if (!keeper || owner.empty()) return left;
    const auto tell = [&](LoanNumber number, const NotedLoan& noted) {
        left.push_back({number, noted.report, noted.question});
        if (!noted.about.empty()) told.insert(noted.about);
    };
    const auto isOurs = [&](const NotedLoan& noted) { return IsSame(noted.loan.owner, owner); };
    std::vector<NotedLoan> all = LoanFile::ReadAll();
    // The first note on a subject wins and later ones are deleted below, so a note that can only
    // be told, not given back, must not come before one of ours.
    std::ranges::stable_partition(all, isOurs);  // what can be given back counts first
    for (const NotedLoan& noted : all) {
        const Loan& loan = noted.loan;
        const bool isAsked = !noted.question.empty();
        if (!isOurs(noted) && !(isAsked && IsSameOverOtherProtocol(loan.owner, owner))) continue;
        LoanFile file;
        if (!file.TakeOver(loan.number)) continue;
        if (told.contains(noted.about)) {
            LoanFile::Delete(loan.number);
            continue;
        }
        if (!isOurs(noted)) {
            // Number 0 marks a loan that can't be given back over this protocol. Its file stays
            // for a connection over the other one.
            tell(0, noted);
            continue;
        }
        const bool isNotedAgain = std::ranges::any_of(m_entries, [&](const auto& entry) {
            return entry.second.isLeft && IsSame(entry.second.loan.taken, loan.taken);
        });
        // S_FALSE stands for nothing left to do: a loan already held from an earlier note skips
        // the question to the keeper, and its note is deleted below.
        HRESULT h = S_FALSE;
        if (!isNotedAgain) h = Insist([&] { return isAsked ? keeper->IsTaken(loan) : keeper->GiveBack(loan); });
        // A loan with a question that is still taken is kept for GiveBack. Other successes mean it
        // has been given back or is no longer taken, so the note goes; after a failure the file
        // stays for another attempt.
        if (h == S_OK && isAsked) {
            tell(loan.number, noted);
            m_entries[loan.number] = {loan, std::move(file), true};
        } else if (SUCCEEDED(h)) {
            LoanFile::Delete(loan.number);
        }
    }
    return left;
}
bool LoanBook::GiveBack(LoanNumber number) {
    const DeviceAccess access;
    const QorGroupLock lock;
    const auto keeper = FindKeeper();
    const auto entry = m_entries.find(number);
    if (!keeper || entry == m_entries.end()) return false;
    // A dead program's server may have been faster, and others have used it since.
    if (LoanFile::Exists(number) && FAILED(Insist([&] { return keeper->GiveBack(entry->second.loan); }))) return false;
    // Reached also when the file has gone, which counts as given back. After a failure the entry
    // stays, so the call can be repeated.
    Strike({&number, 1});
    return true;
}
