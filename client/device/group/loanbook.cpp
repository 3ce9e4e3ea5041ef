/*
 * Keeps the book of what was taken from the transmitter, in a file on disk and as a list with the
 * server's keeper. DescribeLoan rehearses the giving back to learn what it would write; Note files
 * the result, and Strike removes it. After a connection, FindLeft asks the keeper which filed
 * loans still stand, and GiveBack settles one of them. Entries count only for the transmitter
 * whose owner fields they carry.
 */
#include "client/device/group/loanbook.h"
#include "catalogue/models.h"
#include "catalogue/servers.h"
#include "client/device/group/groupconnection.h"
#include "client/device/group/hartcommand.h"
#include "client/device/group/rehearsal.h"
#include "client/device/group/servergroup.h"
#include "client/device/group/transmitterguard.h"
#include <algorithm>

// Never destroyed, so that it can still be used while other statics are torn down at exit.
LoanBook& TheLoans() {
    static auto* one = new LoanBook;
    return *one;
}

// Null without a server, or if it doesn't offer ILoans.
static CComPtr<ILoans> FindKeeper() {
    CComPtr<ILoans> keeper;
    if (const auto server = CurrentConnection().GetServer()) server->QueryInterface(&keeper);
    return keeper;
}

// The rehearsal has to live while giveBack runs, else the writes would really go out. If giveBack
// fails, the loan stays untouched.
DWORD DescribeLoan(std::span<const LoanSign> signs, const std::function<DWORD()>& giveBack, Loan& loan) {
    const Rehearsal rehearsal;
    if (const DWORD result = giveBack()) return result;
    loan.former = rehearsal.GetWrites();
    for (const LoanSign& sign : signs) {
        loan.taken.push_back(
            {.item = sign.item->GetServerId(), .value = sign.value, .mask = sign.mask, .isMeasured = sign.isMeasured});
        if (!sign.item->command) continue;
        for (const CString& id : sign.item->command->GetRequestIds())
            if (const ClientSideItem* field = sign.item->command->GetItem(id))
                loan.questions.push_back({field->GetServerId(), field->GetRequestedValue()});
    }
    const Model* model = modelOf(CurrentConnection().GetModel().type);
    if (!IsHartProtocol() && model && model->line != Family::Ostra)
        loan.byteOrderItem = kRegisterBranch + CString(L"wnc40521_FloatingPointByteOrderCode");
    return 0;
}

// The file comes first, so the disk has the loans before the server hears of them. Three loans
// that get 7, 8 and 9 return 7.
DWORD LoanBook::Note(std::span<NotedLoan> loans) {
    const QorGroupLock lock;
    for (NotedLoan& noted : loans) noted.loan.owner = CurrentGuard()->GetOwner();
    const DWORD first = m_file->Add(loans);
    TellServer();
    return first;
}
void LoanBook::Strike(std::span<const DWORD> numbers) {
    if (numbers.empty()) return;
    const QorGroupLock lock;
    m_file->Strike(numbers);
    TellServer();
}
// Ascending, as the map is sorted. An empty owner finds nothing, since it would tell no
// transmitter from another.
std::vector<DWORD> LoanBook::FindOwn() const {
    const Loan::Fields owner = CurrentGuard()->GetOwner();
    const auto isSame = [](const LoanField& a, const LoanField& b) { return a.item == b.item && a.value == b.value; };
    std::vector<DWORD> numbers;
    for (const auto& [number, noted] : m_file->GetAll())
        if (!owner.empty() && std::ranges::equal(noted.loan.owner, owner, isSame)) numbers.push_back(number);
    return numbers;
}
// Hands over the whole list each time, without what FindLeft has already seen: with m_lastLeft 4
// and own numbers 3, 4, 5 and 6 it sends 5 and 6.
void LoanBook::TellServer() {
    std::vector<Loan> loans;
    for (const DWORD number : FindOwn())
        if (number > m_lastLeft) loans.push_back(m_file->GetAll().at(number).loan);
    if (const auto keeper = FindKeeper()) keeper->Keep(loans);
}
void LoanBook::Close(bool tellsServer) {
    const QorGroupLock lock;
    if (const auto keeper = tellsServer ? FindKeeper() : nullptr) keeper->Keep({});
    // A new LoanFile counts from 1 again, so m_lastLeft has to go back to 0 with it; otherwise
    // TellServer would leave out new loans. What wasn't struck out stays in the old file.
    m_file.emplace();
    m_lastLeft = 0;
}

// Newest first. GiveBack takes device access and lock in the same order; the reverse in one of
// them could block two threads for good.
std::vector<LoanBook::Left> LoanBook::FindLeft() {
    const DeviceAccess access;
    const QorGroupLock lock;
    m_file->TakeOver();
    std::vector<Left> left;
    const auto keeper = FindKeeper();
    if (!keeper) return left;
    std::vector<DWORD> numbers = FindOwn();
    if (!numbers.empty()) m_lastLeft = numbers.back();
    std::ranges::reverse(numbers);
    for (const DWORD number : numbers) {
        const NotedLoan noted = m_file->GetAll().at(number);
        const HRESULT h = keeper->IsTaken(noted.loan);
        if (h == S_OK) left.push_back({number, noted.question});
        // Only a clear no strikes the entry out; after a failed question it stays for another
        // time. The server needn't be told, as these numbers don't exceed m_lastLeft.
        if (h == S_FALSE) m_file->Strike({&number, 1});
    }
    return left;
}
// The number must be in the book, else at() throws. On false the entry stays, and it can be tried
// again.
bool LoanBook::GiveBack(DWORD number) {
    const DeviceAccess access;
    const QorGroupLock lock;
    const auto keeper = FindKeeper();
    const Loan loan = m_file->GetAll().at(number).loan;
    if (!keeper || FAILED(keeper->GiveBack(loan))) return false;
    Strike(number);
    return true;
}
