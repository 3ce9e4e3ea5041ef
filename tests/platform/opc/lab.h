// A server of four registers without tables. Its device can be made to take its time.
#pragma once
#include "platform/opc/addressspace.h"
#include "platform/opc/server.h"
#include "tests/platform/data/scratch.h"
#include "tests/registry.h"

// Gives the tests a whole OPC server in memory, together with a client that listens to it. Tag
// reads and writes end in the one global device, whose map is guarded by its mutex, while the
// scanner's operations first have to pass its semaphore. A test that takes the semaphore therefore
// stalls scanner reads, scanner writes and the end of communication until it gives it back. The
// factories lead from module to component to configuration, address space and tag. The subscriber
// queues what it is told, and the test fetches it entry by entry.
struct Device {
    std::mutex lock;
    std::map<CString, VARIANT> registers;
    CSemaphore line{1, 1};                   // whoever takes it holds every exchange up
    std::atomic<bool> isReadInTurn = false;  // the latest; another one lets others pass
    CEvent closing;                          // the communication is about to end, which takes the line too
    void Set(const CString& name, VARIANT value) {
        std::lock_guard held(lock);
        registers[name] = std::move(value);
    }
    VARIANT Get(const CString& name) {
        std::lock_guard held(lock);
        // Looking up a name that was never set inserts a default VARIANT for it, so even reading
        // can change the map and needs the lock.
        return registers[name];
    }
};
inline Device theDevice;

struct LabItem : COPCMemoryDataItem {
    LabItem(VARTYPE type, DWORD rights) {
        SetRawDataType(type);
        SetAccessRights(rights);
    }
};
struct LabTag : COPCMemoryTag {
    HRESULT ReadValue(COPCReadOperation&, FILETIME&, WORD& quality, VARIANT& value) override {
        value = theDevice.Get(Name());
        // An empty register shows in its quality alone; the result stays S_OK.
        quality = value.vt == VT_EMPTY ? OPC_QUALITY_BAD : OPC_QUALITY_GOOD;
        return S_OK;
    }
    HRESULT WriteValue(COPCWriteOperation&, const VARIANT& value) override {
        theDevice.Set(Name(), value);
        return S_OK;
    }
    HRESULT GetProperty(DWORD id, VARIANT& value) const override {
        // Ids other than the two ends of the range go to the base class; 102 answers 200 and 103
        // answers 0.
        if (id != 102 && id != 103) return COPCMemoryTag::GetProperty(id, value);
        value = VARIANT(id == 102 ? 200.0 : 0.0);  // the engineering range
        return S_OK;
    }
    // What follows the last dot names the register, so "line.flow" gives "flow". Without a dot
    // rfind returns npos, adding 1 wraps to 0 and the whole id is the name.
    CString Name() const { return GetItemID().substr(GetItemID().rfind(L'.') + 1); }
};
struct LabSpace : COPCMemoryAS {
    HRESULT DBExchange(const CDatabase&, bool, COPCConfiguration&) override {
        for (const wchar_t* name : {L"flow", L"density", L"total"})
            GetRoot().Add(std::make_unique<LabItem>(VT_R4, OPC_READABLE | OPC_WRITEABLE), name);
        // Clients get read access only; a test can still fill this one through Device::Set, which
        // knows no access rights.
        GetRoot().Add(std::make_unique<LabItem>(VT_BSTR, OPC_READABLE), L"tag");
        return S_OK;
    }
    std::shared_ptr<COPCMemoryTag> CreateTag() const override { return std::make_shared<LabTag>(); }
};
struct LabConfiguration : COPCConfiguration {
    HRESULT DBExchange(const CDatabase&, bool) override { return S_OK; }
    std::shared_ptr<COPCMemoryAS> CreateAddressSpace() override { return std::make_shared<LabSpace>(); }
};
struct LabScanner : COPCScanner {
    struct Read : COPCReadOperation {
        using COPCReadOperation::COPCReadOperation;
        HRESULT Execute() override {
            // Stored before the wait in Exchange, so a test that holds the line can see which sort
            // of read has arrived: true if it has no way to be stopped.
            theDevice.isReadInTurn = !m_givesWay.stop_possible();
            return Exchange();
        }
    };
    struct Write : COPCWriteOperation {
        using COPCWriteOperation::COPCWriteOperation;
        HRESULT Execute() override { return Exchange(); }
    };
    // A gate and not a lock on the data: the line is given back at once, so it delays whoever
    // comes while a test holds it but does not cover access to the registers.
    static HRESULT Exchange() {
        theDevice.line.Lock();
        theDevice.line.Unlock();
        return S_OK;
    }
    HRESULT StopCommunication() override {
        // Set first, so a test holding the line learns that the stop has begun; after the wait the
        // event would come only once the line was free.
        theDevice.closing.SetEvent();
        return Exchange();
    }
    std::unique_ptr<COPCReadOperation> CreateReadOperation() override { return std::make_unique<Read>(*this); }
    std::unique_ptr<COPCWriteOperation> CreateWriteOperation() override { return std::make_unique<Write>(*this); }
};
struct LabComponent : COPCComponent {
    CString GetComponentName() const override { return L"Lab"; }
    CString GetDescription() const override { return L"Lab Server"; }
    CString GetVendorName() const override { return L"QOR"; }
    std::unique_ptr<COPCConfiguration> CreateConfiguration() override { return std::make_unique<LabConfiguration>(); }
    std::unique_ptr<COPCScanner> CreateScanner() override { return std::make_unique<LabScanner>(); }
};
struct LabModule : COPCModule {
    HRESULT CreateComponent(DWORD, std::shared_ptr<COPCComponent>& component) override {
        component = std::make_shared<LabComponent>();
        return S_OK;
    }
};

/// What a subscriber was told, in order.
struct Told {
    enum Kind { Change, Read, Written, Cancelled } kind;
    DWORD transaction = 0;
    std::map<OPCHANDLE, VARIANT> values;  // by client handle
    std::vector<HRESULT> errors;
};
class Subscriber : public ComObject, public IOPCDataCallback {
public:
    HRESULT OnDataChange(DWORD transaction, OPCHANDLE, HRESULT, HRESULT, std::span<const OPCHANDLE> clients,
                         std::span<const VARIANT> values, std::span<const WORD>, std::span<const FILETIME>,
                         std::span<const HRESULT> errors) override {
        return Add(Told::Change, transaction, clients, values, errors);
    }
    HRESULT OnReadComplete(DWORD transaction, OPCHANDLE, HRESULT, HRESULT, std::span<const OPCHANDLE> clients,
                           std::span<const VARIANT> values, std::span<const WORD>, std::span<const FILETIME>,
                           std::span<const HRESULT> errors) override {
        return Add(Told::Read, transaction, clients, values, errors);
    }
    HRESULT OnWriteComplete(DWORD transaction, OPCHANDLE, HRESULT, std::span<const OPCHANDLE>,
                            std::span<const HRESULT> errors) override {
        return Add(Told::Written, transaction, {}, {}, errors);
    }
    HRESULT OnCancelComplete(DWORD transaction, OPCHANDLE) override {
        return Add(Told::Cancelled, transaction, {}, {}, {});
    }
    // Waits up to 20 seconds for a call. If none comes, the expectation fails and an empty Told is
    // returned, whose zero kind reads as Change.
    Told Next() {
        EXPECT_TRUE(m_count.Lock(20000));
        // Taken only after the wait; the other way round Add could not get in to deliver.
        std::lock_guard held(m_lock);
        if (m_all.empty()) return {};
        Told first = std::move(m_all.front());
        m_all.pop_front();
        return first;
    }

private:
    HRESULT Add(Told::Kind kind, DWORD transaction, std::span<const OPCHANDLE> clients, std::span<const VARIANT> values,
                std::span<const HRESULT> errors) {
        Told told{kind, transaction, {}, {errors.begin(), errors.end()}};
        // Values pair with client handles by position, and a handle that occurs twice keeps its
        // later value. Writes and cancellations pass no handles and skip this.
        for (std::size_t i = 0; i < clients.size(); ++i) told.values[clients[i]] = values[i];
        std::lock_guard held(m_lock);
        m_all.push_back(std::move(told));
        // Counted only after the entry is in the queue, so a waiter that gets through finds one.
        m_count.Unlock();
        return S_OK;
    }
    std::mutex m_lock;
    std::deque<Told> m_all;
    CSemaphore m_count{0, 1 << 20};
};
