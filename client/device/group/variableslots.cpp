/*
 * Points the transmitter's slots at the variables that screens want, and later restores what the
 * slots showed before. Take reads all indexes, forgets holdings whose slot has changed, and hands
 * out claims, reusing a held slot for the same variable. The book keeps one reference to each
 * claim; once the screens have dropped theirs, the slot is free and GiveBack writes its former
 * index. Changes are entered in the loan book before they are written, and struck when the holding
 * ends. The book belongs to one connection and is used under QorGroupLock, while `g_hasHoldings`
 * lets AreOwed and GiveBack return early without it.
 */
#include "client/device/group/variableslots.h"
#include "catalogue/servers.h"
#include "catalogue/variables.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/group.h"
#include "client/device/loans/loanbook.h"
#include <algorithm>
#include <atomic>
#include <map>

namespace {
struct Holding {
    SlotClaim claim = {};
    int former;  ///< what the index named before us
    std::vector<LoanNumber> loans = {};
    bool isWritten = false;  ///< by us, and confirmed
    // The book's own reference is the first, so only a count of 2 or more means that somebody else
    // has the claim.
    bool IsUsed() const { return claim.use_count() > 1; }
    // A free slot whose variable is the former one needs no write, so nothing is owed for it.
    bool IsOwed() const { return !IsUsed() && claim->variable != former; }
};
/// Under QorGroupLock.
struct Book {
    std::shared_ptr<TransmitterGuard> connection = {};
    std::map<int, Holding> holdings = {};  // by slot
    std::map<int, int> losses = {};        // how often another master has taken a slot from us
};
std::atomic<bool> g_hasHoldings = false;
Book& TheBook() {
    static auto* one = new Book;
    // Another connection starts with an empty book: holdings and losses of the old one say nothing
    // about its slots. The book shares ownership of the guard, so a new guard can't turn up at the
    // old one's address and pass for it.
    if (const auto present = CurrentGuard(); one->connection != present) {
        *one = {present};
        g_hasHoldings = false;
    }
    return *one;
}
void Erase(Book& book, const std::function<bool(int slot, const Holding&)>& isOver) {
    std::vector<LoanNumber> loans;
    std::erase_if(book.holdings, [&](const auto& held) {
        const bool over = isOver(held.first, held.second);
        if (over) loans.insert(loans.end(), held.second.loans.begin(), held.second.loans.end());
        return over;
    });
    // Lost and returned holdings both end here, so their loans are struck and the flag is renewed
    // in one place.
    if (!loans.empty()) TheLoans().Strike(loans);
    g_hasHoldings = !book.holdings.empty();
}
/// Of the slots that are to show these variables.
void NoteLoans(Book& book, std::map<int, int> variables) {
    // A reused slot may be wanted for the very variable it showed at first: former 3, then 7, now
    // 3 again. That borrows nothing new. Each slot must already have its holding, or at() throws.
    std::erase_if(variables, [&](const auto& v) { return v.second == book.holdings.at(v.first).former; });
    std::vector<NotedLoan> noted;
    for (const auto& [slot, variable] : variables) {
        const auto field = [id = VariableSlots::IndexId(slot)](int index) {
            return LoanField{id, VARIANT(std::int16_t(index))};
        };
        noted.push_back({{.taken = {field(variable)}, .former = {field(book.holdings.at(slot).former)}}});
    }
    LoanNumber number = TheLoans().Note(noted);
    // Note gives the first number and the others follow it in the order of `noted`. Both loops
    // walk the same map, so each slot gets its own loan.
    for (const auto& [slot, variable] : variables) book.holdings.at(slot).loans.push_back(number++);
}

/// The index registers, for one look and one write.
class Indexes : public QorGroup {
public:
    Indexes() : QorGroup(GroupKind{L"VARIABLE_SLOTS"}) {}
    DWORD Read() {
        if (const DWORD r = Start({}, false)) return r;
        std::vector<std::unique_ptr<ClientSideItem>> items;
        for (int slot = kFirstSlot; slot <= kLastSlot; ++slot)
            items.push_back(std::make_unique<ClientSideItem>(this, VariableSlots::IndexId(slot)));
        const DWORD result = AddItems(std::move(items));
        return result ? result : ReadActiveItems();
    }
    // -1 stands for an index without a good value. Choose passes over such slots, and Take regards
    // a holding there as lost.
    int operator[](int slot) const {
        const ClientSideItem* index = FindItem(VariableSlots::IndexId(slot));
        return index && index->HasGoodValue() ? ValueOf(index) : -1;
    }
    /// Neighbours travel together, and are refused together.
    DWORD Write(const std::map<int, int>& variables) {
        for (const auto& [slot, variable] : variables) Plan(slot, variable);
        const DWORD together = WritePendingItems(true);
        // A lone slot ends the recursion. Otherwise each slot that failed is tried again by
        // itself, so that one refused index doesn't keep its neighbours from being written.
        if (!together || variables.size() == 1) return together;
        DWORD result = 0;
        for (const auto& [slot, variable] : variables) {
            if (IsWritten(slot)) continue;
            // Once the transmitter is silent the single tries are skipped, and the first failure
            // stands for the slots that are left.
            if (const DWORD r = CurrentGuard()->HasLoss() ? together : Write({{slot, variable}})) result = r;
        }
        return result;
    }
    bool IsWritten(int slot) const { return !FindItem(VariableSlots::IndexId(slot))->IsWriteFailed(); }

private:
    void Plan(int slot, int variable) {
        ClientSideItem* index = FindItem(VariableSlots::IndexId(slot));
        index->SetRequestedValue(VARIANT(std::int16_t(variable)));
        index->FlagPending();
    }
};

/// Another master's slot is left alone, unless it is the one that is meant for the variable.
int Choose(const Book& book, const Indexes& indexes, const StandIn& wanted, bool mayFill) {
    constexpr int kMostLosses = 1;  // one may come from a restart; to go on would be a fight over the slot
    const auto isOurs = [&](int slot) {
        const auto held = book.holdings.find(slot);
        return held != book.holdings.end() && held->second.IsUsed();
    };
    const auto showsNothingNew = [&](int slot) {
        for (int other = kFirstSlot; other < slot; ++other)
            if (!isOurs(other) && indexes[other] == indexes[slot]) return true;
        return false;
    };
    std::vector<int> slots;
    for (int slot = kFirstSlot; slot <= kLastSlot; ++slot)
        if (!isOurs(slot) && indexes[slot] >= 0) slots.push_back(slot);
    const auto index = [&](int slot) { return indexes[slot]; };
    // A slot that shows the variable already needs no write, so it is taken even without `mayFill`
    // and however often it was lost before.
    if (const auto same = std::ranges::find(slots, wanted.operand, index); same != slots.end()) return *same;
    if (!mayFill) return 0;
    // The first confirmed loss leaves a slot in the running; with the second it is no longer
    // filled for this connection.
    std::erase_if(slots, [&](int slot) {
        const auto lost = book.losses.find(slot);
        return lost != book.losses.end() && lost->second > kMostLosses;
    });
    if (std::ranges::count(slots, wanted.slot)) return wanted.slot;
    const auto isEmpty = [&](int slot) {
        const auto held = book.holdings.find(slot);
        return indexes[slot] == Variable::None || (held != book.holdings.end() && held->second.IsOwed());
    };
    if (const auto empty = std::ranges::find_if(slots, isEmpty); empty != slots.end()) return *empty;
    // Searched from the last slot down. With the indexes 5, 7, 5 the third slot repeats the first
    // and can be spared, provided that the first isn't in use by us.
    const auto spare = std::find_if(slots.rbegin(), slots.rend(), showsNothingNew);  // the first ones are read the most
    return spare == slots.rend() ? 0 : *spare;
}
}  // namespace

std::optional<std::vector<SlotClaim>> VariableSlots::Take(std::span<const StandIn* const> wanted, bool mayFill) {
    std::vector<SlotClaim> taken(wanted.size());
    if (wanted.empty()) return taken;
    if (CurrentGuard()->HasLoss()) return {};
    const QorGroupLock lock;
    Book& book = TheBook();
    Indexes indexes;
    if (const DWORD result = indexes.Read()) {
        // Busy or silent tells nothing about the slots, so there is no answer at all and the
        // caller can ask again. After another failure each variable gets a null claim.
        if (result == QOR_E_ALREADY_BUSY || CurrentGuard()->HasLoss()) return {};
        return taken;  // it has no slots
    }
    Erase(book, [&](int slot, const Holding& held) {
        const bool isLost = indexes[slot] != held.claim->variable;
        // Only a confirmed write counts as taken from us. An index that never took our value is no
        // sign of another master.
        if (isLost && held.isWritten) ++book.losses[slot];
        return isLost;
    });

    std::map<int, int> written;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        const int variable = wanted[i]->operand;
        // A variable that is asked for twice finds the holding made for the first request, and
        // both get the same claim.
        auto held = std::ranges::find(book.holdings, variable, [](const auto& h) { return h.second.claim->variable; });
        if (held == book.holdings.end()) {
            const int slot = Choose(book, indexes, *wanted[i], mayFill);
            if (!slot) continue;
            // A free holding that is reused stays as it is, with its first `former`. If the slot
            // went from 3 to 7 and is now to show 9, GiveBack still restores 3.
            held = book.holdings.try_emplace(slot, Holding{.former = indexes[slot]}).first;
            held->second.claim = std::make_shared<const VariableSlot>(VariableSlot{slot, variable});
            held->second.isWritten = false;
            if (indexes[slot] != variable) written[slot] = variable;
        }
        // This copy makes the slot count as used, so Choose won't give it to a later variable of
        // the same list.
        taken[i] = held->second.claim;
    }
    g_hasHoldings = !book.holdings.empty();
    if (written.empty()) return taken;
    // Noted before the write, so the former index is on record even if the write is cut short.
    NoteLoans(book, written);
    indexes.Write(written);
    PauseForDevice(CurrentConnection().GetCurveWriteDelay());
    for (const auto& [slot, variable] : written) book.holdings.at(slot).isWritten = indexes.IsWritten(slot);
    for (SlotClaim& claim : taken)  // without an answer it may have been written all the same, and is to be given back
        if (claim && written.contains(claim->number) && !indexes.IsWritten(claim->number)) claim.reset();
    return taken;
}
bool VariableSlots::AreOwed() {
    if (!g_hasHoldings) return false;
    const QorGroupLock lock;
    return std::ranges::any_of(TheBook().holdings, [](const auto& held) { return held.second.IsOwed(); });
}
DWORD VariableSlots::GiveBack() {
    if (!g_hasHoldings) return 0;
    if (CurrentGuard()->HasLoss()) return QOR_S_NO_RESPONSE;
    const QorGroupLock lock;
    if (!CurrentGuard()->IsIdentified()) return 0;
    Book& book = TheBook();
    std::vector<int> unused;
    for (const auto& [slot, held] : book.holdings)
        if (!held.IsUsed()) unused.push_back(slot);
    if (unused.empty()) return 0;
    Indexes indexes;
    if (const DWORD result = indexes.Read()) return result;
    std::map<int, int> former;
    // An index that no longer shows our variable was changed by somebody else, and is not
    // overwritten.
    for (const int slot : unused)
        if (const Holding& held = book.holdings.at(slot);
            indexes[slot] == held.claim->variable && indexes[slot] != held.former)
            former[slot] = held.former;
    const DWORD result = indexes.Write(former);
    // Slots that needed no write are dropped too, as no write has failed for them. A failed one
    // stays in the book for the next call.
    Erase(book, [&](int slot, const Holding&) { return std::ranges::count(unused, slot) && indexes.IsWritten(slot); });
    return result;
}

// Index ids go up by one for each slot and value ids by two: slot 3 has w40754 and sfp30789.
CString VariableSlots::IndexId(int slot) {
    return kRegisterBranch + Format(L"w40%d_TransmitterVarIndexSlot%02d", slot + 751, slot);
}
CString VariableSlots::ValueId(int slot) {
    return kRegisterBranch + Format(L"sfp30%d_TransmitterVarSlot%02d", 2 * slot + 783, slot);
}
