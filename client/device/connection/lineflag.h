// What the server itself knows of the Modbus line, such as whether another master asks there. No transmitter is asked
// for it.
#pragma once
#include "platform/com/opc.h"

class LineFlag {
public:
    LineFlag(CComPtr<IOPCServer>, const wchar_t* name);  ///< an item of the server's serial port
    bool IsOn() const;                                   ///< never over HART

private:
    OPCHANDLE m_item = 0;
    CComPtr<IOPCSyncIO> m_io;
};
