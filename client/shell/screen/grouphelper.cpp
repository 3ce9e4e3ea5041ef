#include "client/shell/screen/grouphelper.h"
#include "client/device/access/busy.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/pause.h"
#include "client/device/displays/displays.h"
#include "client/shell/screen/controlvalue.h"
#include "platform/base/time.h"
#include "shared/qorwidgets/qorcontrol.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <tuple>

namespace {
using std::chrono::steady_clock;
constexpr int kSettleMs = 500;  // until the transmitter answers with the new value
constexpr int kHoldMs = 2000;

FILETIME EndOfHold() { return FILETIME::From(CoFileTimeNow().Value() + std::uint64_t(ScaledPause(kHoldMs)) * 10'000); }

/// Whether one write carries both: it is built from the fields of the command that reads them.
bool GoTogether(const ClientSideItem& one, const ClientSideItem& other) {
    if (one.road.method == WriteRoad::AsShown) return one.road.command == other.road.command;
    const auto carriesAll = [](WriteRoad::Method m) { return m == WriteRoad::Command || m == WriteRoad::FaultOutput; };
    return carriesAll(one.road.method) && carriesAll(other.road.method) && one.command == other.command &&
           one.road.command == other.road.command;
}

/// A failed write, or one that was taken and couldn't be read back.
bool MayHaveArrived(DWORD result) {
    return IsUnheard(result) || result == QOR_E_SYNC_READ_FAILED || result == QOR_E_OPC_CALL_FAILED;
}
/// The write may have arrived, and no command can tell.
bool IsInDoubt(const ClientSideItem& item, DWORD written) {
    return IsUnheard(written) && item.command == item.road.command;
}

/// What a group writes in its own way may be read from a word of bits, and the clock goes on.
bool HoldsRequested(const ClientSideItem& item) {
    constexpr double kRounding = 1e-6;
    VARIANT wanted = item.GetRequestedValue(), held = item.GetValue();
    if (item.road.method == WriteRoad::ByGroup || item.id.find(L"_RTC") != item.id.npos || wanted.vt == VT_BSTR ||
        held.vt == VT_EMPTY || VariantChangeType(wanted, wanted, VT_R8) != S_OK ||
        VariantChangeType(held, held, VT_R8) != S_OK)
        return true;
    // in another byte order a number may look like none
    return !(std::abs(held.dblVal - wanted.dblVal) > kRounding * std::abs(wanted.dblVal));
}
}  // namespace

template <class Visit>
void QorGroupHelper::EachControl(Visit visit) const {
    QorGroup* group = GetGroup();
    if (!group) return;
    for (const auto& item : group->GetItems()) {
        if (item->ShownBy<ShowSpecialUnitLabel>()) continue;  // its controls choose the unit, not the name
        for (const int id : item->controls) {
            QorControl* control = nullptr;
            CWnd* window = m_window.GetDlgItem(id);
            if (window && QorControlUtility::IsQorControl(window, control)) visit(item, *window, *control);
        }
    }
}

bool QorGroupHelper::IsAnyControlHot(std::span<const int> except) const {
    bool hot = false;
    EachControl([&](auto&, CWnd& window, QorControl& control) {
        hot |= control.IsHot() && !std::ranges::count(except, window.GetDlgCtrlID());
    });
    return hot;
}
void QorGroupHelper::RestoreEditedControls() {
    EachControl([](auto&, CWnd&, QorControl& control) {
        if (control.IsHot()) control.ChangeToCoolValue();
    });
}

DWORD QorGroupHelper::CollectChanges(Changes& changes) {
    DWORD result = 0;
    EachControl([&](const std::shared_ptr<ClientSideItem>& item, CWnd& window, QorControl& control) {
        if (result || !control.IsHot()) return;
        // What a hidden control holds was worked out from its item's last value: the other bits of a word, say.
        const bool isFromOldValue = !window.IsShown() && !item->HasGoodValue();
        result = isFromOldValue ? DWORD(QOR_E_SYNC_READ_FAILED) : TakeControlValue(*item, window);
        if (result == QOR_E_ITEM_HAS_NO_DATA) {  // it was filled in before its first value came
            ClientSideItem* unread = item.get();
            result = GetGroup()->ReadItems({&unread, 1});
            if (!result) result = TakeControlValue(*item, window);
        }
        if (result)
            window.SetFocus();  // the user sees which one is meant
        else
            changes.push_back({item, &control});
    });
    return result;
}

DWORD QorGroupHelper::WriteChanges(const ProcessingToken& token, int delayMs, bool readBack,
                                   std::span<const int> except, const Expectations& expected) {
    m_holdsOtherNumber = m_mayHoldUnconfirmed = false;
    if (!token) return QOR_E_ALREADY_BUSY;
    Changes changes;
    if (const DWORD result = CollectChanges(changes)) return result;
    std::erase_if(changes, [&](const Change& c) {
        return std::ranges::count(except, dynamic_cast<CWnd&>(*c.control).GetDlgCtrlID()) != 0;
    });
    const DeviceAccess access;
    const auto plain = std::stable_partition(changes.begin(), changes.end(),
                                             [](const Change& c) { return c.item->road.method != WriteRoad::Plain; });
    DWORD result = WriteThroughCommands({changes.begin(), plain}, expected);
    if (!result && plain != changes.end()) result = WritePlain({plain, changes.end()}, delayMs, readBack, expected);
    for (const Change& c : changes)
        if (std::all_of(changes.begin(), changes.end(),
                        [&](auto& o) { return o.control != c.control || o.isConfirmed; }))
            c.control->ClearHot(true);
    m_holdsOtherNumber |=
        std::ranges::any_of(changes, [](const Change& c) { return c.isConfirmed && !HoldsRequested(*c.item); });
    return result;
}

DWORD QorGroupHelper::WriteThroughCommands(std::span<Change> changes, const Expectations& expected) {
    DWORD result = 0;
    for (auto first = changes.begin(); first != changes.end();) {
        const auto end = std::stable_partition(first + 1, changes.end(),
                                               [&](const Change& c) { return GoTogether(*first->item, *c.item); });
        ClientSideItem* lead = first->item.get();
        for (auto c = first; c != end; ++c) {
            c->item->SetValue(c->item->GetRequestedValue());
            if (c->item->road.method == WriteRoad::FaultOutput) lead = c->item.get();
        }
        const DWORD written = GetGroup()->WriteItemByMethod(lead, lead->GetRequestedValue(), expected);
        if (written) result = written;
        m_mayHoldUnconfirmed |= MayHaveArrived(written);
        for (; first != end; ++first) {
            first->isConfirmed = !written;
            // Also where nothing was read back, the value is no edit any more that a later request might take.
            if (const VARIANT own = first->item->TakeOwnValue(); !written && own.vt != VT_EMPTY)
                first->item->StoreRead(own, OPC_QUALITY_GOOD, CoFileTimeNow());
            if (IsInDoubt(*first->item, written)) first->item->StoreRead({}, OPC_QUALITY_GOOD, CoFileTimeNow());
        }
    }
    return result;
}

DWORD QorGroupHelper::WritePlain(std::span<Change> changes, int delayMs, bool readBack, const Expectations& expected) {
    QorGroup& group = *GetGroup();
    const bool hasNumbers =
        std::ranges::any_of(changes, [](const Change& c) { return c.item->GetRequestedValue().vt == VT_R4; });
    if (const DWORD result = hasNumbers ? Session().RenewFloatByteOrder(0) : 0) return result;
    const int order = Session().GetFloatByteOrder();
    const FILETIME holdUntil = EndOfHold();
    for (const Change& c : changes) c.item->FlagPending();
    DWORD result = group.WritePendingItems(false, delayMs);
    const auto written = steady_clock::now();
    m_mayHoldUnconfirmed |= MayHaveArrived(result);
    if (!result) std::ignore = group.Check(expected);  // within the pause; the write stands
    if (!result && hasNumbers) Session().RenewFloatByteOrder(0);
    m_holdsOtherNumber = hasNumbers && Session().GetFloatByteOrder() != order;
    PauseForDevice(kSettleMs - int((steady_clock::now() - written) / std::chrono::milliseconds(1)));
    for (const Change& c : changes)  // older values of the subscription don't get in the way
        if (!c.item->IsWriteFailed()) c.item->StoreRead(c.item->GetRequestedValue(), OPC_QUALITY_GOOD, CoFileTimeNow());
    const bool isSilent = result == QOR_S_NO_RESPONSE &&
                          std::ranges::all_of(changes, [](const Change& c) { return c.item->IsWriteFailed(); });
    if (!readBack)
        group.SetDisplayHold(holdUntil);
    else if (!isSilent)  // a read would wait as long again
        if (const DWORD read = group.ReadPendingItems(); !result) result = read;
    for (Change& c : changes) {
        c.isConfirmed = !c.item->IsWriteFailed() && !c.item->IsReadFailed();
        m_mayHoldUnconfirmed |= !c.item->IsWriteFailed() && !c.isConfirmed;
        c.item->ClearPending();
    }
    return result;
}
