// The file of an enhanced-density curve: "[Address=0545][Name=CurveNRefTemp][Value=20.00000]", one register a line.
#pragma once
#include "client/transfer/text/filestream.h"

class ClientSideItem;

/// Lines count by their position: the page that reads them knows which register comes next.
class UpDownLoadFile : public CFileStream {
public:
    bool WriteAddressedItem(const ClientSideItem*);  ///< false also for an item that is no register
    bool ReadAddressedItem();                        ///< false at the end, and for a line that isn't whole
    CString GetValue() const { return m_value; }     ///< of the line just read, in the user's number format
    bool IsLineOf(const ClientSideItem&) const;      ///< whether that line has the register's name

private:
    CString m_name, m_value;
};
