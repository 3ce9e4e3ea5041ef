// Reading and writing a set of items at once. An engine derives both operations and overrides what is marked.
#pragma once
#include "platform/com/opctypes.h"
#include "platform/opc/tag.h"
#include <span>
#include <stop_token>

class COPCScanner;

/// What of an item is asked for. All but the cache come from the device.
enum class OPCSource { Device = 0, Cache = 1, Value = 2, Quality = 3, TimeStamp = 4 };

struct COPCItem {
    std::shared_ptr<COPCTag> tag;
    OPCHANDLE hClient = 0;
    VARTYPE requestedType = VT_EMPTY;  ///< VT_EMPTY: the canonical one
    OPCSource source = OPCSource::Device;
};

/// One thread at a time sets an operation up and runs it, any number of times.
class COPCOperation {
public:
    explicit COPCOperation(COPCScanner& scanner) : m_scanner(scanner) {}
    COPCOperation(const COPCOperation&) = delete;
    virtual ~COPCOperation() = default;
    COPCScanner& GetScanner() const { return m_scanner; }

protected:
    /// The items that use one tag in one way stand together.
    struct Use {
        COPCTag* tag;
        OPCSource source;
        std::size_t item;
        auto operator<=>(const Use&) const = default;
    };
    void SetItems(std::span<const COPCItem>);
    HRESULT Start();  ///< the communication, when a device is needed
    /// ENGINE: this tag's value couldn't be placed for a write. A request that needs it must not be sent, and fails its
    /// other items.
    virtual void OnTagFailed(COPCTag&) {}

    COPCScanner& m_scanner;
    std::vector<COPCItem> m_items;
    std::vector<Use> m_uses;             ///< of the items that have a tag
    std::vector<COPCTag*> m_deviceTags;  ///< each once
    std::stop_token m_stop;              ///< ENGINE: once it is set the operation ends, and no further request is sent
    std::stop_token m_givesWay;          ///< ENGINE: with one a read lets others pass, until it is set
};

class COPCReadOperation : public COPCOperation {
public:
    using COPCOperation::COPCOperation;
    /// ENGINE: forget what the last set-up collected, call this one, which lets the tags join, then plan the requests.
    virtual HRESULT SetUp(std::span<const COPCItem>);
    /// Answers S_FALSE when an item failed. Both arrays come back in the items' order; a failure of the whole leaves
    /// them empty. E_ABORT when it was stopped: nothing of it counts then.
    HRESULT Read(std::vector<OPCITEMSTATE>& states, std::vector<HRESULT>& errors, std::stop_token = {},
                 std::stop_token givesWay = {});

protected:
    /// ENGINE: sends what was planned and keeps the answers, from which ReadValue of the tags takes its bytes.
    virtual HRESULT Execute() { return S_OK; }
    /// ENGINE: the code with which a value that could be read is reported; it carries the device's own status.
    virtual HRESULT GetTagResult(COPCTag&) { return S_OK; }

private:
    HRESULT ReadTag(COPCTag&, OPCSource, COPCValue&);
};

class COPCWriteOperation : public COPCOperation {
public:
    using COPCOperation::COPCOperation;
    /// ENGINE: as for reading.
    virtual HRESULT SetUp(std::span<const COPCItem>);
    /// Values in the items' order, and in this order they are taken. Answers as Read does, and S_FALSE also when a
    /// device hasn't confirmed. Only questions may be stopped.
    HRESULT Write(std::span<const VARIANT> values, std::vector<HRESULT>& errors, std::stop_token = {});

protected:
    /// ENGINE: sends the requests, now that WriteValue of the tags has filled them.
    virtual HRESULT Execute() { return S_OK; }
    /// ENGINE: what the device said. It is the item's result unless the item has failed before.
    virtual HRESULT GetTagResult(COPCTag&) { return S_OK; }

private:
    HRESULT WriteTag(COPCTag&, const VARIANT&);
};

/// Reads whatever items a client puts together, any number of times. Those that can't share an operation get several.
class COPCDeviceRead {
public:
    HRESULT SetUp(COPCScanner&, std::span<const COPCItem>);
    /// Answers as an operation does.
    HRESULT Read(std::vector<OPCITEMSTATE>& states, std::vector<HRESULT>& errors, const std::stop_token& = {},
                 const std::stop_token& givesWay = {});

private:
    std::vector<std::unique_ptr<COPCReadOperation>> m_parts;  // in the items' order
};

/// One read or write from set-up to answer.
HRESULT ReadDevice(COPCScanner&, std::span<const COPCItem>, std::vector<OPCITEMSTATE>& states,
                   std::vector<HRESULT>& errors, const std::stop_token& = {});
/// What changes something in the device is always carried out.
HRESULT WriteDevice(COPCScanner&, std::span<const COPCItem>, std::span<const VARIANT> values,
                    std::vector<HRESULT>& errors, const std::stop_token& = {});
/// The cached values, without an operation. Answers as COPCReadOperation::Read does.
HRESULT ReadCache(std::span<const COPCItem>, std::vector<OPCITEMSTATE>& states, std::vector<HRESULT>& errors);
