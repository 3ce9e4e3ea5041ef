// The client's picture of one item of the server: its value, what is about to be written, and who shows it.
#pragma once
#include "client/device/group/binding.h"
#include "client/device/group/itemsource.h"
#include "platform/base/variant.h"
#include "platform/com/opctypes.h"
#include <memory>
#include <optional>

struct VariableSlot;

/// Values arrive on worker threads, so whatever can change there is reached through functions, each of them atomic.
class ClientSideItem {
public:
    ClientSideItem(QorGroup* group, CString itemId, DisplayPtr display = {}, std::vector<int> controls = {});
    ClientSideItem(const ClientSideItem&) = delete;

    // ---- What it was made for
    QorGroup* const group;  ///< null: stands alone, for a conversion
    const CString id;
    const ItemSource source;
    const DisplayPtr display;
    std::vector<int> controls;       ///< those that show the value
    HartCommand* command = nullptr;  ///< the one that reads it
    WriteRoad road;
    bool isValueRequired = true;  ///< else no screen shows it
    template <class D>
    const D* ShownBy() const {
        return dynamic_cast<const D*>(display.get());
    }

    // ---- The value. Without one the answer is QOR_E_ITEM_HAS_NO_DATA and the output 0.
    VARIANT GetValue() const;
    /// The user's, until the transmitter tells its own. HartCommand::CopyRequestFrom takes it into a request.
    void SetValue(const VARIANT&);
    VARIANT TakeOwnValue();     ///< what SetValue gave, else empty; the item has the transmitter's again
    bool HasGoodValue() const;  ///< of the transmitter that is there, and surely this one
    DWORD GetLongValue(int& out) const;
    DWORD GetULongValue(DWORD& out) const;
    DWORD GetBoolValue(bool& out) const;
    DWORD GetFloatValue(float& out) const;
    DWORD GetValueText(CString& out, bool localeFormat = true) const;
    DWORD GetValueTextFullPrecision(CString& out) const;
    DWORD GetValueTextBlankNaN(CString& out) const;
    void SetPrecision(int decimals) { m_precision = decimals; }  ///< of a float's text
    int GetPrecision() const { return m_precision; }
    WORD GetQuality() const;
    FILETIME GetTimeStamp() const;

    bool IsLost() const;      ///< nobody has answered, or not any more
    bool IsRefused() const;   ///< the transmitter has answered, without such a value
    bool IsEverRead() const;  ///< else it is only written
    bool HadValue() const;    ///< the transmitter has told one, whatever it answers now

    // ---- The value to write
    void SetRequestedValue(const VARIANT&);
    VARIANT GetRequestedValue() const;  ///< a float in the transmitter's byte order, as it is known now
    /// Text that isn't wholly a value of the item's type changes nothing and answers QOR_E_VALUE_OUT_OF_RANGE; the type
    /// is known as soon as the item had a value.
    DWORD SetText(const CString& text);
    void FlagPending();  ///< it takes part in the group's next read or write
    void ClearPending();
    bool IsPending() const;
    void SetReadFailed(bool);
    bool IsReadFailed() const;
    void SetWriteFailed(bool);
    bool IsWriteFailed() const;

    // ---- News
    bool IsChanged() const;  ///< the controls have to be refreshed
    void SetChanged(bool);
    bool IsFreshRead() const;  ///< read from the device on request: shown even if unchanged
    void ClearFreshRead();
    void ForgetUnchangedRead();  ///< a read that brought what the item had is no news
    /// Takes a value that came by subscription, unless the item holds a newer one: a scan may be older than a write. Of
    /// an answer without data, "busy" for instance, it takes the quality alone.
    void Deliver(const VARIANT& value, WORD quality, FILETIME stamp, bool isRead);
    void StoreRead(const VARIANT& value, WORD quality, FILETIME stamp);
    void Confirm(const VARIANT& value, FILETIME stamp);  ///< still the same then? Else nothing happens
    void Await();  ///< its value may be outdated, until one arrives that is younger than this call
    bool IsAwaited() const;

    // ---- On the server
    const CString& GetServerId() const { return m_serverId; }
    /// Before it is added there: from now on its value is the slot's, while the index names its variable.
    void SetSlot(std::shared_ptr<const VariableSlot>, std::shared_ptr<const ClientSideItem> index);
    void AwaitSlot();  ///< it has no value until it gets one
    void DropSlot();
    bool AwaitsSlot() const { return m_awaitsSlot; }
    const std::shared_ptr<const ClientSideItem>& GetSlotIndex() const { return m_slotIndex; }  ///< null: it has none
    bool HasLostSlot() const { return m_slotIndex && m_slotIndex->HasGoodValue() && ShowsAnother(); }
    bool IsUnconfirmed() const { return source.isAssumed || (source.NeedsSlot() && !m_slotIndex); }
    void SetServerSide(const OPCITEMRESULT&, bool accepted);
    bool IsOnServer() const;   ///< false: not yet, or refused
    bool IsWriteOnly() const;  ///< a field that only a request has
    OPCHANDLE GetServerHandle() const;
    OPCHANDLE clientHandle;  ///< by which the server names it to us
    bool isActive = true;    ///< gets values by subscription

    /// Between the server's order of bytes and ours, by the connected transmitter's code. Works both ways.
    static float FixFloatByteOrder(float);

private:
    struct State {
        VARIANT value, lastNonEmpty, previous, requested;
        std::optional<VARIANT> beneathOwn;  // the transmitter's, while `value` is the user's
        WORD quality = 0, previousQuality = 0;
        FILETIME timeStamp;
        bool isChanged = false, isFreshRead = true, isAwaited = false;
        bool isPending = false, readFailed = false, writeFailed = false;
        bool isOnServer = false;
        OPCITEMRESULT server;
        void Store(const VARIANT&, WORD quality, FILETIME stamp);
        bool Differs() const;
    };
    DWORD FormatValue(CString&, int decimals, bool localeFormat) const;
    template <class T>
    T Get(T State::*) const;
    template <class T>
    void Set(T State::*, const T&);
    bool ShowsAnother() const;  ///< or it isn't known yet what the slot shows
    State m_state;
    CString m_serverId;
    std::shared_ptr<const VariableSlot> m_slot;
    std::shared_ptr<const ClientSideItem> m_slotIndex;
    bool m_awaitsSlot = false;
    int m_precision = 5;
};
