// What the server itself knows of the line, such as whether another master asks there. No transmitter is asked for it.
#pragma once
#include "platform/com/opc.h"

class LineFlag {
public:
    LineFlag(CComPtr<IOPCServer>, const CString& itemId);
    bool IsOn() const;  ///< never where the server has no such item

private:
    OPCHANDLE m_item = 0;
    CComPtr<IOPCSyncIO> m_io;
};
