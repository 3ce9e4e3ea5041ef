// A leaf of the address space: all that is known of an item without talking to its device.
#pragma once
#include "platform/base/variant.h"
#include "platform/opc/node.h"

class COPCConversionBase;
class COPCSimulationSignal;
class COPCTag;

struct COPCProperty {
    DWORD id;
    const wchar_t* name;
    VARTYPE type;
};

class COPCMemoryDataItem : public COPCMemoryNode {
public:
    DWORD GetAccessRights() const { return m_accessRights; }  ///< OPC_READABLE, OPC_WRITEABLE
    VARTYPE GetCanonicalDataType() const { return m_canonicalType; }
    VARTYPE GetRawDataType() const { return m_rawType; }  ///< as the device has it, before the conversion
    /// By its own switch or by that of a folder above it.
    bool IsSimulated() const;
    /// The server answers the item itself, see COPCTag.
    bool IsLocal() const { return m_local; }
    bool IsArray() const { return m_isArray; }
    LONG GetArrayLowerBound() const { return m_arrayLowerBound; }
    LONG GetArrayElementCount() const { return m_arrayElementCount; }
    const VARIANT& GetInitialValue() const { return m_initialValue; }
    const COPCConversionBase* GetConversion() const { return m_useConversion ? m_conversion.get() : nullptr; }
    const COPCSimulationSignal* GetSimulationSignal() const { return m_signal.get(); }

    /// The properties that come from the configuration: 100 to 107 and 200 to 207.
    std::vector<COPCProperty> GetProperties() const;
    HRESULT GetProperty(DWORD id, VARIANT& value) const;

protected:
    // LoadRecord of both servers: these columns first, then its own, then SetDataType.
    /// `SimulationEnabled` to `AVIFile`, 21 columns.
    void LoadItemColumns(COPCRecord&, COPCConfiguration&);
    void SetAccessRights(DWORD rights) { m_accessRights = rights; }
    /// The canonical type follows from it and the conversion.
    HRESULT SetRawDataType(VARTYPE);

private:
    friend class COPCMemoryAS;
    std::weak_ptr<COPCTag> m_tag;  // guarded by the address space
    DWORD m_accessRights = 0;
    VARTYPE m_canonicalType = VT_R8, m_rawType = VT_R8;
    bool m_simulationEnabled = false, m_local = false, m_isArray = false, m_useConversion = false, m_blink = false;
    LONG m_arrayLowerBound = 0, m_arrayElementCount = 0, m_foreground = 0, m_background = 0;
    VARIANT m_initialValue;
    std::shared_ptr<const COPCConversionBase> m_conversion;
    std::shared_ptr<const COPCSimulationSignal> m_signal;
    CString m_units, m_description, m_closeLabel, m_openLabel, m_display, m_bmpFile, m_soundFile, m_htmlFile, m_aviFile;
};
