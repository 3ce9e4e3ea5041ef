#include "client/device/group/variableslots.h"
#include "catalogue/servers.h"
#include "catalogue/variables.h"
#include "client/device/delivery/messages.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/group.h"
#include "client/device/group/groupconnection.h"
#include "client/device/group/servergroup.h"
#include "client/device/group/transmitterguard.h"
#include <algorithm>
#include <map>

namespace {
struct Holding {
    int variable, former;  ///< `former`: what the index named before us
    int users = 0;         ///< 0: to be given back
};
/// Under QorGroupLock.
struct Book {
    std::shared_ptr<TransmitterGuard> connection;
    std::map<int, Holding> holdings;  // by slot
};
Book& TheBook() {
    static auto* one = new Book;
    if (one->connection != CurrentGuard()) *one = {CurrentGuard(), {}};
    return *one;
}

/// The index registers, for one look and one write.
class Indexes : public QorGroup {
public:
    Indexes() : QorGroup(GroupKind{L"VARIABLE_SLOTS"}) {}
    bool Read() {
        if (Start({}, WM_DATA_ARRIVED, false)) return false;
        std::vector<std::unique_ptr<ClientSideItem>> items;
        for (int slot = kFirstSlot; slot <= kLastSlot; ++slot)
            items.push_back(std::make_unique<ClientSideItem>(this, VariableSlots::IndexId(slot)));
        return !AddItems(std::move(items)) && !ReadActiveItems();
    }
    int operator[](int slot) const {
        const ClientSideItem* index = FindItem(VariableSlots::IndexId(slot));
        return index && index->HasGoodValue() ? ValueOf(index) : -1;
    }
    /// Neighbours travel together, and are refused together.
    void Write(const std::map<int, int>& variables) {
        for (const auto& [slot, variable] : variables) Plan(slot, variable);
        WritePendingItems(true);
        for (const auto& [slot, variable] : variables)
            if (variables.size() > 1 && !IsWritten(slot) && !CurrentGuard()->HasLoss()) Write({{slot, variable}});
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
    const auto isOurs = [&](int slot) {
        const auto held = book.holdings.find(slot);
        return held != book.holdings.end() && held->second.users;
    };
    const auto isSpare = [&](int slot) {
        if (book.holdings.contains(slot) || indexes[slot] == Variable::None) return true;
        for (int other = kFirstSlot; other < slot; ++other)
            if (!isOurs(other) && indexes[other] == indexes[slot]) return true;  // it shows nothing new
        return false;
    };
    std::vector<int> slots;
    for (int slot = kFirstSlot; slot <= kLastSlot; ++slot)
        if (!isOurs(slot) && indexes[slot] >= 0) slots.push_back(slot);
    if (const auto same = std::ranges::find(slots, wanted.operand, [&](int s) { return indexes[s]; });
        same != slots.end())
        return *same;
    if (!mayFill) return 0;
    if (std::ranges::count(slots, wanted.slot)) return wanted.slot;
    const auto spare = std::ranges::find_if(slots, isSpare);
    return spare == slots.end() ? 0 : *spare;
}
}  // namespace

std::vector<int> VariableSlots::Take(std::span<const StandIn* const> wanted, bool mayFill) {
    std::vector<int> taken(wanted.size());
    if (wanted.empty()) return taken;
    const QorGroupLock lock;
    Book& book = TheBook();
    Indexes indexes;
    if (!indexes.Read()) return taken;
    std::erase_if(book.holdings, [&](const auto& held) { return indexes[held.first] != held.second.variable; });

    std::map<int, int> written;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        const int variable = wanted[i]->operand;
        auto held = std::ranges::find(book.holdings, variable, [](const auto& h) { return h.second.variable; });
        if (held == book.holdings.end()) {
            const int slot = Choose(book, indexes, *wanted[i], mayFill);
            if (!slot) continue;
            const auto owed = book.holdings.find(slot);
            const int former = owed == book.holdings.end() ? indexes[slot] : owed->second.former;
            held = book.holdings.insert_or_assign(slot, Holding{variable, former}).first;
            if (indexes[slot] != variable) written[slot] = variable;
        }
        ++held->second.users;
        taken[i] = held->first;
    }
    if (written.empty()) return taken;
    indexes.Write(written);
    PauseForDevice(CurrentConnection().GetCurveWriteDelay());
    for (const auto& [slot, variable] : written)
        if (!indexes.IsWritten(slot)) {
            book.holdings.at(slot).users = 0;  // without an answer it may have been taken all the same
            std::ranges::replace(taken, slot, 0);
        }
    return taken;
}
void VariableSlots::GiveBack(std::span<const int> variables) {
    if (variables.empty()) return;
    const QorGroupLock lock;
    Book& book = TheBook();
    for (const int variable : variables)
        for (auto& [slot, held] : book.holdings)
            if (held.variable == variable && held.users) --held.users;
    const bool isAnyFree = std::ranges::any_of(book.holdings, [](const auto& h) { return !h.second.users; });
    Indexes indexes;
    if (!isAnyFree || CurrentGuard()->HasLoss() || !indexes.Read()) return;
    std::map<int, int> former;
    for (const auto& [slot, held] : book.holdings)
        if (!held.users && indexes[slot] == held.variable && held.variable != held.former) former[slot] = held.former;
    indexes.Write(former);
    std::erase_if(book.holdings, [&](const auto& h) { return !h.second.users && indexes.IsWritten(h.first); });
}

CString VariableSlots::IndexId(int slot) {
    return kRegisterBranch + Format(L"w40%d_TransmitterVarIndexSlot%02d", slot + 751, slot);
}
CString VariableSlots::ValueId(int slot) {
    return kRegisterBranch + Format(L"sfp30%d_TransmitterVarSlot%02d", 2 * slot + 783, slot);
}
