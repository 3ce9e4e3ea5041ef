// The interfaces of an OPC group. Items are named by the handles that AddItems gave them.
#pragma once
#include "platform/com/opctypes.h"
#include <span>

// An object that serves a group overrides these methods; the bodies here hand their own parameters
// to Call. Call passes bare addresses on, so they must be listed completely and in declared order.
struct IOPCGroupStateMgt : virtual IUnknown {
    static constexpr IID iid{"39C13A50-011E-11D0-9675-0020AFD8ADB3"};
    // In a remote call any of the eight pointers may be null. The object's side gets real
    // variables for them, and a part that it doesn't fill arrives as the default value.
    virtual HRESULT GetState(DWORD* rate, BOOL* active, CString* name, LONG* timeBias, float* percentDeadband,
                             LCID* lcid, OPCHANDLE* hClientGroup, OPCHANDLE* hServerGroup) {
        return Call<&IOPCGroupStateMgt::GetState>(rate, active, name, timeBias, percentDeadband, lcid, hClientGroup,
                                                  hServerGroup);
    }
    /// A null pointer leaves that part of the state alone.
    virtual HRESULT SetState(const DWORD* requestedRate, DWORD* revisedRate, const BOOL* active, const LONG* timeBias,
                             const float* percentDeadband, const LCID* lcid, const OPCHANDLE* hClientGroup) {
        // revisedRate is the one result here; the other six are inputs. With active alone given,
        // its flag is true and followed by the value, and the other five flags are false.
        return Call<&IOPCGroupStateMgt::SetState>(requestedRate, revisedRate, active, timeBias, percentDeadband, lcid,
                                                  hClientGroup);
    }
    virtual HRESULT SetName(const CString& name) { return Call<&IOPCGroupStateMgt::SetName>(name); }
    // The wanted interface travels inside group; a clone that doesn't offer it is refused with
    // E_NOINTERFACE.
    virtual HRESULT CloneGroup(const CString& name, OutInterface group) {
        return Call<&IOPCGroupStateMgt::CloneGroup>(name, group);
    }
};

struct IOPCItemMgt : virtual IUnknown {
    static constexpr IID iid{"39C13A54-011E-11D0-9675-0020AFD8ADB3"};
    // Entry i of results and errors belongs to items[i]. SameLengths compares spans, not these
    // vectors, so the implementation has to size them.
    virtual HRESULT AddItems(std::span<const OPCITEMDEF> items, std::vector<OPCITEMRESULT>& results,
                             std::vector<HRESULT>& errors) {
        return Call<&IOPCItemMgt::AddItems>(items, results, errors);
    }
    // By OPC convention this checks the items without adding them. It has the parameters of
    // AddItems but an id of its own, since the method's name goes into the hash.
    virtual HRESULT ValidateItems(std::span<const OPCITEMDEF> items, std::vector<OPCITEMRESULT>& results,
                                  std::vector<HRESULT>& errors) {
        return Call<&IOPCItemMgt::ValidateItems>(items, results, errors);
    }
    virtual HRESULT RemoveItems(std::span<const OPCHANDLE> items, std::vector<HRESULT>& errors) {
        return Call<&IOPCItemMgt::RemoveItems>(items, errors);
    }
    // One value of active holds for the whole list, while errors answers handle by handle.
    virtual HRESULT SetActiveState(std::span<const OPCHANDLE> items, BOOL active, std::vector<HRESULT>& errors) {
        return Call<&IOPCItemMgt::SetActiveState>(items, active, errors);
    }
    // clientHandles[i] goes to items[i]. Three items with two handles fail SameLengths, and Serve
    // answers RPC_E_INVALID_DATA before the object sees anything.
    virtual HRESULT SetClientHandles(std::span<const OPCHANDLE> items, std::span<const OPCHANDLE> clientHandles,
                                     std::vector<HRESULT>& errors) {
        return Call<&IOPCItemMgt::SetClientHandles>(items, clientHandles, errors);
    }
    virtual HRESULT SetDatatypes(std::span<const OPCHANDLE> items, std::span<const VARTYPE> requestedDataTypes,
                                 std::vector<HRESULT>& errors) {
        return Call<&IOPCItemMgt::SetDatatypes>(items, requestedDataTypes, errors);
    }
    virtual HRESULT CreateEnumerator(OutInterface enumerator) {
        return Call<&IOPCItemMgt::CreateEnumerator>(enumerator);
    }
};

struct IOPCSyncIO : virtual IUnknown {
    static constexpr IID iid{"39C13A52-011E-11D0-9675-0020AFD8ADB3"};
    // In a remote call the caller's values and errors are emptied before the request goes out, so
    // their old contents are gone even if it fails.
    virtual HRESULT Read(OPCDATASOURCE source, std::span<const OPCHANDLE> items, std::vector<OPCITEMSTATE>& values,
                         std::vector<HRESULT>& errors) {
        return Call<&IOPCSyncIO::Read>(source, items, values, errors);
    }
    // values[i] is written to items[i]; unequal lengths don't get through Serve.
    virtual HRESULT Write(std::span<const OPCHANDLE> items, std::span<const VARIANT> values,
                          std::vector<HRESULT>& errors) {
        return Call<&IOPCSyncIO::Write>(items, values, errors);
    }
};

/// The outcome arrives at the group's IOPCDataCallback under the caller's transaction id.
struct IOPCAsyncIO2 : virtual IUnknown {
    static constexpr IID iid{"39C13A71-011E-11D0-9675-0020AFD8ADB3"};
    // cancelId names the request for Cancel2, transactionId marks the answer in the callback. Both
    // are DWORD, so the compiler doesn't notice when they are swapped.
    virtual HRESULT Read(std::span<const OPCHANDLE> items, DWORD transactionId, DWORD& cancelId,
                         std::vector<HRESULT>& errors) {
        return Call<&IOPCAsyncIO2::Read>(items, transactionId, cancelId, errors);
    }
    virtual HRESULT Write(std::span<const OPCHANDLE> items, std::span<const VARIANT> values, DWORD transactionId,
                          DWORD& cancelId, std::vector<HRESULT>& errors) {
        return Call<&IOPCAsyncIO2::Write>(items, values, transactionId, cancelId, errors);
    }
    // Takes no item list; by OPC convention the answer comes as OnDataChange with this
    // transactionId.
    virtual HRESULT Refresh2(OPCDATASOURCE source, DWORD transactionId, DWORD& cancelId) {
        return Call<&IOPCAsyncIO2::Refresh2>(source, transactionId, cancelId);
    }
    virtual HRESULT Cancel2(DWORD cancelId) { return Call<&IOPCAsyncIO2::Cancel2>(cancelId); }
    /// Off: no data change by subscription; refreshes still answer.
    virtual HRESULT SetEnable(BOOL enable) { return Call<&IOPCAsyncIO2::SetEnable>(enable); }
    virtual HRESULT GetEnable(BOOL& enable) { return Call<&IOPCAsyncIO2::GetEnable>(enable); }
};

/// The client's side of a group. Arrays of one call have one length.
struct IOPCDataCallback : virtual IUnknown {
    static constexpr IID iid{"39C13A70-011E-11D0-9675-0020AFD8ADB3"};
    // Here the roles turn: the server calls and the client serves. Place i of the five spans
    // describes one item; with four spans of length 2 and errors of length 1, the last comparison
    // fails and the call is refused.
    virtual HRESULT OnDataChange(DWORD dwTransid, OPCHANDLE hGroup, HRESULT hrMasterquality, HRESULT hrMastererror,
                                 std::span<const OPCHANDLE> clientItems, std::span<const VARIANT> values,
                                 std::span<const WORD> qualities, std::span<const FILETIME> timeStamps,
                                 std::span<const HRESULT> errors) {
        return Call<&IOPCDataCallback::OnDataChange>(dwTransid, hGroup, hrMasterquality, hrMastererror, clientItems,
                                                     values, qualities, timeStamps, errors);
    }
    // Same parameters as OnDataChange; which method is called tells the answer to a Read from a
    // change or a refresh.
    virtual HRESULT OnReadComplete(DWORD dwTransid, OPCHANDLE hGroup, HRESULT hrMasterquality, HRESULT hrMastererror,
                                   std::span<const OPCHANDLE> clientItems, std::span<const VARIANT> values,
                                   std::span<const WORD> qualities, std::span<const FILETIME> timeStamps,
                                   std::span<const HRESULT> errors) {
        return Call<&IOPCDataCallback::OnReadComplete>(dwTransid, hGroup, hrMasterquality, hrMastererror, clientItems,
                                                       values, qualities, timeStamps, errors);
    }
    // Carries no values back, just the outcome per item; the two spans must agree in length.
    virtual HRESULT OnWriteComplete(DWORD dwTransid, OPCHANDLE hGroup, HRESULT hrMastererr,
                                    std::span<const OPCHANDLE> clientItems, std::span<const HRESULT> errors) {
        return Call<&IOPCDataCallback::OnWriteComplete>(dwTransid, hGroup, hrMastererr, clientItems, errors);
    }
    virtual HRESULT OnCancelComplete(DWORD dwTransid, OPCHANDLE hGroup) {
        return Call<&IOPCDataCallback::OnCancelComplete>(dwTransid, hGroup);
    }
};
