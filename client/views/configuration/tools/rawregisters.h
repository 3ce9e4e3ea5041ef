#pragma once
#include "client/device/kinds/groupbase.h"

namespace RawRegistersDialog {
enum Id : int {
    Location = 1868,
    Coil = 1849,
    DiscreteInput = 1850,
    InputRegister = 1851,
    HoldingRegister = 1852,
    Type = 1869,
    Bool = 1853,
    Int = 1854,
    Dint = 1855,
    Uint = 1856,
    Udint = 1857,
    Real = 1858,
    String = 1859,
    Length = 1860,
    Address = 1863,
    ValueText = 1864,
    AddressName = 1872,
    ReadButton = 1865,
    WriteButton = 1866,
    Hexadecimal = 2217,
    PortNote = 1867,
};
}  // namespace RawRegistersDialog

/// One transaction with the table, type, address and length that the server holds. Texts are the server's.
struct IRawRegisters : GroupInterface {
    virtual DWORD ReadRaw(CString* /*out*/) { return kNotOffered; }
    virtual DWORD WriteRaw(const CString&) { return kNotOffered; }
};
inline constexpr KindFacts kConfigModbus2Kind{L"MODBUS2", Modbus};
using ConfigModbus2Group = GroupOf<kConfigModbus2Kind, IRawRegisters, class QorGroupConfigModbus2>;
