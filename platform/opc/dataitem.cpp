#include "platform/opc/dataitem.h"
#include "platform/com/opctypes.h"
#include "platform/opc/configuration.h"
#include "platform/opc/tableloader.h"

namespace {
enum Property : DWORD {
    EUUnits = 100,
    Description,
    HighEU,
    LowEU,
    HighInstrument,
    LowInstrument,
    CloseLabel,
    OpenLabel
};
enum Display : DWORD { DefDisplay = 200, FgColor, BkColor, Blink, BMPFile, SoundFile, HTMLFile, AVIFile };
constexpr COPCProperty kProperties[] = {
    {EUUnits, L"EU Units", VT_BSTR},
    {Description, L"Item Description", VT_BSTR},
    {HighEU, L"High EU", VT_R8},
    {LowEU, L"Low EU", VT_R8},
    {HighInstrument, L"High Instrument Range", VT_R8},
    {LowInstrument, L"Low Instrument Range", VT_R8},
    {CloseLabel, L"Contact Close Label", VT_BSTR},
    {OpenLabel, L"Contact Open Label", VT_BSTR},
    {DefDisplay, L"Default Display", VT_BSTR},
    {FgColor, L"Current Foreground Color", VT_I4},
    {BkColor, L"Current Background Color", VT_I4},
    {Blink, L"Current Blink", VT_BOOL},
    {BMPFile, L"BMP File", VT_BSTR},
    {SoundFile, L"Sound File", VT_BSTR},
    {HTMLFile, L"HTML File", VT_BSTR},
    {AVIFile, L"AVI File", VT_BSTR},
};
}  // namespace

bool COPCMemoryDataItem::IsSimulated() const {
    if (m_simulationEnabled) return true;
    for (const COPCMemoryBranch* above = GetParent(); above; above = above->GetParent())
        if (above->GetSimulate()) return true;
    return false;
}

void COPCMemoryDataItem::LoadItemColumns(COPCRecord& row, COPCConfiguration& configuration) {
    LONG signal = 0, conversion = 0;
    CString initialValue;
    row.Read(m_simulationEnabled, signal, m_isArray, m_arrayLowerBound);
    row.Read(m_arrayElementCount, m_local, initialValue, m_useConversion, conversion, m_units, m_description,
             m_closeLabel, m_openLabel, m_display, m_foreground, m_background, m_blink, m_bmpFile, m_soundFile,
             m_htmlFile, m_aviFile);
    m_initialValue = VARIANT(std::move(initialValue));
    m_signal = configuration.FindSimulationSignal(signal);
    if (conversion) m_conversion = configuration.FindConversion(conversion);  // 0: as an earlier row of the same name
}

HRESULT COPCMemoryDataItem::SetRawDataType(VARTYPE type) {
    VARTYPE canonical = type;
    if (const COPCConversionBase* conversion = GetConversion())
        if (const HRESULT h = conversion->AdjustDataType(canonical); FAILED(h)) return h;
    m_canonicalType = canonical;
    m_rawType = type;
    return S_OK;
}

std::vector<COPCProperty> COPCMemoryDataItem::GetProperties() const {
    std::vector<COPCProperty> properties;
    VARIANT value;
    for (const COPCProperty& p : kProperties)
        if (GetProperty(p.id, value) == S_OK) properties.push_back(p);
    return properties;
}

HRESULT COPCMemoryDataItem::GetProperty(DWORD id, VARIANT& value) const {
    if (id >= HighEU && id <= LowInstrument) {
        const COPCConversionBase* conversion = GetConversion();
        if (!conversion) return OPC_E_INVALID_PID;
        const COPCRange& r = id <= LowEU ? conversion->GetEngineeringUnits() : conversion->GetInstrument();
        value = VARIANT(id == HighEU || id == HighInstrument ? r.high : r.low);
        return S_OK;
    }
    switch (id) {
        case EUUnits:
            value = m_units;
            return S_OK;
        case Description:
            value = m_description;
            return S_OK;
        case CloseLabel:
            value = m_closeLabel;
            return S_OK;
        case OpenLabel:
            value = m_openLabel;
            return S_OK;
        case DefDisplay:
            value = m_display;
            return S_OK;
        case FgColor:
            value = m_foreground;
            return S_OK;
        case BkColor:
            value = m_background;
            return S_OK;
        case Blink:
            value = m_blink;
            return S_OK;
        case BMPFile:
            value = m_bmpFile;
            return S_OK;
        case SoundFile:
            value = m_soundFile;
            return S_OK;
        case HTMLFile:
            value = m_htmlFile;
            return S_OK;
        case AVIFile:
            value = m_aviFile;
            return S_OK;
        default:
            return OPC_E_INVALID_PID;
    }
}
