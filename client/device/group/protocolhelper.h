// What differs between HART and Modbus for a group. Over Modbus each item is written by itself.
#pragma once
#include "client/device/group/group.h"

class ProtocolHelper {
public:
    virtual ~ProtocolHelper() = default;
    static const ProtocolHelper& Get(bool hart);
    virtual bool IsHart() const = 0;
    virtual CString GetShortName(const CString& itemId) const = 0;  ///< key of the client database's "DataItems"
    /// What the item is about to be written resets, calibrates or starts something: it might do so twice.
    virtual bool ActsOnEachWrite(const ClientSideItem&) const = 0;
    /// One field of a write command, with the present values of the others.
    virtual DWORD WriteThroughCommand(ClientSideItem&, const VARIANT&, const Expectations&) const {
        return QOR_E_NOT_SUPPORTED;
    }
    virtual DWORD WriteIndexedCode(ClientSideItem&, const VARIANT&) const { return QOR_E_NOT_SUPPORTED; }
    /// Nothing is sent while a field of the command has no value.
    virtual DWORD WriteAsShown(ClientSideItem&, const VARIANT&) const { return QOR_E_NOT_SUPPORTED; }
    /// The fault action of an output; the transmitter wants its fault level in the same write.
    virtual DWORD WriteFaultOutput(ClientSideItem&, const VARIANT&) const { return QOR_E_NOT_SUPPORTED; }
};
