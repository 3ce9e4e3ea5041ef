// The transmitter's status bits, for the column "Status Reports".
#pragma once
#include "client/logging/variables/protocolgroup.h"

class StatusReports {
public:
    explicit StatusReports(QorGroup& group) : m_group(group) {}
    /// Gives the started group an item for each status word or byte that the transmitter has.
    void SetUp(CDataLoggerDB&);
    QorGroup& GetGroup() const { return m_group; }
    CString GetText() const;  ///< the raised bits by name, and whether any could not be read

private:
    struct Bit {
        CString itemId;
        int mask;
        CString name;
    };
    QorGroup& m_group;
    std::vector<Bit> m_bits;
};
