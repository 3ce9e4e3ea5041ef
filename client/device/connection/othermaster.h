// The server's item that tells whether another master asks on the Modbus line. No transmitter is asked for it.
#pragma once
#include "platform/com/opc.h"

class OtherMaster {
public:
    explicit OtherMaster(CComPtr<IOPCServer>);
    bool IsHeard() const;  ///< never over HART, where masters take turns

private:
    OPCHANDLE m_item = 0;
    CComPtr<IOPCSyncIO> m_io;
};
