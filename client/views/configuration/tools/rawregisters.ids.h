#pragma once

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
